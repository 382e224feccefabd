/*
 * Draws the sprites of one atlas in a viewport with one mesh and rewrites as little of it as
 * possible. Each sprite has a numbered place with a copy of what is drawn; `mOrder` lists the
 * places in drawing order, and `mChanged` those to be read again. On a refresh, `Update` advances
 * the animations, copies changed sprites into their places and overwrites their quads. If that
 * isn't enough, for example because sprites were added or the view has moved too far, it writes
 * the whole mesh again.
 */
#include "Lib/Engine/Graphics/GfxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Platform/Scene/SceneObject.h"
#include <bit>

namespace qd {

static Ref<Material> SpriteMaterial(const GfxViewport& viewport) {
    Ref<Material> look = (viewport.ViewportMat
            ? viewport.ViewportMat
            : Gfx::Inst().GetMaterialTemplate("MaterialTemplates/TexturedColorSprite"))
                             ->Clone();
    // The search begins at the second character: "glow_add" is additive, but "add" at the very
    // start of a name doesn't count.
    SetMaterialAlphaBlendMode(
        *look, viewport.Name().find("add", 1) != std::string::npos ? AlphaBlend::Add : AlphaBlend::Lerp);
    return look;
}

GfxSpriteAtlasInstance& GfxSpriteAtlasInstance::Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas) {
    return viewport.FindOrMake<GfxSpriteAtlasInstance>(
        GfxBatchKind::Sprite, atlas->Name(), [&] { return New<GfxSpriteAtlasInstance>(viewport, atlas); });
}

GfxSpriteAtlasInstance::GfxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas)
    : GfxInstanceBase(viewport, atlas->Name(), SpriteMaterial(viewport)), mViewport(viewport), mTextureAtlas(atlas),
      mDepthNear(viewport.DepthNear()), mDepthRange(viewport.DepthFar() - viewport.DepthNear()),
      mAutoSort(viewport.AutoSort), mHasDualTint(!Look().Tag("DualTint").empty()) {
    if (mAutoSort && Look().State().WritesDepth) AddSoftEdges();
}

// Transparent parts of sprites, such as soft edges and shadows, are drawn after the solid parts of all batches.
// Otherwise they would hide sprites of later batches behind them.
void GfxSpriteAtlasInstance::AddSoftEdges() {
    constexpr float DENSE = 0.9f;
    mSoftMaterial = Look().Clone();
    mSoftMaterial->Set("_ZWrite", 0.f);
    mSoftMaterial->Set("_Density", -DENSE);
    Look().Set("_Density", DENSE);
    // Both renderers use the same mesh, so the quads are written once for the solid parts and the
    // edges.
    auto& edges = Primitive().GetSceneObject()->Add<MeshRenderer>();
    edges.SetMesh(Primitive().GetMesh());
    edges.SetMaterial(mSoftMaterial);
}

void GfxSpriteAtlasInstance::Dispose() {
    // A sprite's `Dispose` calls `RemoveSprite`, which empties the place but doesn't erase it, so
    // the indices stay valid. The `Ref` keeps the sprite alive until its `Dispose` has returned.
    for (size_t i = 0; i < mPlaces.size(); ++i)
        if (GfxSprite* sprite = mPlaces[i].Sprite) Ref(sprite)->Dispose();
    mPlaces.clear();
    mOrder.clear();
    mAnimated.clear();
    mChanged.clear();
    GfxInstanceBase::Dispose();
}

// ---- Sprites ----

void GfxSpriteAtlasInstance::AddSprite(GfxSprite& sprite) {
    // Each registered sprite holds a reference to the atlas, which `RemoveSprite` gives back.
    mTextureAtlas->AddRef();
    ++mCount;
    if (mFreePlaces.empty()) {
        mFreePlaces.push_back(static_cast<uint32_t>(mPlaces.size()));
        mPlaces.emplace_back();
    }
    sprite.mPlace = mFreePlaces.back();
    mFreePlaces.pop_back();
    mPlaces[sprite.mPlace] = {.Number = mArrivals++, .Sprite = &sprite};
    mOrder.push_back(sprite.mPlace);
    mIsSorted = mIsWhole = false;
    OnSpriteChanged(sprite);
    if (sprite.mIsFrameBitmap && sprite.mAtlasInfo->Count() > 1) mAnimated.push_back(&sprite);
}

void GfxSpriteAtlasInstance::RemoveSprite(GfxSprite& sprite) {
    // A sprite that was already removed is ignored, so the count and the atlas reference go down
    // only once.
    if (sprite.mPlace >= mPlaces.size() || mPlaces[sprite.mPlace].Sprite != &sprite) return;
    // The place can't be reused yet, because its number is still in `mOrder` and would then be
    // there twice. `DropEmptyPlaces` frees it.
    mPlaces[sprite.mPlace].Sprite = nullptr;
    if (sprite.mIsFrameBitmap) std::erase(mAnimated, &sprite);
    mIsWhole = false;
    --mCount;
    mTextureAtlas->Release();
}

void GfxSpriteAtlasInstance::OnSpriteChanged(GfxSprite& sprite) {
    sprite.mHasChanged = true;
    mChanged.push_back(sprite.mPlace);
}

void GfxSpriteAtlasInstance::Read(Place& place) {
    GfxSprite& sprite = *place.Sprite;
    sprite.mHasChanged = false;
    place.Area = sprite.mArea;
    if (std::exchange(sprite.mHasOtherFrame, false) && sprite.mFrame) place.Uv = sprite.mFrame->Uv();
    place.Tint = sprite.mColor;
    place.IsVisible = sprite.mIsVisible && sprite.mFrame;
    if (std::exchange(place.Depth, sprite.mDepth) != sprite.mDepth) mIsSorted = false;
}

void GfxSpriteAtlasInstance::Animate(float seconds) {
    for (size_t i = 0; i < mAnimated.size(); ++i)
        if (mAnimated[i]->IsAnimated()) mAnimated[i]->Animate(seconds);
}

// ---- The mesh ----

void GfxSpriteAtlasInstance::Update(const GfxFrameInfo& frame) {
    // Time is also added up in frames without a refresh: after two skipped frames of 0.02 s, the
    // third advances the animations by 0.06 s.
    mElapsed += frame.Dt;
    if (!frame.IsRefreshed && !mForceRefresh) return;
    mForceRefresh = false;
    const float elapsed = std::exchange(mElapsed, 0.f);
    static const Property TEXTURE = "_MainTex", ALPHA_TEXTURE = "_AlphaTex", SHADOW = "_TintShadow",
                          HIGHLIGHT = "_TintHighlight";
    const Ref<Texture> texture = mCount ? mTextureAtlas->GetTexture() : nullptr;
    const bool isOther = Look().GetTexture(TEXTURE) != texture;
    if (!ShowTexture(TEXTURE, texture)) {
        if (GetMesh().VertexCount()) GetMesh().SetVertexCount(0), frame.Action.MarkChanged();
        // `mChanged` is kept, so no change is lost, and the whole mesh is written once there is a
        // texture.
        mIsWhole = false;
        return;
    }
    ShowTexture(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
    if (mSoftMaterial && isOther) {
        mSoftMaterial->Set(TEXTURE, texture);
        mSoftMaterial->Set(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
    }
    if (mSoftMaterial) mSoftMaterial->SetQueue(frame.Order + GfxViewport::ORDERS / 2);
    for (Material* look : {&Look(), mSoftMaterial.Get()}) {
        if (!mHasDualTint || !look) continue;
        look->Set(SHADOW, frame.Action.Lighting.TintColorShadow());
        look->Set(HIGHLIGHT, frame.Action.Lighting.TintColorHighlight());
    }
    // Must come before the rewriting, because sprites with a new frame are added to `mChanged`.
    Animate(elapsed);
    if (isOther || !mIsWhole || !mChanged.empty()) frame.Action.MarkChanged();
    // `RewriteChanged` must run even if the whole mesh is to be written, because `RewriteAll` uses
    // only the copies in the places, which are updated there.
    if (!RewriteChanged(frame.Frustum)) RewriteAll(frame.Frustum);
    mChanged.clear();
}

// The z at which a sprite is drawn. Sprites with a larger depth are nearer to the camera. Between sprites with the same
// depth, `mAutoSort` puts the later one nearer.
float GfxSpriteAtlasInstance::DepthOf(const Place& place, int quad) const {
    if (!mAutoSort) return mDepthNear + mDepthRange * (1 - place.Depth);
    // With near 0 and a range of 10, a depth of 0.25 in quad 3 gives 7.5 - 0.0003 = 7.4997. Depths
    // above 1 share one z, and only the quad number separates them.
    return mDepthNear + mDepthRange * (1 - std::clamp(place.Depth, 0.f, 1.f)) - 0.0001f * static_cast<float>(quad);
}

// Whether the mesh can be used for this visible area: it must contain all sprites there, and not too many others.
bool GfxSpriteAtlasInstance::IsWrittenFor(const GfxViewFrustum& frustum) const {
    // The limit matters when zooming in: a mesh written for a width of 40 is given up at a width
    // of 13, since 3 * 13 = 39.
    return mIsWhole && mWritten.Holds(frustum) && mWritten.Width() <= 3 * frustum.Width();
}

bool GfxSpriteAtlasInstance::RewriteChanged(const GfxViewFrustum& frustum) {
    bool isEnough = IsWrittenFor(frustum);
    for (uint32_t changed : mChanged) {
        Place& place = mPlaces[changed];
        if (!place.Sprite || !place.Sprite->mHasChanged) continue;
        Read(place);
        const bool isWritten = place.Quad >= 0;
        // A quad can't be added or taken out here. So a written sprite must still be visible, and
        // an unwritten one must be hidden or outside the written area. After a failure the loop
        // goes on, as the other sprites must still be read.
        isEnough = isEnough && (mIsSorted || !mAutoSort)
            && (isWritten ? place.IsVisible : !place.IsVisible || !mWritten.IsLargerAreaVisible(place.Area));
        if (isEnough && isWritten)
            SpriteWriter::Fill(GetMesh().Change<SpriteVertex>(static_cast<size_t>(place.Quad) * 4, 4).data(),
                place.Area, place.Uv, place.Tint, DepthOf(place, place.Quad));
    }
    return isEnough;
}

void GfxSpriteAtlasInstance::RewriteAll(const GfxViewFrustum& frustum) {
    constexpr float BORDER = 0.25f;
    mWritten = frustum.WithBorder(BORDER);
    if (mOrder.size() != mCount) DropEmptyPlaces();
    if (mAutoSort && !mIsSorted) Sort();
    SpriteWriter writer(GetMesh());
    int quad = 0;
    for (uint32_t number : mOrder) {
        Place& place = mPlaces[number];
        const bool isNear = place.IsVisible && mWritten.IsLargerAreaVisible(place.Area);
        // `RewriteChanged` finds the vertices by this number: quad 5 has vertices 20 to 23.
        place.Quad = isNear ? quad++ : -1;
        if (isNear) writer.Add(place.Area, place.Uv, place.Tint, DepthOf(place, place.Quad));
    }
    mIsWhole = mIsSorted = true;
}

void GfxSpriteAtlasInstance::DropEmptyPlaces() {
    std::erase_if(mOrder, [this](uint32_t number) {
        if (mPlaces[number].Sprite) return false;
        mFreePlaces.push_back(number);
        return true;
    });
}

void GfxSpriteAtlasInstance::Sort() {
    mSorting.clear();
    for (uint32_t number : mOrder) {
        // Adding 0 turns -0 into 0, so both count as the same depth.
        const auto bits = std::bit_cast<uint32_t>(mPlaces[number].Depth + 0.f);
        // Turns the float into an integer with the same order: -1 becomes 0x407FFFFF, -0.5 becomes
        // 0x40FFFFFF and 0.5 becomes 0xBF000000.
        const uint32_t rising = bits & 0x80000000u ? ~bits : bits | 0x80000000u;
        // At equal depth the arrival number decides, so the later sprite gets the higher quad.
        mSorting.emplace_back(uint64_t(rising) << 32 | mPlaces[number].Number, number);
    }
    if (!std::ranges::is_sorted(mSorting)) std::ranges::sort(mSorting);
    std::ranges::transform(mSorting, mOrder.begin(), &std::pair<uint64_t, uint32_t>::second);
}

}  // namespace qd
