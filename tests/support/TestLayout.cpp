/*
 * Builds layout records in memory and turns them into the bytes that a control loads. The factory
 * functions fill in a TestLayout and serialize the fields peculiar to its type into ownFields.
 * ToBytes writes the children depth first, then the shared fields, then ownFields, and LoadInto
 * hands the result to a control. The order of the writes is the format, so it must match what the
 * controls read.
 */
#include "tests/support/TestLayout.h"

#include "base/ByteWriter.h"
#include "ui/UIDraw.h"

namespace
{
Bytes ImageFields(std::string_view texture, Color tint, Rect border)
{
    // Without a texture the flag is 1 and the tint alone gives the colour. The closing 0 is the
    // number of animation frames, so no frame rectangles follow.
    const uint32_t plainFill = texture.empty() ? 1 : 0;
    return ByteWriter()
        .Text32(texture)
        .Write(UVRect{})
        .U32(tint)
        .U32(plainFill)
        .Write(border)
        .F32(10)
        .F32(0)
        .I32(0)
        .Data();
}
}  // namespace

TestLayout TestLayout::Window(Rect region, std::vector<TestLayout> children)
{
    return {.region = region, .children = std::move(children)};
}

TestLayout TestLayout::Fill(std::string id, Rect region, Color color, int subRole)
{
    return {.type = UIType::Image,
            .id = id,
            .region = region,
            .subRole = subRole,
            .ownFields = ImageFields("", color, {})};
}

TestLayout TestLayout::Picture(std::string id, Rect region, std::string_view texture, Rect border)
{
    return {
        .type = UIType::Image, .id = id, .region = region, .ownFields = ImageFields(texture, kWhite, border)};
}

TestLayout TestLayout::Text(std::string id, Rect region, std::string_view text)
{
    const Bytes fields = ByteWriter().Text32("").I32(9).U32(0).U32(kWhite).Text32(text).I32(0).Data();
    return {.type = UIType::String, .id = id, .region = region, .ownFields = fields};
}

TestLayout TestLayout::Button(std::string id, Rect region, CJ8UIButton::Kind kind)
{
    TestLayout button{.type = UIType::Button, .id = id, .region = region};
    // The number of children before each push becomes the new child's subRole, so the four colours
    // get 0 to 3.
    for (const Color color : {0xFF404040, 0xFF800000, 0xFF008000, 0xFF000080})
        button.children.push_back(Fill("", region, color, static_cast<int>(button.children.size())));
    button.ownFields = ByteWriter().Write(kind).U32(kWhite).U32(kWhite).U32(kWhite).U32(kWhite).Data();
    return button;
}

TestLayout TestLayout::ScrollBar(std::string id, Rect region)
{
    const Size square{region.Width(), region.Width()};
    // The square buttons take the width off both ends: {190, 0, 200, 130} leaves a track from 10
    // to 120.
    const Rect track{region.left, region.top + square.height, region.right, region.bottom - square.height};
    const TestLayout trackBar{
        .type = UIType::TrackBar,
        .region = track,
        .children = {Fill("", track, kBlack, 0), Fill("", Rect::At(track.TopLeft(), square), kWhite, 1)}};
    const TestLayout back = Button("", Rect::At(region.TopLeft(), square));
    TestLayout forward = Button("", Rect::At({region.left, track.bottom}, square));
    forward.subRole = 1;
    return {.type = UIType::ScrollBar, .id = id, .region = region, .children = {trackBar, back, forward}};
}

Bytes TestLayout::ToBytes() const
{
    ByteWriter out;
    out.Text32("").I32(static_cast<int32_t>(children.size()));
    // A record does not hold its own type; the parent writes it in front. The outermost type is
    // therefore not written, and LoadInto needs a control that already has the right class.
    for (const TestLayout& child : children)
        out.Write(child.type).Append(child.ToBytes());
    out.Text32(id).Write(region).Write(dragRect).U32(style).I32(subRole);
    return out.Text32(tooltip).Text32(showSound).Text32("").Append(ownFields).Data();
}

bool TestLayout::LoadInto(CJ8UIBase& control) const
{
    const Bytes bytes = ToBytes();
    LoadContext file(bytes);
    return control.Load(file);
}
