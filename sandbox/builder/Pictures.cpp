// Paints sandbox/content/pictures/*.picture into .dxt, .tga and .bmp files.

#include "sandbox/builder/Painter.h"
#include "sandbox/builder/TextureRecord.h"

#include <stb_image_write.h>

namespace
{
using StbWriter = int (*)(stbi_write_func*, void*, int, int, int, const void*);

// Unpacks the pixels into bytes with red first, the order stb takes, and lets the given writer
// pass its encoded output on to out.
void WriteWithStb(ByteWriter& out, const platform::Image& image, StbWriter write, bool withAlpha)
{
    ByteWriter channels;
    for (const Color pixel : image.pixels)
    {
        channels.U8(RedOf(pixel)).U8(GreenOf(pixel)).U8(BlueOf(pixel));
        if (withAlpha)
            channels.U8(AlphaOf(pixel));
    }
    // Captures nothing, so it converts to the plain function pointer stb needs; the ByteWriter
    // travels as the void pointer.
    const auto append = [](void* writer, void* data, int size) {
        static_cast<ByteWriter*>(writer)->Append({static_cast<uint8_t*>(data), static_cast<size_t>(size)});
    };
    write(append, &out, image.width, image.height, withAlpha ? 4 : 3, channels.Data().data());
}
}  // namespace

// The extension of the first argument picks the format: .tga keeps alpha, .bmp drops it, and other
// names become texture records.
void BuildPictures(const Build& build)
{
    for (const Node& node : ReadOutlines(build, ".picture"))
    {
        if (node.keyword != "picture")
            node.Fail("a file holds only pictures");

        const std::string& name = node.Argument(0);
        ByteWriter out;
        if (name.ends_with(".tga"))
            WriteWithStb(out, PaintPicture(node), stbi_write_tga_to_func, true);
        else if (name.ends_with(".bmp"))
            WriteWithStb(out, PaintPicture(node), stbi_write_bmp_to_func, false);
        else
            WriteTextureRecord(out, PaintPicture(node), node.Has("mips"));
        // Comes after painting and the mips check, which ask for the options in use.
        node.RejectUnusedOptions();
        build.Write(name, out.Data());
    }
}
