/*
 * Turns a tree of outline nodes into an image, mostly by asking for each pixel how far it lies
 * from a shape's outline. PaintPicture makes the canvas, and PaintChildren walks the nodes in
 * their order, so later ones go over earlier ones. Groups and scatters recurse with a new
 * Placement. Other shapes become a box with a distance function, which PaintShape samples by
 * taking canvas pixels back into the group's units. Text paints its glyphs directly instead.
 */
#include "sandbox/builder/Painter.h"

#include "base/CodePage.h"
#include "platform/FontFace.h"
#include "sandbox/builder/Canvas.h"
#include "sandbox/builder/Noise.h"
#include "sandbox/builder/SegmentDistance.h"

#include <functional>

namespace
{
// Where a group puts its shapes on the canvas.
struct Placement
{
    Vector2 origin;
    Vector2 axis = {1, 0};  // where the group's x unit goes: its turn and its scale

    // The y unit is the x unit turned by a quarter, so a group can turn and scale evenly but not
    // skew. With axis {0, 2}, the point {0, 1} lands at origin + {-2, 0}.
    Vector2 ToCanvas(Vector2 p) const { return origin + axis * p.x + Vector2{-axis.y, axis.x} * p.y; }
    Vector2 FromCanvas(Vector2 p) const
    {
        // Dividing by the squared length undoes the scale twice: once for the axis in the dot
        // products below, once for the point itself. The axis must not be zero.
        const Vector2 d = (p - origin) * (1 / (axis.x * axis.x + axis.y * axis.y));
        return {d.x * axis.x + d.y * axis.y, d.y * axis.x - d.x * axis.y};
    }
    Placement Inner(Vector2 move, float degrees, float scale) const
    {
        const Vector2 turned = Vector2{std::cos(ToRadians(degrees)), std::sin(ToRadians(degrees))} * scale;
        // Taking the origin off again leaves a pure direction, so nested turns add up and scales
        // multiply: 2 within 3 gives an axis of length 6.
        return {ToCanvas(move), ToCanvas(turned) - origin};
    }
};

// The box has two uses: it limits the pixels that PaintShape visits, and it is the span over which
// Fill spreads its shades.
struct Shape
{
    Vector2 min;
    Vector2 max;
    std::function<float(Vector2)> distance;  // to the outline; negative inside
};

// Measures to a box shrunk by the radius, then takes the radius off, which rounds the corners. For
// a 10 by 10 box at 0 with radius 2, the point {12, 5} gives x = 4 and y = -3, so the distance is
// 4 - 2 = 2.
Shape Box(Vector2 min, Vector2 size, float radius)
{
    const Vector2 half = size * 0.5f;
    // Captures by value, because the function outlives this call inside the Shape.
    return {min, min + size, [=](Vector2 p) {
                const float x = std::abs(p.x - min.x - half.x) - half.x + radius;
                const float y = std::abs(p.y - min.y - half.y) - half.y + radius;
                const float outside = Vector2{std::max(x, 0.0f), std::max(y, 0.0f)}.Magnitude();
                return outside + std::min(std::max(x, y), 0.0f) - radius;
            }};
}

// An estimate that divides by how fast the scaled radius grows at the point. It is exact for a
// circle: with radius 10 and a point 12 away, 1.2 * 0.2 / 0.12 = 2.
Shape Ellipse(Vector2 centre, Vector2 radii)
{
    return {centre - radii, centre + radii, [=](Vector2 p) {
                const Vector2 unit = {(p.x - centre.x) / radii.x, (p.y - centre.y) / radii.y};
                const float slope = Vector2{unit.x / radii.x, unit.y / radii.y}.Magnitude();
                // At the centre the slope is 0 and cannot divide; the nearest outline is then the
                // smaller radius away.
                return slope > 0 ? unit.Magnitude() * (unit.Magnitude() - 1) / slope
                                 : -std::min(radii.x, radii.y);
            }};
}

// A closed polygon, or an open line of the given thickness.
Shape Path(const Node& node, bool closed, float thickness)
{
    std::vector<Vector2> points;
    // Asks for at least two points, so points[0] exists below and there is at least one segment.
    for (size_t i = 0; i < std::max<size_t>(node.arguments.size(), 4); i += 2)
        points.push_back({node.Number(i), node.Number(i + 1)});
    // Repeating the first point lets the loop over neighbouring pairs cover the closing side too.
    if (closed)
        points.push_back(points[0]);

    const float reach = thickness / 2;
    Shape shape = {points[0], points[0], {}};
    for (const Vector2 p : points)
    {
        shape.min = {std::min(shape.min.x, p.x - reach), std::min(shape.min.y, p.y - reach)};
        shape.max = {std::max(shape.max.x, p.x + reach), std::max(shape.max.y, p.y + reach)};
    }
    shape.distance = [=](Vector2 p) {
        float nearest = std::numeric_limits<float>::max();
        bool inside = false;
        for (size_t i = 1; i < points.size(); ++i)
        {
            const Vector2 a = points[i - 1];
            const Vector2 b = points[i];
            nearest = std::min(nearest, SegmentDistance(p, a, b));
            // Counts the sides that a ray to the right crosses; an odd count means inside. A level
            // side fails the first test, so the division never meets b.y == a.y.
            if (closed && (a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x))
                inside = !inside;
        }
        // An open line never counts as inside, so only the reach makes its distance negative,
        // within half the thickness.
        return (inside ? -nearest : nearest) - reach;
    };
    return shape;
}

// The colour of a shape at each of its points.
class Fill
{
public:
    // The choice's index is cast straight to Shade, so the names here and the enum must keep the
    // same order.
    Fill(const Node& node, const Shape& shape)
        : m_shade(static_cast<Shade>(node.Choice("shade", {"down", "right", "radial", "noise"}))),
          m_min(shape.min), m_size(shape.max - shape.min), m_seed(node.Int("seed", 1)),
          m_grain(node.Number("grain", 0))
    {
        for (const Color color : node.Colors("fill"))
            m_stops.push_back(ColorF::From(color));
        const std::vector<float> cells =
            node.Has("cells") ? node.Numbers("cells", 2) : std::vector<float>{4, 4};
        m_cells = {std::max(1, ToInt(cells[0])), std::max(1, ToInt(cells[1]))};
    }

    bool IsEmpty() const { return m_stops.empty(); }

    // Call only when IsEmpty is false, as size() - 1 would wrap around. With three stops, position
    // 0.625 becomes 1.25: a quarter of the way from stop 1 to stop 2. At position 1 both ends are
    // the last stop.
    ColorF At(Vector2 p, Point pixel) const
    {
        const float position = std::clamp(Position(p), 0.0f, 1.0f) * static_cast<float>(m_stops.size() - 1);
        const auto stop = ToInt<size_t>(position);
        const ColorF color =
            Lerp(m_stops[stop], m_stops[std::min(stop + 1, m_stops.size() - 1)], position - stop);
        // Hashes the canvas pixel, not p, so the grain stays one pixel fine however the group is
        // scaled. Grain 0 makes light 1 everywhere.
        const float light = 1 + m_grain * (2 * Hash(m_seed, pixel.x, pixel.y) - 1);
        return {color.r * light, color.g * light, color.b * light, color.a};
    }

private:
    enum class Shade
    {
        Down,
        Right,
        Radial,
        Noise,
    };

    // May leave 0..1, for example in the soft rim outside the box; At clamps it.
    float Position(Vector2 p) const
    {
        const Vector2 unit = {(p.x - m_min.x) / m_size.x, (p.y - m_min.y) / m_size.y};
        switch (m_shade)
        {
        case Shade::Down: return unit.y;
        case Shade::Right: return unit.x;
        // Doubled so that the middle of each box side is at 1. Corners come to about 1.41 and take
        // the last stop.
        case Shade::Radial: return (unit - Vector2{0.5f, 0.5f}).Magnitude() * 2;
        case Shade::Noise: break;
        }
        // Noise keeps near its middle; spread it over all the stops.
        return Noise(m_seed, unit.x * m_cells.x, unit.y * m_cells.y, 4, m_cells.x, m_cells.y) * 2 - 0.5f;
    }

    Shade m_shade;
    Vector2 m_min;
    Vector2 m_size;
    uint32_t m_seed;
    float m_grain;
    Point m_cells;
    std::vector<ColorF> m_stops;
};

// Takes all four corners, since a turn can make any of them the outermost. Right and bottom are
// exclusive: an unturned box from 0 to 10 with margin 0.5 covers -1 to 11.
Rect PixelsOf(const Shape& shape, const Placement& placement, float margin)
{
    Rect pixels = {INT32_MAX, INT32_MAX, INT32_MIN, INT32_MIN};
    for (const Vector2 corner :
         {shape.min, shape.max, {shape.min.x, shape.max.y}, {shape.max.x, shape.min.y}})
    {
        const Vector2 p = placement.ToCanvas(corner);
        pixels = {std::min(pixels.left, ToInt(std::floor(p.x - margin))),
                  std::min(pixels.top, ToInt(std::floor(p.y - margin))),
                  std::max(pixels.right, ToInt(std::ceil(p.x + margin))),
                  std::max(pixels.bottom, ToInt(std::ceil(p.y + margin)))};
    }
    return pixels;
}

void PaintShape(Canvas& canvas, const Node& node, const Shape& shape, const Placement& placement)
{
    const Fill fill(node, shape);
    const bool erases = node.Has("erase");
    const bool strokes = node.Has("stroke");
    const ColorF stroke = ColorF::From(node.GetColor("stroke", 0));
    const float scale = placement.axis.Magnitude();
    const float strokeWidth = node.Number("edge", 1) * scale;
    // At least one pixel wide, which smooths the edges of shapes without the soft option.
    const float softness = std::max(1.0f, node.Number("soft", 0) * scale);
    // Half covered on the outline, fading out softness / 2 beyond it, which is why PixelsOf gets
    // that margin. With softness 4, a distance of 1 gives 0.25.
    const auto coverage = [&](float distance) { return std::clamp(0.5f - distance / softness, 0.0f, 1.0f); };

    Rect pixels = PixelsOf(shape, placement, softness / 2);
    // A tiling canvas is also given the pixels beyond its sides.
    if (!canvas.IsTiling())
        pixels = pixels.Intersection(Rect::At({}, canvas.GetSize()));
    for (int y = pixels.top; y < pixels.bottom; ++y)
    {
        for (int x = pixels.left; x < pixels.right; ++x)
        {
            const Vector2 p = placement.FromCanvas({x + 0.5f, y + 0.5f});
            // FromCanvas removed the scale, so the distance needs it back to be in canvas pixels
            // like softness and strokeWidth.
            const float distance = shape.distance(p) * scale;
            const float covered = coverage(distance);
            if (covered == 0)
                continue;
            // Comes first, so that a fill or stroke of the same node lands on what was erased.
            if (erases)
                canvas.Erase({x, y}, covered);
            if (!fill.IsEmpty())
                canvas.Paint({x, y}, fill.At(p, {x, y}), covered);
            // The second coverage is that of the shape shrunk by the stroke's width, so the
            // difference is a band just within the outline.
            if (strokes)
                canvas.Paint({x, y}, stroke, covered - coverage(distance + strokeWidth));
        }
    }
}

// Upright, centred on its point.
void PaintText(Canvas& canvas, const Node& node, const Placement& placement)
{
    // The text takes the group's scale but not its turn.
    const int height = ToInt(node.Number("size", 12) * placement.axis.Magnitude());
    const platform::FontFace face({"", height, node.Has("bold"), node.Has("italic")});
    const std::string text = cp949::FromUtf8(node.Argument(2));
    const ColorF color = ColorF::From(node.GetColor("fill", kWhite));

    std::vector<platform::Glyph> glyphs;
    int width = 0;
    // The whole width must be known before painting, to centre the line, so the glyphs are kept
    // for the second pass.
    for (size_t i = 0; i < text.size(); i += cp949::CharSize(text, i))
        width += glyphs.emplace_back(face.Rasterize(cp949::CodePoint(text, i))).advance;

    const Vector2 centre = placement.ToCanvas({node.Number(0), node.Number(1)});
    Point pen = {ToInt(centre.x) - width / 2, ToInt(centre.y) - face.LineHeight() / 2};
    for (const platform::Glyph& glyph : glyphs)
    {
        // Coverage is stored row by row. A glyph without pixels skips the loop, so the width never
        // divides as 0, and only moves the pen.
        for (int i = 0; i < glyph.width * glyph.height; ++i)
        {
            const Point offset = {glyph.left + i % glyph.width, glyph.top + i / glyph.width};
            canvas.Paint(pen + offset, color, glyph.coverage[i] / 255.0f);
        }
        pen.x += glyph.advance;
    }
}

void PaintChildren(Canvas& canvas, const Node& parent, const Placement& placement);

void Scatter(Canvas& canvas, const Node& node, const Placement& placement)
{
    const Size size = canvas.GetSize();
    const std::vector<float> area = node.Has("in")
                                        ? node.Numbers("in", 4)
                                        : std::vector<float>{0, 0, 1.0f * size.width, 1.0f * size.height};
    for (int i = 0; i < node.Int(0); ++i)
    {
        // Depends only on the seed, the copy's number and which property is asked for, so a
        // picture comes out the same each time.
        const auto chance = [&](int which) { return Hash(node.Int("seed", 1), i, which); };
        // Each copy paints all the children again. A chance of 0.5 means no turn and scale 1; 0.75
        // gives 90 degrees and 1.15 with the defaults.
        PaintChildren(canvas, node,
                      placement.Inner({area[0] + chance(0) * area[2], area[1] + chance(1) * area[3]},
                                      node.Number("turn", 180) * (2 * chance(2) - 1),
                                      1 + node.Number("vary", 0.3f) * (2 * chance(3) - 1)));
    }
}

Shape ShapeOf(const Node& node, Size canvas)
{
    // The huge distances give full coverage right up to the border, without a soft rim. The floor
    // keeps -0.5 from counting as pixel 0.
    if (node.keyword == "all")
        return {{}, {1.0f * canvas.width, 1.0f * canvas.height}, [=](Vector2 p) {
                    return Rect::At({}, canvas).Contains({ToInt(std::floor(p.x)), ToInt(std::floor(p.y))})
                               ? -1e6f
                               : 1e6f;
                }};
    if (node.keyword == "rect")
        return Box({node.Number(0), node.Number(1)}, {node.Number(2), node.Number(3)},
                   node.Number("radius", 0));
    if (node.keyword == "circle")
        return Ellipse({node.Number(0), node.Number(1)}, {node.Number(2), node.Number(2)});
    if (node.keyword == "ellipse")
        return Ellipse({node.Number(0), node.Number(1)}, {node.Number(2), node.Number(3)});
    if (node.keyword == "polygon")
        return Path(node, true, 0);
    if (node.keyword == "line")
        return Path(node, false, node.Number("width", 1));
    // Fail must not return, as there is no shape to give back.
    node.Fail("no such shape or definition");
}

void PaintChildren(Canvas& canvas, const Node& parent, const Placement& placement)
{
    for (const Node& node : parent.children)
    {
        if (node.keyword == "group")
        {
            const std::vector<float> at = node.Numbers("at", 2);
            PaintChildren(canvas, node,
                          placement.Inner({at[0], at[1]}, node.Number("turn", 0), node.Number("scale", 1)));
        }
        else if (node.keyword == "scatter")
            Scatter(canvas, node, placement);
        else if (node.keyword == "text")
            PaintText(canvas, node, placement);
        else
            PaintShape(canvas, node, ShapeOf(node, canvas.GetSize()), placement);
    }
}
}  // namespace

platform::Image PaintPicture(const Node& picture)
{
    const Size size = {picture.Int(1), picture.Int(2)};
    // Checked before the canvas is made from these numbers.
    if (std::min(size.width, size.height) < 1 || std::max(size.width, size.height) > platform::kMaxImageSide)
        picture.Fail("impossible size");

    Canvas canvas(size, picture.Has("tiling"));
    // The default placement has the axis {1, 0}, so top-level shapes are measured in canvas
    // pixels.
    PaintChildren(canvas, picture, {});
    return canvas.ToImage();
}
