#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

class InterfaceRoot;
class TextLayout;
class Widget;

// A part of the interface that takes one draw call: pictures from one texture, and texts from one page of glyphs.
struct InterfaceRun {
    QuadRange Part;
    Ref<Texture> Picture;
    int GlyphPage = -1;
    Ref<Material> Look;  // null: the interface's own material
    ShaderValues Values;
};

// The quads that a panel has written. They are kept until something in the panel changes. Filling it again allocates no
// memory.
struct InterfacePicture {
    std::span<InterfaceRun> Used() { return std::span(Runs).first(RunCount); }
    Ref<Mesh> Quads = New<Mesh>();
    std::vector<InterfaceRun> Runs;
    size_t RunCount = 0;
    std::vector<Ref<AtlasPicture>> Shown, ShownBefore;  // `Ref`s, so that the atlas keeps these pictures
    bool Waits = false;                                 // whether a worker is still reading one of its pictures
    void Clear();
};

// Widgets use this to draw. Places are in units, in the coordinates of the widget's object. Anything that isn't rotated
// is aligned to whole pixels.
class InterfaceWriter {
public:
    // The clipping rectangle is in the world's coordinates.
    InterfaceWriter(InterfacePicture& picture, const InterfaceRoot& root, const std::optional<Rect>& clip);
    ~InterfaceWriter();
    // Works like `SpriteWriter::SetFade`, in the world's coordinates.
    void SetFade(float top, float height) { mQuads.SetFade(top, height); }

    void Begin(const Widget& widget);
    float Scale() const { return mScale.x; }  // the widget's scale in the world
    float PixelsPerUnit() const { return mScale.x / mUnitsPerPixel; }
    // For widgets that change by themselves: the panel is drawn again in the next frame.
    void DrawAgain() { mDrawsAgain = true; }
    bool DrawsAgain() const { return mDrawsAgain; }

    // `part` is the rectangle of the picture that is shown, from 0 to 1 in both directions.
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
    // The same, but the picture fades out towards its left, right and lower edge. `fade` says over which share of the
    // width and height.
    void AddFading(const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv,
        const Color& tint, const Vector2& fade);
    void AddSlices(AtlasPicture& picture, const Rect& area, const Color& tint);
    // Draws the part of the picture that these points enclose. They are from 0 to 1, and all triangles have the first
    // one as a corner.
    void AddTriangles(AtlasPicture& picture, const Rect& area, std::span<const Vector2> fan, const Color& tint);
    // `start` is the left top of the text. `unitsPerPixel` is the size of the text's pixels.
    void AddText(const TextLayout& text, const Vector2& start, float unitsPerPixel, TextEffect effect);

    // From now on until the next widget, only what is inside this area is shown.
    void Limit(const Rect& area);

private:
    static Rect Inner(const Rect& uv, const Rect& part) {
        return {uv.x + part.x * uv.width, uv.y + part.y * uv.height, part.width * uv.width, part.height * uv.height};
    }
    bool Show(AtlasPicture& picture);  // returns false while a worker is still reading the picture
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
    const Vector2 mMiddle;  // the middle of the screen in pixels
    std::optional<Rect> mClip;
    Matrix4 mPlace{1};
    Vector2 mScale{1};
    float mAlpha = 1;
    float mLight = 1;
    // Rotated, or moved by a `Motion`: then nothing is aligned to whole pixels.
    bool mIsTurned = false, mDrawsAgain = false;
};

}  // namespace qd
