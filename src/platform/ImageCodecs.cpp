// Compiles the stb codecs, cut down to the four formats that the client reads. Image.cpp is their only
// caller.

#include "platform/Image.h"

#include <cstdlib>

namespace
{

// Room for the largest picture at 16 bits a channel. Lengths in a damaged file ask for far more.
constexpr size_t kMaxAllocation = size_t{platform::kMaxImageSide} * platform::kMaxImageSide * 9;

// Zeroed, so that pixels which a damaged file never sets do not show old memory.
void* Allocate(size_t size)
{
    return size <= kMaxAllocation ? std::calloc(size, 1) : nullptr;
}

void* Reallocate(void* block, size_t size)
{
    return size <= kMaxAllocation ? std::realloc(block, size) : nullptr;
}

}  // namespace

#define STBI_ONLY_BMP
#define STBI_ONLY_TGA
#define STBI_ONLY_JPEG
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STBI_NO_LINEAR
#define STBI_MAX_DIMENSIONS platform::kMaxImageSide
#define STBI_MALLOC Allocate
#define STBI_REALLOC Reallocate
#define STBI_FREE std::free
#define STBI_ASSERT(condition) static_cast<void>(sizeof(condition))  // damaged files trip some of them
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_WRITE_IMPLEMENTATION

// The codecs let their integer arithmetic wrap. Memory accesses stay checked.
#ifdef __clang__
#pragma clang attribute push(                                                                                \
    __attribute__((no_sanitize("shift", "signed-integer-overflow", "nonnull-attribute"))),                   \
    apply_to = function)
#endif

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#ifdef __clang__
#pragma clang attribute pop
#endif
