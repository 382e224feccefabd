#pragma once
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

class InterfaceRoot;
class TextLayout;
class Widget;

// A part of the interface that takes one draw call: all of its pictures are in one texture, and all of its glyphs on
// one page.
struct InterfaceDrawCall {
    QuadRange Part;
    Ref<Texture> Picture;
    int GlyphPage = -1;
    Ref<Material> CustomMaterial;  // null for the interface's normal material
    ShaderValues Values;
};

// What a panel draws, as quads. It stays the same until something in the panel changes. Writing it anew allocates no
// memory.
struct PanelDrawData {
    std::span<InterfaceDrawCall> Used() { return std::span(Runs).first(RunCount); }
    Ref<Mesh> Quads = New<Mesh>();
    std::vector<InterfaceDrawCall> Runs;
    size_t RunCount = 0;
    std::vector<Ref<AtlasPicture>> Shown, ShownBefore;  // while these references exist, the atlas keeps the pictures
    bool Waits = false;                                 // whether a worker thread is still reading one of the pictures
    void Clear();
};

// Widgets draw with this class. Positions are in units of the interface, in the coordinates of the widget's object.
// Whatever isn't rotated is aligned to whole pixels.
class InterfaceWriter {
public:
    // `clip` is in world coordinates. Everything outside of it is cut off.
    InterfaceWriter(PanelDrawData& data, const InterfaceRoot& root, const std::optional<Rect>& clip);
    ~InterfaceWriter();
    // Lets everything fade out towards the top, see `SpriteWriter::SetFade`. Both values are in world coordinates.
    void SetFade(float top, float height) { mQuads.SetFade(top, height); }

    void Begin(const Widget& widget);
    float Scale() const { return mScale.x; }  // the widget's scale in world coordinates
    float PixelsPerUnit() const { return mScale.x / mUnitsPerPixel; }
    // For widgets that change by themselves: the panel is drawn again in the next frame.
    void DrawAgain() { mDrawsAgain = true; }
    bool DrawsAgain() const { return mDrawsAgain; }

    // `part` is the rectangle of the picture to show, from 0 to 1 in both directions.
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
    // Adds a picture whose left, right and lower edges fade out. `fade` is the size of these edges, as a share of the
    // picture's width and height.
    void AddFading(const Ref<Texture>& picture, const Ref<Material>& look, const Rect& area, const Rect& uv,
        const Color& tint, const Vector2& fade);
    void AddSlices(AtlasPicture& picture, const Rect& area, const Color& tint);
    // Draws only a part of the picture, made of triangles. `fan` has their corners, from 0 to 1. The first corner
    // belongs to all triangles.
    void AddTriangles(AtlasPicture& picture, const Rect& area, std::span<const Vector2> fan, const Color& tint);
    // `start` is the top left corner of the text. `unitsPerPixel` converts the text's pixels to units of the interface.
    void AddText(const TextLayout& text, const Vector2& start, float unitsPerPixel, TextEffect effect);

    // Cuts off what the current widget draws outside of this area.
    void Limit(const Rect& area);

private:
    static Rect Inner(const Rect& uv, const Rect& part) {
        return {uv.x + part.x * uv.width, uv.y + part.y * uv.height, part.width * uv.width, part.height * uv.height};
    }
    bool Show(AtlasPicture& picture);  // returns false while a worker thread is still reading the picture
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
    PanelDrawData& mDrawData;
    const uint32_t mDrawing;
    const float mUnitsPerPixel;
    const Vector2 mMiddle;  // the middle of the screen, in pixels
    std::optional<Rect> mClip;
    Matrix4 mPlace{1};
    Vector2 mScale{1};
    float mAlpha = 1;
    float mLight = 1;
    // `mIsTurned` is true if the widget is rotated, or moved by a `Motion`. Nothing is aligned to whole pixels then.
    bool mIsTurned = false, mDrawsAgain = false;
};

}  // namespace qd
