/*
 * Holds the state of one line, ring, round shape or lightning bolt, and writes it as quads for a
 * batch shared with other shapes. `Init` requests the atlas, and once it is loaded,
 * `OnAtlasLoaded` joins a batch and chooses the first picture. `Update` then advances animation
 * and scrolling by changing the UVs, and `Write` turns the current state into quads. `Leave` takes
 * the shape out of its batch again, also on disposal.
 */
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxLightningGenerator.h"
#include "Lib/Engine/Graphics/GfxShapeAtlasInstance.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

void GfxShape::Init(Ref<const ShapeParams> params, std::string_view viewportName, int shapeShareId) {
    mParams = std::move(params);
    mViewportName = viewportName;
    mShapeShareId = shapeShareId;
    mColor = mParams->Color;
    mWidth = mParams->Width;
    AtlasLoader::Load(mParams->Url, GfxTextureAtlas::LoadedCall::Make<&GfxShape::OnAtlasLoaded>(this));
}

void GfxShape::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas) {
    GfxViewport* viewport = Gfx::Inst().GetViewport(mViewportName);
    // The viewport may be gone by the time the atlas is loaded. The shape then stays without a
    // batch, and `SetDirty` does nothing.
    if (!viewport) return;
    GfxShapeAtlasInstance& batch = GfxShapeAtlasInstance::Of(*viewport, *mParams, mShapeShareId, atlas);
    mBatch = &batch;
    mNumber = batch.AddShape(*this);
    const GfxTextureAtlasInfo* picture = atlas->GetInfo(mParams->Url);
    if (picture && picture->Count()) SetPicture(picture->Frames[0], atlas->Size());
}

void GfxShape::Leave() {
    if (GfxShapeAtlasInstance* batch = mBatch.Get()) batch->RemoveShape(*this);
    mBatch = nullptr;
}

void GfxShape::Dispose() {
    Leave();
    mParams = nullptr;
    Disposable::Dispose();
}

Ref<GfxShape> GfxShape::Clone(std::string_view viewportName) const {
    auto clone = New<GfxShape>();
    // Must precede `Init`, whose loading callback computes the UVs with this offset. Start, end
    // and a colour or width changed on this shape aren't taken over.
    clone->mTextureBleedOffset = mTextureBleedOffset;
    clone->Init(mParams, viewportName.empty() ? mViewportName : viewportName, mShapeShareId);
    return clone;
}

void GfxShape::SetDirty() {
    if (mBatch) mBatch->SetDirty();
}

void GfxShape::SetArcAngles(float start, float range) {
    Change(mStartAngle, start);
    // Compares with the stored range, so a slow change isn't lost: it takes effect once it differs
    // by more than 0.001 in total.
    if (std::abs(range - mAngleRange) > 0.001f) Change(mAngleRange, range);
}

void GfxShape::SetArcRadiuses(float insideX, float insideY, float outsideX, float outsideY) {
    Change(mInsideRadius, {insideX, insideY});
    Change(mOutsideRadius, {outsideX, outsideY});
}

// ---- The picture ----

void GfxShape::SetPicture(const SpriteInfoParams& frame, const Vector2& textureSize) {
    mFrame = frame;
    mTexel = 1.0f / textureSize;
    mCurrentFrame = 0;
    UpdateUVs();
}

void GfxShape::UVScaleOffset(float uScale, float vScale, float uOffset, float vOffset) {
    mUvScale = {uScale, vScale};
    mUvOffset = {uOffset, vOffset};
}

void GfxShape::SetTextureBleedOffset(float texels) {
    mTextureBleedOffset = texels;
    UpdateUVs();
}

void GfxShape::UpdateUVs() {
    // The frames lie below each other. With 4 frames between V 0 and 1, and no offset or scale,
    // each is 0.25 high, and frame 2 reaches from 0.5 to 0.75. At least one frame is assumed, to
    // avoid dividing by 0.
    const float height = (mFrame.Vmax - mFrame.Vmin)
        / static_cast<float>(std::max(mParams ? mParams->NumFrames : 1, 1));
    const float top = mFrame.Vmin + height * (static_cast<float>(mCurrentFrame) + mUvOffset.y);
    // Moves the edges inwards by some texels, so that filtering doesn't pick up neighbouring
    // pictures.
    const Vector2 inset = mTexel * mTextureBleedOffset;
    Change(mUvMin, Vector2(mFrame.Umin + mUvOffset.x * (mFrame.Umax - mFrame.Umin), top) + inset);
    Change(mUvMax, Vector2(mFrame.Umax * mUvScale.x, top + height * mUvScale.y) - inset);
}

void GfxShape::SetTimeAccum(float seconds) {
    mTimeAccum = seconds;
    if (!mParams) return;
    mCurrentFrame = mParams->FrameAt(seconds);
    UpdateUVs();
}

bool GfxShape::Update(float dt) {
    if (!mParams) return false;
    const int before = mCurrentFrame;
    mTimeAccum += TimeManager::TimeScale * dt;
    // This rewrites the UVs, so it has to come before they are copied below.
    if (mParams->NumFrames >= 2) SetTimeAccum(mTimeAccum);
    Vector2 from = mUvMin, to = mUvMax;
    if (mParams->ScrollSpeedU > 0) {
        const float way = mParams->ScrollSpeedU * mTimeAccum;
        // Only the fraction counts, as whole repeats of a texture look the same: speed 0.5 after 3
        // seconds gives 1.5, and so 0.5. The right edge follows, which keeps the visible width.
        from.x = way - std::floor(way);
        to.x = from.x + mUvMax.x - mUvMin.x;
    }
    // The picture repeats along the line instead of being stretched: with both factors at 1, a
    // length of 200 spans 2 units of U.
    if (mParams->ScaleU > 0) to.x = from.x + mParams->ScaleU * mUvScale.x * distance(mStart, mEnd) * 0.01f;
    Change(mUvMin, from);
    Change(mUvMax, to);
    // True when the animation has gone back to an earlier frame, as when it starts again.
    return mCurrentFrame < before;
}

// ---- Writing the quads ----

void GfxShape::Write(ShapeWriter& writer, float lightningPhase) const {
    switch (mParams ? mParams->Type : ShapeParams::ShapeType::Line) {
        case ShapeParams::ShapeType::None: return;
        case ShapeParams::ShapeType::Line: return WriteLine(writer);
        case ShapeParams::ShapeType::Arc:
        case ShapeParams::ShapeType::ArcIso: return WriteRing(writer);
        case ShapeParams::ShapeType::Round: return WriteRound(writer);
        case ShapeParams::ShapeType::Lightning: return WriteLightning(writer, lightningPhase);
    }
}

void GfxShape::WriteLine(ShapeWriter& writer) const {
    const Vector2 along = mEnd - mStart;
    const float size = length(along);
    const Vector2 side = (mHasOverrideNormal ? mOverrideNormal : Normalized(Vector2(along.y, -along.x)))
        * (mWidth * mScale * 0.5f);
    if (side == Vector2(0)) return;
    const float uFrom = mFlipU ? mUvMax.x : mUvMin.x, uTo = mFlipU ? mUvMin.x : mUvMax.x;
    const float vLow = 1 - (mFlipV ? mUvMin.y : mUvMax.y), vHigh = 1 - (mFlipV ? mUvMax.y : mUvMin.y);

    // A place on the line. `Part` is 0 at the line's beginning and 1 at its end. `Width` is a fraction of the full
    // width.
    struct Section {
        float Part, Width;
    };

    Section last{0, mStartSegment.Count > 0 ? 0.0f : 1.0f};
    const auto corner = [&](const Section& at, float sign, float q) -> SpriteVertex {
        const Vector2 place = mStart + along * at.Part + side * (at.Width * sign);
        float v = sign < 0 ? vLow : vHigh;
        if (at.Width == 0) v = (vLow + vHigh) / 2;
        return {{place, q}, Vector2(uFrom + (uTo - uFrom) * at.Part, v) * q, mColor};
    };
    const auto go = [&](const Section& next) {
        // A trapezoid consists of two triangles, and plain UVs would bend the picture along their
        // common edge. Scaling by q, in proportion to the width, prevents this: widths 1 and 0.5
        // give 3 and 1.5. A width of 0 would lead to a division by 0, so such quads use 1.
        const bool isSlanted = last.Width > 0 && next.Width > 0 && last.Width != next.Width;
        const float q = isSlanted ? (last.Width + next.Width) / next.Width : 1,
                    nextQ = isSlanted ? (last.Width + next.Width) / last.Width : 1;
        SpriteVertex* corners = writer.Add();
        corners[0] = corner(last, -1, q);
        corners[1] = corner(last, 1, q);
        corners[2] = corner(next, -1, nextQ);
        corners[3] = corner(next, 1, nextQ);
        last = next;
    };
    // If the line is too short for both end pieces, both become shorter by the same factor.
    const auto reach = [&](const Segment& own, const Segment& other) {
        if (own.Length <= 0) return 0.0f;
        // Lengths 80 and 40 have the shares 2/3 and 1/3. On a line of 200 they fit and become 0.4
        // and 0.2; on one of 100 the shares are used, and the end pieces meet in one point.
        const float share = other.Count > 0 ? own.Length / (own.Length + std::max(other.Length, 0.0f)) : 1;
        return own.Length < share * size ? own.Length / size : share;
    };
    const float start = reach(mStartSegment, mEndSegment), end = reach(mEndSegment, mStartSegment);
    for (int i = 1; i <= mStartSegment.Count; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(mStartSegment.Count);
        go({start * part, Interpolate(mStartSegment.Function, part)});
    }
    // Counts down, so that the sections still run towards the end: with 2 steps and `end` 0.2,
    // they are at 0.8 and 0.9. The first of them also draws the long middle part.
    for (int i = mEndSegment.Count; i >= 1; --i) {
        const float part = static_cast<float>(i) / static_cast<float>(mEndSegment.Count);
        go({1 - end * part, Interpolate(mEndSegment.Function, part)});
    }
    go({1, mEndSegment.Count > 0 ? 0.0f : 1.0f});
}

// Draws a part of an ellipse. For `Arc`, the ellipse is rotated by the start angle; for `ArcIso`, it isn't.
void GfxShape::WriteRing(ShapeWriter& writer) const {
    constexpr int ISO_QUADS = 63;
    const bool isIso = mParams->Type == ShapeParams::ShapeType::ArcIso;
    const int quads = isIso ? ISO_QUADS : mNumQuads;
    if (quads < 1) return;
    // The loop turns each direction from the one before by this fixed angle, so it needs no
    // further sine or cosine.
    const float step = mAngleRange / static_cast<float>(quads), turnCos = std::cos(step), turnSin = std::sin(step);
    const Vector2 start(std::cos(mStartAngle), std::sin(mStartAngle));
    const Vector2 right = isIso ? Vector2(1, 0) : start, up(-right.y, right.x);
    const Vector2 repeat = isIso ? Vector2(1) : mTexCoordRepeat;
    const float uStep = repeat.x * (mUvMax.x - mUvMin.x) / static_cast<float>(quads);
    const float vInside = 1 - mUvMin.y, vOutside = vInside - repeat.y * std::abs(mUvMax.y - mUvMin.y);
    // in an `Arc`, the picture is slanted: its outer edge is shifted by one quad
    const float uAhead = isIso ? 0 : uStep;

    // The axes of an `Arc` already contain the start angle, so it mustn't be counted again here.
    Vector2 direction = isIso ? start : Vector2(1, 0);
    const auto place = [&](const Vector2& radius) {
        return Vector3(mStart + right * (direction.x * radius.x) + up * (direction.y * radius.y), 1);
    };
    float u = mUvMin.x;
    SpriteVertex inside{place(mInsideRadius), {u, vInside}, mColor},
        outside{place(mOutsideRadius), {u + uAhead, vOutside}, mColor};
    for (int i = 0; i < quads; ++i) {
        SpriteVertex* corners = writer.Add();
        corners[0] = inside;
        corners[1] = outside;
        direction = {direction.x * turnCos - direction.y * turnSin, direction.x * turnSin + direction.y * turnCos};
        u += uStep;
        // The new edge is kept as the beginning of the next quad, so that neighbours share exactly
        // the same corners.
        corners[2] = inside = {place(mInsideRadius), {u, vInside}, mColor};
        corners[3] = outside = {place(mOutsideRadius), {u + uAhead, vOutside}, mColor};
    }
}

void GfxShape::WriteRound(ShapeWriter& writer) const {
    static constexpr Vector2 CORNERS[] = {{-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
    if (mOutsideRadius.x <= 0) return;
    // The third coordinate carries the share of the radius where the ring begins, such as 0.5 for
    // radiuses of 50 and 100. The UVs hold the place relative to the centre, from -1 to 1, and not
    // a part of the atlas.
    const float begin = std::max(mInsideRadius.x / mOutsideRadius.x, 0.f);
    SpriteVertex* corners = writer.Add();
    for (size_t i = 0; i < std::size(CORNERS); ++i)
        corners[i] = {{mStart + CORNERS[i] * mOutsideRadius, begin}, CORNERS[i], mColor};
}

// Shows one bolt after another, each of which becomes more transparent until the next one begins.
void GfxShape::WriteLightning(ShapeWriter& writer, float phase) const {
    const std::vector<GfxLightningGenerator::Bolt>& bolts = GfxLightningGenerator::Prepared();
    // With 10 bolts, phase 0.25 gives 2.5: step 2, halfway through its time, with 0.7 of the
    // opacity. Just before the next bolt, about 0.4 remains.
    const float strike = phase * static_cast<float>(bolts.size());
    // Different shapes in the same batch show different bolts.
    const GfxLightningGenerator::Bolt& bolt = bolts[(static_cast<size_t>(strike) + mNumber) % bolts.size()];
    const Vector2 along = mEnd - mStart, side(along.y, -along.x);
    const float size = length(along);
    if (size <= 0) return;
    static const float WIDTH = LightningGeneratorParams().Width;
    // Dividing by `size` cancels the line's length, which `side` and `along` both contain, so that
    // longer bolts don't become thicker.
    const float wide = mWidth * mScale / (2 * WIDTH * size);  // turns `WIDTH` into the width of this shape
    Color32 color = mColor;
    color.a = static_cast<uint8_t>(static_cast<float>(mColor.a) * (1 - 0.6f * (strike - std::floor(strike))));
    const auto corner = [&](const GfxLightningGenerator::Point& point, float sign) -> SpriteVertex {
        const Vector2 place = point.Position + point.Side * (sign * wide);
        const float u = mUvMin.x + (mUvMax.x - mUvMin.x) * point.Parameter;
        return {{mStart + side * place.x + along * place.y, 1}, {u, 1 - (sign > 0 ? mUvMin.y : mUvMax.y)}, color};
    };
    for (const std::vector<GfxLightningGenerator::Point>& string : bolt)
        for (size_t i = 1; i < string.size(); ++i) {
            SpriteVertex* corners = writer.Add();
            corners[0] = corner(string[i - 1], -1);
            corners[1] = corner(string[i - 1], 1);
            corners[2] = corner(string[i], -1);
            corners[3] = corner(string[i], 1);
        }
}

}  // namespace qd
