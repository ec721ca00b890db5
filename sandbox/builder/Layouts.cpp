// Compiles sandbox/content/layouts/*.layout into .uif files.

#include "base/ByteWriter.h"
#include "base/CodePage.h"
#include "sandbox/builder/LayoutBox.h"
#include "ui/TextStyle.h"
#include "ui/UITypes.h"

namespace
{
using Fields = void (*)(const Node&, ByteWriter&);

// Pairs the type number that goes ahead of a control's record with the function that writes the
// fields at the record's end.
struct ControlKind
{
    UIType type;
    Fields writeFields;
};

// Outlines are UTF-8, while the strings of the written file are in code page 949.
void WriteText(ByteWriter& out, std::string_view utf8)
{
    out.Text32(cp949::FromUtf8(utf8));
}

// Presence alone decides: bold=0 sets the bit just as +bold does.
uint32_t Bit(const Node& node, std::string_view flag, uint32_t bit)
{
    return node.Has(flag) ? bit : 0;
}

// For kinds whose record ends with the fields that all controls share.
void NoFields(const Node&, ByteWriter&) {}

void ButtonFields(const Node& node, ByteWriter& out)
{
    constexpr size_t kLooks = 4;
    // The list is brought to exactly four colours. Missing ones repeat the first, or white when
    // none is given: captions=#ff0000,#00ff00 becomes red, green, red, red.
    std::vector<Color> captions = node.Colors("captions");
    captions.resize(kLooks, captions.empty() ? kWhite : captions[0]);
    out.I32(node.Choice("kind", {"push", "check", "radio"})).Array(captions);
}

void ProgressFields(const Node& node, ByteWriter& out)
{
    out.I32(node.Choice("towards", {"right", "left", "up", "down"}));
}

void ImageFields(const Node& node, ByteWriter& out)
{
    constexpr uint32_t kPlainFill = 1;
    constexpr uint32_t kClickable = 2;
    // Numbers() returns zeros for an absent option, which would be an empty rectangle, so the
    // whole texture has to be chosen here.
    const std::vector<float> uv = node.Has("uv") ? node.Numbers("uv", 4) : std::vector<float>{0, 0, 1, 1};

    WriteText(out, node.Text("texture"));
    out.Array(uv).U32(node.GetColor("tint", kWhite));
    out.U32(Bit(node, "plain", kPlainFill) | Bit(node, "clickable", kClickable));
    // One number stands for all four edges, and no option means four zeros.
    for (const float edge : node.Numbers("border", 4))
        out.I32(ToInt(edge));

    // The frames of an animation lie side by side within the UV rectangle.
    const int frames = node.Int("frames", 0);
    // The speed defaults to 1 only when there are frames, so a still image gets 0.
    out.F32(node.Number("fps", 10)).F32(node.Number("speed", frames > 0 ? 1 : 0)).I32(frames);
    // With frames=4 and a u range of 0 to 1, frame 1 spans 0.25 to 0.5. The loop below does not
    // run when frames is 0, so this never divides by it.
    const auto edge = [&](int frame) { return Lerp(uv[0], uv[2], static_cast<float>(frame) / frames); };
    for (int frame = 0; frame < frames; ++frame)
        out.F32(edge(frame)).F32(uv[1]).F32(edge(frame + 1)).F32(uv[3]);
}

void StringFields(const Node& node, ByteWriter& out)
{
    constexpr uint32_t kBold = 1;
    constexpr uint32_t kItalic = 2;
    WriteText(out, node.Text("face"));
    out.I32(node.Int("size", text_style::kDefaultPoints))
        .U32(Bit(node, "bold", kBold) | Bit(node, "italic", kItalic));
    out.U32(node.GetColor("color", kWhite));
    // The text is the second argument, because WriteRecord takes the first as the control's id.
    WriteText(out, node.Argument(1, ""));
    out.I32(node.Int("leading", 2));
}

// An edit box has the fields of a string followed by its maximum, so a change to StringFields
// changes both records.
void EditFields(const Node& node, ByteWriter& out)
{
    StringFields(node, out);
    out.I32(node.Int("max", 255));
}

void TreeFields(const Node& node, ByteWriter& out)
{
    out.I32(node.Int("row", 18)).I32(node.Int("indent", 14)).U32(node.GetColor("selected", 0x40FFFFFF));
}

const std::map<std::string_view, ControlKind> kControls = {
    {"Base", {UIType::Base, NoFields}},         {"Button", {UIType::Button, ButtonFields}},
    {"Static", {UIType::Static, NoFields}},     {"Progress", {UIType::Progress, ProgressFields}},
    {"Image", {UIType::Image, ImageFields}},    {"ScrollBar", {UIType::ScrollBar, NoFields}},
    {"String", {UIType::String, StringFields}}, {"TrackBar", {UIType::TrackBar, NoFields}},
    {"Edit", {UIType::Edit, EditFields}},       {"Icon", {UIType::Icon, NoFields}},
    {"ClipArea", {UIType::ClipArea, NoFields}}, {"List", {UIType::List, NoFields}},
    {"WebView", {UIType::WebView, NoFields}},   {"Tree", {UIType::Tree, TreeFields}},
};

// These only place things, and leave no control behind.
const std::set<std::string_view> kArrangements = {"row", "column", "grid", "stack", "space"};

// The flags for front and modal apply to any box; alignment and line handling are added just for
// the two controls that show text.
uint32_t StyleOf(const Node& node)
{
    using namespace text_style;
    const uint32_t style = Bit(node, "front", ui_style::kInFront) | Bit(node, "modal", ui_style::kModal);
    if (node.keyword != "String" && node.keyword != "Edit")
        return style;

    // Both tables are indexed by what Choice returns, so their order must match the names passed
    // below. The first entry is the default: left and middle.
    constexpr uint32_t kAcross[] = {kLeft, kCentre, kRight};
    constexpr uint32_t kDown[] = {kMiddle, kTop, kBottom};
    // A line break in the text counts like +lines. In the choice below wrap wins, several lines
    // set neither bit, and anything else becomes a single line.
    const bool manyLines = node.Has("lines") || node.Argument(1, "").find('\n') != std::string::npos;
    return style | kAcross[node.Choice("align", {"left", "center", "right"})] |
           kDown[node.Choice("valign", {"middle", "top", "bottom"})] | Bit(node, "outline", kOutline) |
           Bit(node, "password", kPassword) |
           (node.Has("wrap") ? kWrap
            : manyLines      ? 0
                             : kSingleLine);
}

// Lifts controls out of rows, grids and other arrangements to the nearest control above them. It
// does not look inside a control: those children are gathered when WriteRecord reaches that
// control. A layout with a row of two buttons thus gets the two buttons directly.
void CollectControls(const LayoutBox& parent, std::vector<const LayoutBox*>& controls)
{
    for (const LayoutBox& child : parent.children)
    {
        if (kControls.contains(child.node.keyword))
            controls.push_back(&child);
        else if (kArrangements.contains(child.node.keyword))
            CollectControls(child, controls);
        else
            child.node.Fail("no such control, arrangement or definition");
    }
}

// Writes the children before the box's own fields, recursively. The type is written by the
// parent's loop and not by the record itself, so the outermost window has none.
void WriteRecord(const LayoutBox& box, std::string_view id, Fields writeFields, ByteWriter& out)
{
    std::vector<const LayoutBox*> controls;
    CollectControls(box, controls);

    out.Text32("").I32(static_cast<int32_t>(controls.size()));
    for (const LayoutBox* control : controls)
    {
        const ControlKind& kind = kControls.at(control->node.keyword);
        out.Write(kind.type);
        WriteRecord(*control, control->node.Argument(0, ""), kind.writeFields, out);
    }

    const Node& node = box.node;
    // The drag strip runs along the top edge and is no taller than the box: drag=30 on a box 20
    // high gives 20. Without the option an empty rectangle is written.
    const int dragHeight = std::min(node.Int("drag", 0), box.rect.Height());
    WriteText(out, id);
    out.Write(box.rect).Write(dragHeight > 0 ? Rect::At(box.rect.TopLeft(), {box.rect.Width(), dragHeight})
                                             : Rect{});
    out.U32(StyleOf(node)).I32(node.Int("role", 0));
    for (const char* option : {"tip", "show-sound", "hide-sound"})
        WriteText(out, node.Text(option));
    writeFields(node, out);
}
}  // namespace

void BuildLayouts(const Build& build)
{
    std::set<std::string> written;
    for (const Node& node : ReadOutlines(build, ".layout"))
    {
        if (node.keyword != "layout")
            node.Fail("a file holds only layouts");
        // Names are compared in lower case, so Login and login clash.
        if (!written.insert(cp949::ToLower(node.Argument(0))).second)
            node.Fail("another layout has this name");

        LayoutBox window(node);
        const std::vector<float> at = node.Numbers("at", 2);
        // The size used here was measured when the box was constructed. WriteRecord needs the
        // rectangles that Arrange sets, so this must come first.
        window.Arrange(Rect::At({ToInt(at[0]), ToInt(at[1])}, window.size));

        ByteWriter out;
        WriteRecord(window, node.Text("id"), node.Text("texture").empty() ? NoFields : ImageFields, out);
        // Options count as asked for once a getter has read them, so the check has to follow
        // WriteRecord. It precedes the write, so a misspelling leaves no file for this layout.
        node.RejectUnusedOptions();
        build.Write(node.Argument(0), out.Data());
    }
}
