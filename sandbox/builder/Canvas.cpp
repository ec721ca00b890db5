/*
 * Blends colours into a grid of pixels and turns the result into an image with straight alpha.
 * Paint and Erase both reach their pixel through At, which either wraps a point outside the canvas
 * or gives null, and then nothing is drawn.
 */
#include "sandbox/builder/Canvas.h"

Canvas::Canvas(Size size, bool tiling)
    : m_size(size), m_tiling(tiling), m_pixels(static_cast<size_t>(size.width) * size.height)
{}

ColorF* Canvas::At(Point pixel)
{
    // The remainder of a negative number is negative in C++, hence the second step: -1 with a
    // period of 64 gives -1, then 63.
    const auto wrap = [](int value, int period) { return (value % period + period) % period; };
    if (!Rect::At({}, m_size).Contains(pixel))
    {
        if (!m_tiling)
            return nullptr;
        pixel = {wrap(pixel.x, m_size.width), wrap(pixel.y, m_size.height)};
    }
    return &m_pixels[static_cast<size_t>(pixel.y) * m_size.width + pixel.x];
}

void Canvas::Paint(Point pixel, const ColorF& color, float coverage)
{
    // The given colour is not premultiplied; the product makes it so. Half-covering opaque red on
    // an empty pixel stores red 0.5 and alpha 0.5, and a second coat brings both to 0.75.
    const float alpha = color.a * coverage;
    if (ColorF* under = At(pixel))
        *under = ColorF{color.r, color.g, color.b, 1} * alpha + *under * (1 - alpha);
}

void Canvas::Erase(Point pixel, float coverage)
{
    // Scales colour and alpha alike, which keeps the pixel premultiplied.
    if (ColorF* under = At(pixel))
        *under = *under * (1 - coverage);
}

platform::Image Canvas::ToImage() const
{
    // Empty pixels take the mean colour, so that filtering draws no dark seam round a cut-out.
    ColorF mean;
    // The sum needs no division by the number of pixels, since dividing by its own alpha below
    // gives the mean weighted by coverage.
    for (const ColorF& pixel : m_pixels)
        mean = mean + pixel;

    platform::Image image(m_size.width, m_size.height);
    for (size_t i = 0; i < m_pixels.size(); ++i)
    {
        const ColorF& source = m_pixels[i].a > 0 ? m_pixels[i] : mean;
        // A canvas without any paint has no alpha to divide by and gets colour 0.
        const Color color = source.a > 0 ? (source * (1 / source.a)).ToColor() : 0;
        image.pixels[i] = WithAlpha(color, ToChannel(m_pixels[i].a));
    }
    return image;
}
