#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

class GfxShapeAtlasInstance;
class GfxViewport;

using ShapeWriter = QuadWriter<SpriteVertex>;

// A picture that is stretched along a line, a ring or a bolt of lightning. Shapes with the same picture are drawn
// together. Main thread.
class GfxShape : public Disposable {
public:
    // Shapes with the same picture and the same `shapeShareId` are drawn in one batch. If the viewport doesn't exist,
    // the shape isn't visible.
    void Init(Ref<const ShapeParams> params, std::string_view viewportName, int shapeShareId = 0);
    // Creates a copy with the original colour and width. If `viewportName` is empty, the copy is in the same viewport.
    Ref<GfxShape> Clone(std::string_view viewportName = {}) const;
    void Dispose() override;
    ~GfxShape() override { Leave(); }

    const ShapeParams* Descr() const { return mParams.Get(); }
    // Null until the picture has been loaded.
    GfxShapeAtlasInstance* ShapeAtlasInstance() const { return mBatch.Get(); }

    bool Visible() const { return mVisible; }
    void SetVisible(bool value) { Change(mVisible, value); }
    const Color32& GetColor() const { return mColor; }
    void SetColor(const Color32& value) { Change(mColor, value); }
    void SetColorIgnoreAlpha(const Color32& value) { SetColor({value.r, value.g, value.b, mColor.a}); }
    uint8_t GetAlpha() const { return mColor.a; }
    void SetAlpha(uint8_t value) { SetColor({mColor.r, mColor.g, mColor.b, value}); }

    // ---- Lines and lightning ----
    void SetLine(const Vector2& start, const Vector2& end) {
        Change(mStart, start);
        Change(mEnd, end);
    }
    void SetLine(float startX, float startY, float endX, float endY) { SetLine({startX, startY}, {endX, endY}); }
    const Vector2& Start() const { return mStart; }
    const Vector2& End() const { return mEnd; }
    float Width() const { return mWidth; }
    void SetWidth(float value) { Change(mWidth, value); }
    void SetScale(float value) { Change(mScale, value); }  // multiplies the width
    struct Segment {  // a piece at one end of a shape, where the width increases from 0 to the full width
        float Length = 0;
        int Count = 0;  // the number of its quads; 0: the shape begins with its full width
        ShapeInterpolationFunction Function = ShapeInterpolationFunction::LINEAR;
        bool operator==(const Segment&) const = default;
    };
    void SetStartSegment(const Segment& value) { Change(mStartSegment, value); }
    void SetEndSegment(const Segment& value) { Change(mEndSegment, value); }
    // The direction in which the width is measured. Normally it is at a right angle to the line.
    void SetOverrideNormal(const Vector2& value) {
        Change(mHasOverrideNormal, true);
        Change(mOverrideNormal, value);
    }
    void ResetOverrideNormal() { Change(mHasOverrideNormal, false); }
    void SetFlip(bool u, bool v) {
        Change(mFlipU, u);
        Change(mFlipV, v);
    }

    // ---- Rings: angles in radians ----
    void SetArcPosition(float x, float y) { Change(mStart, {x, y}); }
    // Changes of `range` that are too small to be visible are ignored.
    void SetArcAngles(float start, float range);
    float StartAngle() const { return mStartAngle; }
    float AngleRange() const { return mAngleRange; }
    void SetArcRadiuses(float insideX, float insideY, float outsideX, float outsideY);
    const Vector2& InsideRadius() const { return mInsideRadius; }
    const Vector2& OutsideRadius() const { return mOutsideRadius; }
    int NumQuads() const { return mNumQuads; }
    void SetNumQuads(int value) { Change(mNumQuads, value); }
    // How often the picture is repeated along the ring, and how often from its inner to its outer edge.
    void SetTexCoordRepeat(const Vector2& value) { Change(mTexCoordRepeat, value); }

    // ---- The picture ----
    void UVScaleOffset(float uScale, float vScale, float uOffset, float vOffset);
    // Leaves out this distance at the edges of the picture, where parts of neighbouring pictures in the atlas could
    // become visible.
    void SetTextureBleedOffset(float texels);
    // Call this once a frame if the picture is animated or moves along the shape. True when the animation begins again.
    bool Update(float dt);
    void SetTimeAccum(float seconds);
    float TimeAccum() const { return mTimeAccum; }
    void ResetAnim() { SetTimeAccum(0); }
    Rect TextureArea() const { return Rect::Between(mUvMin, mUvMax); }  // y counts from the top of the texture
    void SetPicture(const SpriteInfoParams& frame, const Vector2& textureSize);

    // Writes the quads of the shape. The picture would be distorted where the line becomes wider. To prevent this,
    // texture coordinates are multiplied by the z of their corner, and the shader divides them by it.
    void Write(ShapeWriter& writer, float lightningPhase) const;

private:
    template <class T> void Change(T& field, const std::type_identity_t<T>& value) {
        if (field == value) return;
        field = value;
        SetDirty();
    }
    void SetDirty();
    void Leave();
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);
    void UpdateUVs();
    void WriteLine(ShapeWriter& writer) const;
    void WriteRing(ShapeWriter& writer) const;
    void WriteRound(ShapeWriter& writer) const;
    void WriteLightning(ShapeWriter& writer, float phase) const;

    Ref<const ShapeParams> mParams;
    WeakRef<GfxShapeAtlasInstance> mBatch;
    std::string mViewportName;
    int mShapeShareId = 0;
    size_t mNumber = 0;

    bool mVisible = true;
    Color32 mColor{255, 255, 255};
    Vector2 mStart{0}, mEnd{0};  // for a ring, `mStart` is its middle
    float mWidth = 10, mScale = 1;
    Segment mStartSegment, mEndSegment;
    bool mHasOverrideNormal = false;
    Vector2 mOverrideNormal{0};
    bool mFlipU = false, mFlipV = false;
    static constexpr float FULL_TURN = 6.2831855f;
    float mStartAngle = 0, mAngleRange = FULL_TURN;
    Vector2 mInsideRadius{1}, mOutsideRadius{2};
    int mNumQuads = 16;
    Vector2 mTexCoordRepeat{1};

    SpriteInfoParams mFrame;  // contains all frames of the animation, one below another
    Vector2 mTexel{0};
    Vector2 mUvScale{1}, mUvOffset{0};
    float mTextureBleedOffset = 1;
    int mCurrentFrame = 0;
    float mTimeAccum = 0;
    Vector2 mUvMin{0}, mUvMax{0};
};

}  // namespace qd
