/*
 * Draws a named picture from the atlas, whole or filled in part, and remembers which picture it
 * found. Changes to the name, fill or greyness mark the widget as changed, but only if the value
 * is really different. `Draw` asks for the picture at its size in pixels and then fills it by a
 * limiting rectangle or, clockwise, by triangles.
 */
#include "Platform/Widgets/Sprite.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/InterfaceWriter.h"
#include "Platform/Widgets/Theme.h"
#include <numbers>

namespace qd {

DESCRIBE(Sprite)

void Sprite::SetName(std::string_view value) {
    if (m_Name == value) return;
    m_Name = value;
    mPicture = nullptr;
    MarkChanged();
}

void Sprite::SetFillAmount(float value) {
    value = value >= 0 ? std::min(value, 1.0f) : 0;  // NaN also becomes 0
    if (std::exchange(m_FillAmount, value) != value) MarkChanged();
}

void Sprite::SetGrey(bool value) {
    if (std::exchange(m_IsGrey, value) != value) MarkChanged();
}

Ref<AtlasPicture> Sprite::Picture(int pixels) const {
    if (m_Name.empty()) return nullptr;
    // The remembered picture only counts for the same pixel size and as long as the atlas hasn't
    // been reset. If it has been dropped meanwhile, `Hold` gives null and the search below runs
    // again.
    if (mGeneration == Atlas::CountResets() && mPixels == pixels)
        if (Ref<AtlasPicture> known = mPicture.Hold()) return known;
    Ref<AtlasPicture> found = Atlas::Find(m_Folder ? m_Folder->PathOf(m_Name) : m_Name, pixels);
    mPicture = found;
    mGeneration = Atlas::CountResets();
    mPixels = pixels;
    return found;
}

int Sprite::MinimumWidth() const {
    const FrameStyle* frame = Theme::Current().FindFrame(m_Name);
    return frame ? frame->SmallestSide() : 0;
}

int Sprite::MinimumHeight() const { return MinimumWidth(); }

void Sprite::Draw(InterfaceWriter& writer) {
    const Rect area = LocalRect();
    const Ref<AtlasPicture> picture = Picture(
        ToInt(std::round(std::min(area.width, area.height) * writer.PixelsPerUnit())));
    if (!picture || m_FillAmount <= 0) return;
    const Color& tint = GetColor();
    if (m_FillAmount < 1) {
        if (m_Fill == SpriteFill::CLOCKWISE) return DrawSector(writer, *picture, tint);
        Rect shown = area;
        if (m_Fill == SpriteFill::RIGHTWARDS || m_Fill == SpriteFill::LEFTWARDS) shown.width *= m_FillAmount;
        else shown.height *= m_FillAmount;
        if (m_Fill == SpriteFill::LEFTWARDS) shown.x = area.x + area.width - shown.width;
        // Y grows upwards, so filling downwards keeps the upper part: at 0.3 of a height of 100,
        // that is 70 to 100.
        if (m_Fill == SpriteFill::DOWNWARDS) shown.y = area.y + area.height - shown.height;
        writer.Limit(shown);
    }
    if (picture->IsSliced()) writer.AddSlices(*picture, area, tint);
    else if (m_IsGrey) writer.AddGrey(*picture, area, tint);
    else writer.Add(*picture, area, m_IsMirrored ? Rect{1, 0, -1, 1} : Rect{0, 0, 1, 1}, tint);
}

// Shows only a sector of the picture, which begins at the top and goes clockwise. `fan` has the corners of its
// triangles: the middle of the picture, then points on the picture's edge.
void Sprite::DrawSector(InterfaceWriter& writer, AtlasPicture& picture, const Color& tint) const {
    // Seven points are enough: the middle, the top, up to four corners and the end of the sector.
    // An amount of 0.5 needs five: the middle, (0.5, 1), (1, 1), (1, 0) and (0.5, 0).
    Vector2 fan[7] = {{0.5f, 0.5f}, {0.5f, 1}};
    size_t count = 2;
    static constexpr float CORNERS[] = {0.125f, 0.375f, 0.625f, 0.875f};
    const auto edge = [](float part) {
        const float angle = part * 2 * std::numbers::pi_v<float>;
        const Vector2 way(std::sin(angle), std::cos(angle));
        // Dividing by the longer component moves the point from a circle to the edge of the
        // square.
        return Vector2(0.5f) + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    for (float corner : CORNERS)
        if (corner < m_FillAmount) fan[count++] = edge(corner);
    fan[count++] = edge(m_FillAmount);
    writer.AddTriangles(picture, LocalRect(), std::span(fan).first(count), tint);
}

}  // namespace qd
