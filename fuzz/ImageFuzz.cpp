/*
 * Decodes the input as an image and drops the result.
 */
#include "platform/Image.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    platform::DecodeImage({data, size});
    return 0;
}
