#include "Platform/Widgets/InterfaceWriter.h"
#include "Platform/Graphics/GlyphTextures.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/TextLayout.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

static uint32_t sLastDrawing = 0;

void PanelDrawData::Clear() {
    Runs.clear();
    RunCount = 0;
    Shown.clear();
}

InterfaceWriter::InterfaceWriter(PanelDrawData& data, const InterfaceRoot& root, const std::optional<Rect>& clip)
    : mQuads(*data.Quads), mDrawData(data), mDrawing(++sLastDrawing), mUnitsPerPixel(root.UnitsPerPixel()),
      mMiddle(root.ScreenSize() * 0.5f) {
    mDrawData.RunCount = 0;
    mDrawData.Waits = false;
    std::swap(mDrawData.Shown, mDrawData.ShownBefore);
    if (clip) mClip = Rect::Between(Snap(clip->Min()), Snap(clip->Max()));
}

void InterfaceWriter::Begin(const Widget& widget) {
    mPlace = widget.Object().WorldMatrix();
    mIsTurned = mPlace[0][1] != 0 || mPlace[1][0] != 0;
    mScale = {glm::length(Vector2(mPlace[0])), glm::length(Vector2(mPlace[1]))};
    mAlpha = widget.FinalAlpha();
    mLight = 1;
    if (const Motion::Look look = Motion::LookOf(widget.Object()); look.IsMoved) {
        mPlace = look.Place * mPlace;
        mIsTurned = true;
        mAlpha *= look.Alpha;
        mLight = look.Light;
    }
    if (mClip) mQuads.SetClip(*mClip);
    else mQuads.ClearClip();
}

void InterfaceWriter::Limit(const Rect& area) {
    const Vector2 a = Snap(ToWorld(area.Min())), b = Snap(ToWorld(area.Max()));
    const Rect limit = Rect::Between(glm::min(a, b), glm::max(a, b));
    mQuads.SetClip(mClip ? mClip->Intersection(limit) : limit);
}

InterfaceWriter::~InterfaceWriter() {
    EndRun();
    mDrawData.ShownBefore.clear();
    // The panel may have needed more draw calls before. Those that it doesn't use any more release their textures.
    for (InterfaceDrawCall& run : std::span(mDrawData.Runs).subspan(mDrawData.RunCount))
        if (run.Picture || run.CustomMaterial) run = {};
}

// ---- Draw calls ----

void InterfaceWriter::Need(const Ref<Texture>& picture, int glyphPage, const Ref<Material>& look) {
    InterfaceDrawCall* run = mDrawData.RunCount ? &mDrawData.Used().back() : nullptr;
    const bool fits = run && run->CustomMaterial == look && (!picture || !run->Picture || run->Picture == picture)
        && (glyphPage < 0 || run->GlyphPage < 0 || run->GlyphPage == glyphPage);
    if (!fits) {
        EndRun();
        if (++mDrawData.RunCount > mDrawData.Runs.size()) mDrawData.Runs.emplace_back();
        run = &mDrawData.Used().back();
        run->Part.First = mQuads.Quads();
        run->CustomMaterial = look;
        run->Picture = nullptr;
        run->GlyphPage = -1;
    }
    if (picture) run->Picture = picture;
    if (glyphPage >= 0) run->GlyphPage = glyphPage;
}

void InterfaceWriter::EndRun() {
    if (!mDrawData.RunCount) return;
    InterfaceDrawCall& run = mDrawData.Used().back();
    run.Part.Count = mQuads.Quads() - run.Part.First;
    static const Property PICTURE = "_MainTex";
    if (!run.Picture) run.Values.Clear();  // the material has a texture of its own
    else if (!run.Values.Has(PICTURE) || !(run.Values.GetTexture(PICTURE) == run.Picture))
        run.Values.Set(PICTURE, run.Picture);
}

// ---- Pictures ----

bool InterfaceWriter::Show(AtlasPicture& picture) {
    if (std::exchange(picture.LastDrawing, mDrawing) != mDrawing) mDrawData.Shown.emplace_back(&picture);
    if (!picture.Page) mDrawData.Waits = true;
    return static_cast<bool>(picture.Page);
}

// Rounds to the nearest whole number, but faster than the library, and only for coordinates on the screen. Neighbouring
// pictures must touch, so 0.5 is always rounded up, even if a rounding error has made it 0.4999.
static float Round(float value) { return static_cast<float>(static_cast<int>(value + 32768.51f) - 32768); }

Vector2 InterfaceWriter::Snap(const Vector2& world) const {
    const Vector2 pixel = world / mUnitsPerPixel + mMiddle;
    return (Vector2(Round(pixel.x), Round(pixel.y)) - mMiddle) * mUnitsPerPixel;
}

void InterfaceWriter::AddQuad(const Rect& area, const Rect& uv, Color32 tint) {
    if (!mIsTurned) {
        const Vector2 from = Snap(ToWorld(area.Min())), to = Snap(ToWorld(area.Max()));
        return mQuads.Add(Rect::Between(from, to), uv, tint);
    }
    const Vector2 from = area.Min(), to = area.Max(), uvTo = uv.Max();
    mQuads.Add({{{ToWorld(from), 0}, uv.Min(), tint}, {{ToWorld({to.x, from.y}), 0}, {uvTo.x, uv.y}, tint},
        {{ToWorld({from.x, to.y}), 0}, {uv.x, uvTo.y}, tint}, {{ToWorld(to), 0}, uvTo, tint}});
}

void InterfaceWriter::Add(
    const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv, const Color& tint) {
    Need(picture, -1, look);
    AddQuad(area, uv, Shade(tint));
}

// Divides a picture into strips, so that its edges can fade out along a soft curve. `At` is the position of a line
// between two strips, from 0 to 1. `Seen` is the picture's opacity there.
struct FadeStrips {
    static constexpr size_t STRIPS = 4;
    struct Line {
        float At, Seen;
    };
    void AddFirstEdge(float share) {
        for (size_t i = 0; i <= STRIPS && share > 0; ++i) Add(StepOf(i) * share, Curve(StepOf(i)));
        if (share <= 0) Add(0, 1);
    }
    void AddLastEdge(float share) {
        for (size_t i = STRIPS + 1; i-- > 0 && share > 0;) Add(1 - StepOf(i) * share, Curve(StepOf(i)));
        if (share <= 0) Add(1, 1);
    }
    std::span<const Line> All() const { return std::span(mLines).first(mCount); }
private:
    static float StepOf(size_t strip) { return static_cast<float>(strip) / STRIPS; }
    static float Curve(float step) { return step * step * (3 - 2 * step); }
    void Add(float at, float seen) { mLines[mCount++] = {at, seen}; }
    std::array<Line, 2 * (STRIPS + 1)> mLines;
    size_t mCount = 0;
};

void InterfaceWriter::AddFading(const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area,
    const Rect& uv, const Color& tint, const Vector2& fade) {
    FadeStrips columns, rows;
    columns.AddFirstEdge(fade.x);
    columns.AddLastEdge(fade.x);
    rows.AddFirstEdge(fade.y);
    rows.AddLastEdge(0);
    Need(picture, -1, look);
    const auto corner = [&](const FadeStrips::Line& column, const FadeStrips::Line& row) -> SpriteVertex {
        const Vector2 place(column.At, row.At);
        const Color seen{tint.r, tint.g, tint.b, tint.a * column.Seen * row.Seen};
        return {{ToWorld(area.Min() + place * area.Size()), 0}, uv.Min() + place * uv.Size(), Shade(seen)};
    };
    const auto across = columns.All(), up = rows.All();
    for (size_t y = 0; y + 1 < up.size(); ++y)
        for (size_t x = 0; x + 1 < across.size(); ++x)
            mQuads.Add({corner(across[x], up[y]), corner(across[x + 1], up[y]), corner(across[x], up[y + 1]),
                corner(across[x + 1], up[y + 1])});
}

void InterfaceWriter::AddSlices(AtlasPicture& picture, const Rect& area, const Color& tint) {
    if (!Show(picture)) return;
    const float outset = picture.Outset;
    const Rect all{area.x - outset, area.y - outset, area.width + 2 * outset, area.height + 2 * outset};
    Need(picture.Page, -1, nullptr);
    const Color32 color = Shade(tint);
    // If the picture's edges don't fit, all of them become narrower.
    const float across = std::min(1.0f, all.width / std::max(picture.Left + picture.Right, 0.01f)),
                up = std::min(1.0f, all.height / std::max(picture.Bottom + picture.Top, 0.01f));
    Vector2 places[] = {all.Min(), all.Min() + Vector2(picture.Left * across, picture.Bottom * up),
        all.Max() - Vector2(picture.Right * across, picture.Top * up), all.Max()};
    const Vector2 from = picture.Uv.Min(), to = picture.Uv.Max(), part = picture.Uv.Size() / picture.Size;
    const Vector2 uvs[] = {
        from, from + Vector2(picture.Left, picture.Bottom) * part, to - Vector2(picture.Right, picture.Top) * part, to};
    if (!mIsTurned)
        for (Vector2& place : places) place = Snap(ToWorld(place));
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect piece = Rect::Between({places[x].x, places[y].y}, {places[x + 1].x, places[y + 1].y});
            if (piece.width == 0 || piece.height == 0) continue;
            Rect uv = Rect::Between({uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y});
            // If the middle is narrow, only a part of the picture's middle is drawn. Squeezing all of it into this
            // space would make it blurred.
            const float pixel = mUnitsPerPixel;
            if (x == 1)
                uv.width = std::min(uv.width, std::max(all.width - picture.Left - picture.Right, pixel) * part.x);
            if (y == 1)
                uv.height = std::min(uv.height, std::max(all.height - picture.Top - picture.Bottom, pixel) * part.y);
            if (mIsTurned) AddQuad(piece, uv, color);
            else mQuads.Add(piece, uv, color);
        }
}

void InterfaceWriter::AddTriangles(
    AtlasPicture& picture, const Rect& area, std::span<const Vector2> fan, const Color& tint) {
    if (!Show(picture)) return;
    Need(picture.Page, -1, nullptr);
    const Color32 color = Shade(tint);
    const auto corner = [&](const Vector2& point) -> SpriteVertex {
        return {{ToWorld(area.Min() + point * area.Size()), 0}, picture.Uv.Min() + point * picture.Uv.Size(), color};
    };
    for (size_t i = 1; i + 1 < fan.size(); ++i)
        mQuads.Add({corner(fan[0]), corner(fan[i]), corner(fan[0]), corner(fan[i + 1])});
}

// ---- Texts ----

void InterfaceWriter::AddGlyphs(
    const TextLayout& text, const Vector2& start, float unitsPerPixel, const Color32* tint) {
    const float pixel = unitsPerPixel * mScale.x;
    const bool isSharp = !mIsTurned && std::abs(pixel / mUnitsPerPixel - 1) < 0.01f;
    const Vector2 origin = isSharp ? Snap(ToWorld(start)) : start;
    const float unit = isSharp ? mUnitsPerPixel : unitsPerPixel;
    int page = -1;
    const auto alpha = [this](
                           uint8_t value) { return static_cast<uint8_t>(static_cast<float>(value) * mAlpha + 0.5f); };
    for (const TextLayout::Line& line : text.Lines())
        for (const TextLayout::Character& character : text.Characters().subspan(line.First, line.End - line.First)) {
            const Glyph& glyph = *character.Shape;
            if (glyph.Width == 0) continue;
            if (std::exchange(page, glyph.Page) != glyph.Page) Need(nullptr, glyph.Page, nullptr);
            Color32 color = tint ? *tint : character.Tint;
            color.a = alpha(tint ? static_cast<uint8_t>(tint->a * character.Tint.a / 255) : color.a);
            const float pen = isSharp ? Round(character.Pen) : character.Pen;
            const Rect area{origin.x + (pen + glyph.Left) * unit,
                origin.y + (line.Baseline + glyph.Top - glyph.Height) * unit, glyph.Width * unit, glyph.Height * unit};
            if (isSharp) mQuads.Add(area, GlyphTextures::InterfaceUv(glyph), color);
            else AddQuad(area, GlyphTextures::InterfaceUv(glyph), color);
        }
}

void InterfaceWriter::AddText(const TextLayout& text, const Vector2& start, float unitsPerPixel, TextEffect effect) {
    const float step = std::max(1.0f, std::round(text.LineHeight() / 24)) * unitsPerPixel;
    if (effect == TextEffect::SHADOW) {
        static constexpr Color32 SHADOW{0, 0, 0, 190}, INNER{0, 0, 0, 30}, OUTER{0, 0, 0, 15};
        // A single shadow under large letters would have a visible edge. It is blurred by drawing several faint shadows
        // in two rings.
        static constexpr Vector2 INNER_RING[] = {
            {0.9f, -0.5f}, {0.45f, 0.3f}, {-0.45f, 0.3f}, {-0.9f, -0.5f}, {-0.45f, -1.3f}, {0.45f, -1.3f}};
        static constexpr Vector2 OUTER_RING[] = {{2, -0.5f}, {1.6f, 0.7f}, {0.6f, 1.4f}, {-0.6f, 1.4f}, {-1.6f, 0.7f},
            {-2, -0.5f}, {-1.6f, -1.7f}, {-0.6f, -2.4f}, {0.6f, -2.4f}, {1.6f, -1.7f}};
        if (step <= unitsPerPixel) AddGlyphs(text, start + Vector2(step, -step), unitsPerPixel, &SHADOW);
        else {
            for (const Vector2& place : OUTER_RING) AddGlyphs(text, start + place * step, unitsPerPixel, &OUTER);
            for (const Vector2& place : INNER_RING) AddGlyphs(text, start + place * step, unitsPerPixel, &INNER);
        }
    } else if (effect == TextEffect::OUTLINE) {
        static constexpr Color32 OUTLINE{0, 0, 0, 230};
        for (const Vector2& side : {Vector2(-1, -1), Vector2(1, -1), Vector2(-1, 1), Vector2(1, 1)})
            AddGlyphs(text, start + side * step, unitsPerPixel, &OUTLINE);
    }
    AddGlyphs(text, start, unitsPerPixel, nullptr);
    if (!text.HasUnderlines()) return;
    const float height = std::max(1.0f, std::round(text.LineHeight() / 20)), below = std::round(text.LineHeight() / 8);
    for (size_t k = 0; k < text.Lines().size(); ++k) {
        const TextLayout::Line& line = text.Lines()[k];
        for (uint32_t i = line.First; i < line.End; ++i) {
            const TextLayout::Character& first = text.Characters()[i];
            if (!first.IsUnderlined) continue;
            while (i + 1 < line.End && text.Characters()[i + 1].IsUnderlined
                && text.Characters()[i + 1].Tint == first.Tint)
                ++i;
            for (const auto& [left, right] : text.PiecesOf(k, first.At, text.Characters()[i].At + 1)) {
                const Rect area{start.x + left * unitsPerPixel, start.y + (line.Baseline - below) * unitsPerPixel,
                    (right - left) * unitsPerPixel, height * unitsPerPixel};
                Add(*Atlas::White(), area, {0, 0, 1, 1}, first.Tint);
            }
        }
    }
}

}  // namespace qd
