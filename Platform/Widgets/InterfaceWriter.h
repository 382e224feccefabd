#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

class InterfaceRoot;
class TextLayout;
class Widget;

// What is drawn at once: pictures of one texture between texts of one page of glyphs.
struct InterfaceRun {
    QuadRange Part;
    Ref<Texture> Picture;
    int GlyphPage = -1;
    Ref<Material> Look;  // none: the interface's own material
    ShaderValues Values;
};

// What a panel has drawn, kept until something in it changes. Refilled, it takes no new memory.
struct InterfacePicture {
    std::span<InterfaceRun> Used() { return std::span(Runs).first(RunCount); }
    Ref<Mesh> Quads = New<Mesh>();
    std::vector<InterfaceRun> Runs;
    size_t RunCount = 0;
    std::vector<Ref<AtlasPicture>> Shown, ShownBefore;  // held, so that the atlas keeps them
    bool Waits = false;                                 // true: one of its pictures is still being read
    void Clear();
};

// Widgets draw with this. Places are in units, seen from the widget's object. What isn't turned is moved to whole
// pixels.
class InterfaceWriter {
public:
    // The clipping rectangle is in the world's coordinates.
    InterfaceWriter(InterfacePicture& picture, const InterfaceRoot& root, const std::optional<Rect>& clip);
    ~InterfaceWriter();
    // Does the same as `SetFade` of `SpriteWriter`, in the world's coordinates.
    void SetFade(float top, float height) { mQuads.SetFade(top, height); }

    void Begin(const Widget& widget);
    float Scale() const { return mScale.x; }  // the widget's scale in the world
    float PixelsPerUnit() const { return mScale.x / mUnitsPerPixel; }
    // For widgets that change by themselves: the panel draws again in the next frame.
    void DrawAgain() { mDrawsAgain = true; }
    bool DrawsAgain() const { return mDrawsAgain; }

    // `part` says how much of the picture is shown, from 0 to 1 in both directions.
    void Add(AtlasPicture& picture, const Rect& area, const Rect& part, const Color& tint) {
        if (Show(picture)) Add(picture.Page, nullptr, area, Inner(picture.Uv, part), tint);
    }
    void AddGrey(AtlasPicture& picture, const Rect& area, const Color& tint) {
        if (Show(picture))
            Add(picture.Page, nullptr, area, {picture.Uv.x, picture.Uv.y + 2, picture.Uv.width, picture.Uv.height},
                tint);
    }
    void Add(
        const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv, const Color& tint);
    // The same, but fading out towards the left, right and lower edge. `fade`: over which share of the width and
    // height.
    void AddFading(const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv,
        const Color& tint, const Vector2& fade);
    void AddSlices(AtlasPicture& picture, const Rect& area, const Color& tint);
    // Draws the part of the picture within these points, from 0 to 1; the triangles lie around the first one.
    void AddTriangles(AtlasPicture& picture, const Rect& area, std::span<const Vector2> fan, const Color& tint);
    // `start` is the left top of the text, whose pixels are `unitsPerPixel` large.
    void AddText(const TextLayout& text, const Vector2& start, float unitsPerPixel, TextEffect effect);

    // From now on, only what lies in this area is shown, until the next widget.
    void Limit(const Rect& area);

private:
    static Rect Inner(const Rect& uv, const Rect& part) {
        return {uv.x + part.x * uv.width, uv.y + part.y * uv.height, part.width * uv.width, part.height * uv.height};
    }
    bool Show(AtlasPicture& picture);  // false while the picture is still being read
    void Need(const Ref<Texture>& picture, int glyphPage, const Ref<Material>& look);
    void EndRun();
    void AddGlyphs(const TextLayout& text, const Vector2& start, float unitsPerPixel, const Color32* tint);
    Vector2 ToWorld(const Vector2& point) const { return Vector2(TransformPoint(mPlace, {point, 0})); }
    Vector2 Snap(const Vector2& world) const;
    Color Shade(const Color& tint) const {
        return {tint.r * mLight, tint.g * mLight, tint.b * mLight, tint.a * mAlpha};
    }
    void AddQuad(const Rect& area, const Rect& uv, Color32 tint);

    SpriteWriter mQuads;
    InterfacePicture& mPicture;
    const uint32_t mDrawing;
    const float mUnitsPerPixel;
    const Vector2 mMiddle;  // the screen's middle, in pixels
    std::optional<Rect> mClip;
    Matrix4 mPlace{1};
    Vector2 mScale{1};
    float mAlpha = 1;
    float mLight = 1;
    bool mIsTurned = false, mDrawsAgain = false;  // turned, or moved by a `Motion`: nothing is brought to whole pixels
};

}  // namespace qd
