#pragma once

#include "platform/Image.h"
#include "sandbox/builder/Outline.h"

// Paints the shapes that are the children of a `picture` line; docs/sandbox.md lists them.
platform::Image PaintPicture(const Node& picture);
