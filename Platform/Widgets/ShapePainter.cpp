#include "Platform/Widgets/ShapePainter.h"
#include "Platform/Base/Text.h"
#include "Platform/Math/Vector.h"
#include "Platform/Text/Font.h"
#include <cmath>

namespace qd {
namespace {

// Returns how much of a pixel lies within a shape, from 0 to 1. `distance` is the distance from the pixel to the edge
// of the shape. It is negative inside the shape.
float Cover(float distance) { return std::clamp(0.5f - distance, 0.0f, 1.0f); }

// The colours aren't multiplied by their alpha, so the weighted sum must be divided by the total
// alpha. If both alphas are 0.5, the total is 0.75 and the front makes up two thirds of the
// colour. A total of 0 returns early because of that division.
Color Over(const Color& front, const Color& back) {
    const float alpha = front.a + back.a * (1 - front.a);
    if (alpha <= 0) return front.WithAlpha(0);
    return (front * front.a + back * (back.a * (1 - front.a))).WithAlpha(0) * (1 / alpha) + Color(0, 0, 0, alpha);
}

template <class F> Image Paint(int width, int height, F colorAt) {
    Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Color32 color = colorAt(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
            std::copy_n(&color.r, 4, image.At(x, y));
        }
    return image;
}

// Only the first and the last colour count. The clamp is needed for the rows of the glow, where
// `part` lies below 0 or above 1.
Color At(const std::vector<ThemeColor>& colors, float part) {
    return colors.empty() ? Color::CLEAR : Mix(colors.front(), colors.back(), std::clamp(part, 0.0f, 1.0f));
}

// Returns the distance of a point to the edge of a rectangle around (0, 0). It is negative inside. The corners are cut
// off or round.
float DistanceToFrame(const Vector2& point, const Vector2& half, const float (&corners)[4], bool isRound) {
    const Vector2 past = glm::abs(point) - half;
    // Since y grows downwards, the corners are numbered clockwise from the top left. `lower` and
    // `upper` are the smaller and the larger index, not places.
    const int lower = point.x < 0 ? 0 : 1, upper = 3 - lower;
    const float corner = corners[point.y < 0 ? lower : upper];
    if (isRound) {
        const Vector2 inner = past + corner;
        return glm::length(glm::max(inner, 0.0f)) + std::min(std::max(inner.x, inner.y), 0.0f) - corner;
    }
    const float box = glm::length(glm::max(past, 0.0f)) + std::min(std::max(past.x, past.y), 0.0f);
    // The second value is the distance to the diagonal of the cut; 0.70711 is 1 / √2. With a
    // corner of 8, a point 4 inside both sides gives -4 - 4 + 8 = 0, so it lies on the cut.
    return std::max(box, (past.x + past.y + corner) * 0.70711f);
}

float DistanceToLine(const Vector2& point, const Vector2& from, const Vector2& to) {
    const Vector2 along = to - from, there = point - from;
    const float size = dot(along, along);
    return glm::length(there - along * (size > 0 ? std::clamp(dot(there, along) / size, 0.0f, 1.0f) : 0));
}

template <class F> void ForEachLine(const std::vector<float>& points, F visit) {
    for (size_t i = 0; i + 3 < points.size(); i += 2)
        visit(Vector2(points[i], points[i + 1]), Vector2(points[i + 2], points[i + 3]));
}

// Fewer than three points have no area and count as far away. The list is a copy because the first
// point is added again to close the outline. A point is inside if a ray to its right crosses the
// outline an odd number of times.
float DistanceToShape(const Vector2& point, std::vector<float> corners) {
    if (corners.size() < 6) return 100;
    corners.insert(corners.end(), {corners[0], corners[1]});
    float distance = 100;
    bool isInside = false;
    ForEachLine(corners, [&](const Vector2& a, const Vector2& b) {
        distance = std::min(distance, DistanceToLine(point, a, b));
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            isInside = !isInside;
    });
    return isInside ? -distance : distance;
}

}  // namespace

PaintedFrame PaintFrame(const FrameStyle& style, float pixelsPerUnit) {
    float corners[4] = {}, largest = 0;
    // If the style has fewer than four corners, the last one is repeated: {8, 2} becomes 8, 2, 2,
    // 2.
    for (size_t i = 0; i < 4 && !style.Corners.empty(); ++i) {
        corners[i] = std::round(style.Corners[std::min(i, style.Corners.size() - 1)] * pixelsPerUnit);
        largest = std::max(largest, corners[i]);
    }
    const float border = style.Border > 0 ? std::max(std::round(style.Border * pixelsPerUnit), 1.0f) : 0;
    const float shine = style.Shine > 0 ? std::max(std::round(1.5f * pixelsPerUnit), 1.0f) : 0;
    // `corner` must have room for the largest corner, the border and the bright line, since these
    // must not be stretched. If the largest of them is 8 pixels and the glow 4, `corner` is 9,
    // `side` is 2 × 13 + 16 = 42, and the frame without its glow is 34 pixels wide.
    const int outset = ToInt(std::ceil(style.Glow * pixelsPerUnit)),
              corner = ToInt(std::max({largest, border, shine})) + 1, middle = 16;
    const int side = 2 * (corner + outset) + middle;
    const Vector2 center(static_cast<float>(side) / 2), half(static_cast<float>(side) / 2 - static_cast<float>(outset));
    // The interface later stretches this picture to the height of a frame. Only the picture's middle is stretched,
    // while its corners keep their size. `stretched` returns where a point of the picture will then be, from 0 (top) to
    // 1 (bottom).
    const float edges = static_cast<float>(corner), height = std::max(style.Height * pixelsPerUnit, 2 * half.y);
    // With a corner of 9 and a height of 100, row 17 of 34 gives (9 + 8 / 16 × 82) / 100 = 0.5,
    // and row 30 gives 1 - 4 / 100 = 0.96. The gradient thus looks even once the frame has its
    // full height.
    const auto stretched = [&](float at, float length) {
        if (at < edges) return at / length;
        if (at > edges + middle) return 1 - (2 * half.y - at) / length;
        return (edges + (at - edges) / middle * (length - 2 * edges)) / length;
    };
    const auto colorAt = [&](float x, float y) {
        const float distance = DistanceToFrame(Vector2(x, y) - center, half, corners, style.IsRound);
        const float down = y - static_cast<float>(outset), part = stretched(down, height);
        const float outer = Cover(distance), inner = Cover(distance + border);
        const Color fill = At(style.Fill, part), edge = border > 0 ? At(style.Edge, part) : fill;
        const float alpha = edge.a * (outer - inner) + fill.a * inner;
        const float edgePart = alpha > 0 ? edge.a * (outer - inner) / alpha : 1;
        Color body = Mix(fill, edge, edgePart).WithAlpha(alpha);
        if (down >= 0 && down < shine) {  // a bright line, which is strongest at a third of its width
            const float along = std::clamp((x - static_cast<float>(corner + outset)) / middle, 0.0f, 1.0f);
            body = Over(
                Color(0.87f, 0.96f, 1, style.Shine * outer * (along < 0.3f ? along / 0.3f : (1 - along) / 0.7f)), body);
        }
        if (outset == 0) return body;
        // The glow looks as if a blurred copy of the frame lay behind the frame. At the frame's edge, it has half of
        // its strength.
        const float away = std::clamp(distance / static_cast<float>(outset), 0.0f, 1.0f);
        // The cubic factor makes the glow reach exactly 0 at `outset`; halfway there, about 0.159
        // × 0.875 = 0.14 of its strength is left. `1 - inner` keeps it from showing through a
        // translucent fill.
        return Over(body,
            style.GlowColor.WithAlpha(
                style.GlowColor.a * (0.5f * std::erfc(away * 1.41421f) * (1 - away * away * away)) * (1 - inner)));
    };
    return {Paint(side, side, colorAt), corner + outset, outset};
}

Image PaintIcon(const IconStyle& style, int side) {
    // Icons are described on a grid of 24 × 24. `unit` is the size of a pixel on that grid, for
    // example 0.5 for a side of 48. Dividing by it at the end turns distances into pixels for
    // `Cover`.
    const float unit = 24.0f / static_cast<float>(side);
    return Paint(side, side, [&](float x, float y) {
        const Vector2 point(x * unit, y * unit);
        float distance = 100;
        for (const auto& line : style.Lines)
            ForEachLine(line, [&](const Vector2& a, const Vector2& b) {
                // The smallest distance joins all parts into one shape, so a translucent colour
                // isn't applied twice where lines cross.
                distance = std::min(distance, DistanceToLine(point, a, b) - style.Width / 2);
            });
        for (const auto& shape : style.Shapes) distance = std::min(distance, DistanceToShape(point, shape));
        for (const auto& ring : style.Circles)
            if (ring.size() == 3)
                distance = std::min(
                    distance, std::abs(glm::length(point - Vector2(ring[0], ring[1])) - ring[2]) - style.Width / 2);
        for (const auto& dot : style.Dots)
            if (dot.size() == 3) distance = std::min(distance, glm::length(point - Vector2(dot[0], dot[1])) - dot[2]);
        return style.Color.WithAlpha(style.Color.a * Cover(distance / unit));
    });
}

Image PaintStandIn(std::string_view name, int side) {
    const float hue = static_cast<float>(std::hash<std::string_view>()(name) % 360) / 60;
    const auto channel = [&](float shift) {
        // Each channel moves between 0.18 and 0.48 as the hue goes round from 0 to 6. Hue 0 gives
        // (0.48, 0.18, 0.18), a dark red. The tile stays dark enough for the light letters.
        return 0.18f + 0.3f * std::clamp(std::abs(std::fmod(hue + shift, 6.0f) - 3) - 1, 0.0f, 1.0f);
    };
    const Color tile(channel(0), channel(4), channel(2));
    const float half = static_cast<float>(side) / 2, round = half / 4;
    Image image = Paint(side, side, [&](float x, float y) {
        return tile.WithAlpha(
            Cover(DistanceToFrame(Vector2(x, y) - half, Vector2(half), {round, round, round, round}, true)));
    });

    // Shows two letters of the last word in the name, since similar names often differ there.
    std::string_view last = name.substr(name.find_last_of("/_") + 1);
    SizedFont& font = Font::Bold()->AtSize(side * 2 / 5);
    float width = 0;
    std::vector<const Glyph*> letters;
    // The total width must be known before the first letter is drawn, so that the letters can be
    // centred. The name "ui/btn_close" gives "cl"; a name that ends in a separator gives no
    // letters.
    while (!last.empty() && letters.size() < 2) {
        const Glyph& letter = font.Get(NextCharacter(last));
        letters.push_back(&letter);
        width += letter.Advance;
    }
    int pen = ToInt(half - width / 2);
    for (const Glyph* letter : letters) {
        const Image& page = GlyphPages::Shared()->Pages()[letter->Page]->Pixels;
        for (int y = 0; y < letter->Height; ++y)
            for (int x = 0; x < letter->Width; ++x) {
                const int toX = pen + letter->Left + x, toY = side / 2 + side / 7 - letter->Top + y;
                if (toX < 0 || toY < 0 || toX >= side || toY >= side) continue;
                uint8_t* pixel = image.At(toX, toY);
                const int cover = *page.At(letter->X + x, letter->Y + y);
                // Moves the colour towards 230 by the glyph's cover: 80 becomes 155 at a cover of
                // 128. Alpha isn't touched, so the tile's corners stay clear.
                for (int i = 0; i < 3; ++i) pixel[i] = static_cast<uint8_t>(pixel[i] + (230 - pixel[i]) * cover / 255);
            }
        pen += ToInt(std::round(letter->Advance));
    }
    return image;
}

}  // namespace qd
