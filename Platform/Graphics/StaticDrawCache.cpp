#include "Platform/Graphics/StaticDrawCache.h"
#include "Platform/Graphics/Graphics.h"

namespace qd {

// Estimates how long it takes to draw an item with the software driver, in microseconds of an average processor.
static float CostOf(const DrawItem& item) {
    constexpr float DRAW = 15, VERTEX = 0.08f;
    const size_t vertices = std::min(item.DrawnMesh->VertexCount(), std::min(item.Part.Count, ~size_t(0) / 4) * 4);
    return DRAW + VERTEX * static_cast<float>(vertices);
}

// Whether an item can be part of the cached picture. That picture can only replace items that are mixed with their
// background by opacity, and items that add light to it.
static bool FitsIntoPicture(const DrawItem& item, const RenderState& state) {
    const bool isMixed = state.BlendTarget == RenderState::ONE_MINUS_SOURCE_ALPHA || state.IsLight(),
               isFromSource = state.BlendSource == RenderState::SOURCE_ALPHA || state.BlendSource == RenderState::ONE;
    return state.BlendOperation == 0 && isMixed && isFromSource && item.Bones.empty()
        && !item.DrawnMaterial->ShowsCamera() && !(item.Own && item.Own->ShowsCamera());
}

void StaticDrawCache::FindChanges(std::span<const DrawItem> items) {
    const Painter::View& seen = Painter::Current();
    const View view{seen.Target, seen.Target->GetFormat(), seen.ViewProjection, seen.Eye,
        Graphics::Globals().Revision(), Texture::Changes(), Painter::GlobalKeywords()};
    if (std::exchange(mView, view) != view) mItems.clear();
    mIsDepthClear = seen.Target->IsDepthClear;
    mItems.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
        const DrawItem& item = items[i];
        ItemState& last = mItems[i];
        const Appearance look{item.DrawnMaterial->GetShader().Get(), item.DrawnMaterial->Keywords(),
            item.DrawnMesh->Revision(), item.DrawnMaterial->Revision(), item.Own ? item.Own->Revision() : 0,
            item.Part.First, item.Part.Count, item.World ? *item.World : Matrix4(1), item.LightDirection,
            item.LightColor, item.Depth};
        if (std::exchange(last.Look, look) == look) {
            ++last.UnchangedFrames;
            continue;
        }
        const RenderState& state = item.DrawnMaterial->State();
        last.UnchangedFrames = 0;
        last.Cost = CostOf(item);
        last.FitsIntoPicture = FitsIntoPicture(item, state);
        last.TestsDepth = state.DepthTest != RenderState::ALWAYS;
        last.WritesDepth = state.WritesDepth;
    }
}

bool StaticDrawCache::IsStatic(const ItemState& item) const {
    // Updating the picture for items that change more often would take more time than it saves.
    constexpr int FRAMES_UNTIL_CACHED = 8;
    return item.FitsIntoPicture && item.UnchangedFrames >= FRAMES_UNTIL_CACHED;
}

// The cached picture stores no depths. Therefore items that partly hide others, or are partly hidden by them, can't be
// cached.
bool StaticDrawCache::CanBeCached(const Part& part) const {
    const std::span<const ItemState> all = mItems, before = all.first(part.First),
                                     own = all.subspan(part.First, part.Count),
                                     after = all.subspan(part.First + part.Count);
    const bool isBeforeClear = mIsDepthClear && std::ranges::none_of(before, &ItemState::WritesDepth);
    return (isBeforeClear || std::ranges::none_of(own, &ItemState::TestsDepth))
        && (std::ranges::none_of(own, &ItemState::WritesDepth) || std::ranges::none_of(after, &ItemState::TestsDepth));
}

bool StaticDrawCache::IsPictureCurrent() const {
    return mPicture && mPicture->IsCreated() && mCached.First + mCached.Count <= mItems.size()
        && std::ranges::all_of(std::span(mItems).subspan(mCached.First, mCached.Count),
            [this](const ItemState& item) { return IsStatic(item); })
        && CanBeCached(mCached);
}

StaticDrawCache::Part StaticDrawCache::FindBestPart() const {
    Part best;
    for (size_t first = 0; first < mItems.size(); ++first) {
        Part part{.First = first};
        for (; first < mItems.size() && IsStatic(mItems[first]); ++first, ++part.Count) part.Cost += mItems[first].Cost;
        if (part.Cost > best.Cost && CanBeCached(part)) best = part;
    }
    return best;
}

void StaticDrawCache::Cache(const Part& part, std::span<const DrawItem> items) {
    Clear();
    const Painter::View view = Painter::Current();
    const bool needsDepth = std::ranges::any_of(
        std::span(mItems).subspan(part.First, part.Count), [](const ItemState& item) { return item.WritesDepth; });
    mPicture = RenderTexture::Temporary(
        mView.Format.Width, mView.Format.Height, needsDepth ? DepthBuffer::MADE : DepthBuffer::NONE);
    mPicture->SetFilter(TextureFilter::POINT);
    Painter::View own = view;
    own.Target = mPicture->Buffer();
    if (!own.Target) return Clear();
    mCached = part;
    Painter::Begin(own);
    Painter::Clear(Clearing::COLOR_AND_DEPTH, {0, 0, 0, 0});
    for (const DrawItem& item : items.subspan(part.First, part.Count)) Painter::Draw(item);
    Painter::Begin(view);
}

void StaticDrawCache::Clear() {
    mCached = {};
    if (!mPicture) return;
    mPicture->SetFilter(TextureFilter::SMOOTH);
    RenderTexture::ReturnTemporary(std::exchange(mPicture, nullptr));
}

void StaticDrawCache::Draw(std::span<const DrawItem> items) {
    constexpr float WORTHWHILE = 100;  // the cost from which on caching is worthwhile, in units of `CostOf`
    constexpr int MOST_PIXELS = 2560 * 1600;
    static const Ref<Material> look = [] {
        auto made = New<Material>("Copy");
        made->Set("_AlphaSrcBlend", RenderState::ONE);
        made->Set("_AlphaDstBlend", RenderState::ONE_MINUS_SOURCE_ALPHA);
        return made;
    }();
    FindChanges(items);
    if (mCached.Count && !IsPictureCurrent()) Clear();
    // With more than one sample, edges are smoothed. The screen does this only while something moves, and then caching
    // doesn't help.
    if (mView.Format.Samples <= 1 && mView.Format.Width * mView.Format.Height <= MOST_PIXELS)
        if (const Part best = FindBestPart(); best.Cost > std::max(WORTHWHILE, 1.25f * mCached.Cost))
            Cache(best, items);
    for (size_t i = 0; i < items.size();) {
        if (mCached.Count && i == mCached.First) {
            Painter::FillTarget(*Painter::Current().Target, mPicture, *look);
            i += mCached.Count;
        } else {
            Painter::Draw(items[i++]);
        }
    }
}

}  // namespace qd
