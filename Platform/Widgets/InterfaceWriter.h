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
    Ref<Material> Look;  // none: the interface's own
    ShaderValues Values;
};

// What a panel shows, kept until something in it changes. Refilled, it takes no new memory.
struct InterfacePicture {
    std::span<InterfaceRun> Used() { return std::span(Runs).first(RunCount); }
    Ref<Mesh> Quads = New<Mesh>();
    std::vector<InterfaceRun> Runs;
    size_t RunCount = 0;
    std::vector<Ref<AtlasPicture>> Shown, ShownBefore;  // the atlas keeps them meanwhile
    bool Waits = false;                                 // for one that is being read
    void Clear();
};

// What widgets draw with. Places are units, seen from the widget's object. What isn't turned comes to lie on whole
// pixels.
class InterfaceWriter {
public:
    // The clipping rectangle is one of the world.
    InterfaceWriter(InterfacePicture& picture, const InterfaceRoot& root, const std::optional<Rect>& clip);
    ~InterfaceWriter();
    void SetFade(float top, float height) { mQuads.SetFade(top, height); }  // as a `SpriteWriter`, in the world

    void Begin(const Widget& widget);
    float Scale() const { return mScale.x; }  // of the widget in the world
    float PixelsPerUnit() const { return mScale.x / mUnitsPerPixel; }
    // Something changes by itself: the panel draws again in the next frame.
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
    // The same, clear at the left, right and lower edge: `fade` says from which share of the width and height on.
    void AddFading(const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv,
        const Color& tint, const Vector2& fade);
    void AddSlices(AtlasPicture& picture, const Rect& area, const Color& tint);
    // Draws the part of the picture within these points, from 0 to 1; the triangles lie around the first one.
    void AddTriangles(AtlasPicture& picture, const Rect& area, std::span<const Vector2> fan, const Color& tint);
    // `start` is the left top of the text, whose pixels are `unitsPerPixel` large.
    void AddText(const TextLayout& text, const Vector2& start, float unitsPerPixel, TextEffect effect);

    // From now on only what lies in this area, until the next widget.
    void Limit(const Rect& area);

private:
    static Rect Inner(const Rect& uv, const Rect& part) {
        return {uv.x + part.x * uv.width, uv.y + part.y * uv.height, part.width * uv.width, part.height * uv.height};
    }
    bool Show(AtlasPicture& picture);  // false while it isn't there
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
    const Vector2 mMiddle;  // of the screen, in pixels
    std::optional<Rect> mClip;
    Matrix4 mPlace{1};
    Vector2 mScale{1};
    float mAlpha = 1;
    float mLight = 1;
    bool mIsTurned = false, mDrawsAgain = false;  // turned, or moved by a `Motion`: nothing is brought to whole pixels
};

}  // namespace qd
