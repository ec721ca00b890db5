#pragma once

#include "base/ByteWriter.h"
#include "platform/Image.h"

// Appends a picture as the record of a .dxt file, with all its smaller levels if asked.
void WriteTextureRecord(ByteWriter& out, platform::Image image, bool withMipLevels);
