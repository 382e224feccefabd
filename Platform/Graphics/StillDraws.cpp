/*
 * Draws a sorted list of items and replaces one run of unchanged neighbours by a picture of them.
 * In each call, Draw first compares the items with those of the last call, then drops a picture
 * that no longer fits, perhaps makes a better one, and finally walks the list in order. What is
 * known about an item is stored by its place in the list, so the kept part and these records must
 * always refer to the same order.
 */
#include "Platform/Graphics/StillDraws.h"
#include "Platform/Graphics/Graphics.h"

namespace qd {

// How long it takes to draw an item: microseconds of a usual processor, with the software driver.
static float CostOf(const DrawItem& item) {
    // A mesh of 1000 vertices costs 15 + 80 = 95, a little less than WORTH in Draw. Seven tiny
    // items cost more than 100 and pass.
    constexpr float DRAW = 15, VERTEX = 0.08f;
    // The count is limited before it is multiplied by 4, so a huge count can't overflow.
    const size_t vertices = std::min(item.Shape->VertexCount(), std::min(item.Part.Count, ~size_t(0) / 4) * 4);
    return DRAW + VERTEX * static_cast<float>(vertices);
}

// The picture's colours are multiplied by its opacity. So it can hold items that cover what is behind them or add light
// to it, but no others.
static bool FitsIntoPicture(const DrawItem& item, const RenderState& state) {
    const bool isMixed = state.BlendTarget == RenderState::ONE_MINUS_SOURCE_ALPHA || state.IsLight(),
               isFromSource = state.BlendSource == RenderState::SOURCE_ALPHA || state.BlendSource == RenderState::ONE;
    // Bones aren't part of Look, and a camera's drawing doesn't change a revision. FindChanges
    // would miss both, and the picture would show an old state.
    return state.BlendOperation == 0 && isMixed && isFromSource && item.Bones.empty() && !item.Look->ShowsCamera()
        && !(item.Own && item.Own->ShowsCamera());
}

void StillDraws::FindChanges(std::span<const DrawItem> items) {
    const Painter::View& seen = Painter::Current();
    const View view{seen.Target, seen.Target->GetFormat(), seen.ViewProjection, seen.Eye,
        Graphics::Globals().Revision(), Texture::Changes(), Painter::GlobalKeywords()};
    // Fresh records start with 0 still frames, so IsPictureGood then rejects the old picture too.
    if (std::exchange(mView, view) != view) mKnown.clear();
    mIsDepthClear = seen.Target->IsDepthClear;
    // Records belong to places, not to items: an item inserted at the front shifts all others, and
    // their counts start again wherever the looks differ.
    mKnown.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
        const DrawItem& item = items[i];
        Known& known = mKnown[i];
        const Look look{item.Look->GetShader().Get(), item.Look->Keywords(), item.Shape->Revision(),
            item.Look->Revision(), item.Own ? item.Own->Revision() : 0, item.Part.First, item.Part.Count,
            item.World ? *item.World : Matrix4(1), item.LightDirection, item.LightColor, item.Depth};
        // Stores the new look in either case. The facts below are renewed only when it differs.
        if (std::exchange(known.Is, look) == look) {
            ++known.StillFrames;
            continue;
        }
        const RenderState& state = item.Look->State();
        known.StillFrames = 0;
        known.Cost = CostOf(item);
        known.FitsIntoPicture = FitsIntoPicture(item, state);
        known.TestsDepth = state.DepthTest != RenderState::ALWAYS;
        known.WritesDepth = state.WritesDepth;
    }
}

bool StillDraws::IsStill(const Known& item) const {
    constexpr int ENOUGH = 8;  // frames without a change; an item that changes more often would only be drawn twice
    return item.FitsIntoPicture && item.StillFrames >= ENOUGH;
}

// The picture has no depth, so no other item may hide a part of it, nor be hidden by one.
bool StillDraws::IsApart(const Part& part) const {
    const std::span<const Known> all = mKnown, before = all.first(part.First),
                                 own = all.subspan(part.First, part.Count),
                                 after = all.subspan(part.First + part.Count);
    // If nothing has written depth before the part, its items can be hidden only by each other.
    // The picture's own depth buffer handles that while the picture is made.
    const bool isBeforeClear = mIsDepthClear && std::ranges::none_of(before, &Known::WritesDepth);
    return (isBeforeClear || std::ranges::none_of(own, &Known::TestsDepth))
        && (std::ranges::none_of(own, &Known::WritesDepth) || std::ranges::none_of(after, &Known::TestsDepth));
}

bool StillDraws::IsPictureGood() const {
    // The list may have become shorter, so the range is checked before subspan uses it.
    return mPicture && mPicture->IsCreated() && mKept.First + mKept.Count <= mKnown.size()
        && std::ranges::all_of(
            std::span(mKnown).subspan(mKept.First, mKept.Count), [this](const Known& item) { return IsStill(item); })
        && IsApart(mKept);
}

StillDraws::Part StillDraws::FindBest() const {
    Part best;
    for (size_t first = 0; first < mKnown.size(); ++first) {
        Part part{.First = first};
        // Moves first along with the run, so a run is measured once, as a whole. If items 0 to 2
        // and 4 to 9 are still, the parts are 3 items from 0 and 6 items from 4.
        for (; first < mKnown.size() && IsStill(mKnown[first]); ++first, ++part.Count) part.Cost += mKnown[first].Cost;
        if (part.Cost > best.Cost && IsApart(part)) best = part;
    }
    return best;
}

void StillDraws::Keep(const Part& part, std::span<const DrawItem> items) {
    Forget();
    // A copy, since Current returns a reference and Begin sets another view below.
    const Painter::View view = Painter::Current();
    const bool needsDepth = std::ranges::any_of(
        std::span(mKnown).subspan(part.First, part.Count), [](const Known& item) { return item.WritesDepth; });
    mPicture = RenderTexture::Temporary(
        mView.Format.Width, mView.Format.Height, needsDepth ? DepthBuffer::MADE : DepthBuffer::NONE);
    // The picture has the size of the target, so its pixels are copied one to one and must not be
    // blurred.
    mPicture->SetFilter(TextureFilter::POINT);
    Painter::View own = view;
    own.Target = mPicture->Memory();
    // Leaves mKept empty, so Draw draws all items directly.
    if (!own.Target) return Forget();
    mKept = part;
    Painter::Begin(own);
    // Where no item draws, the picture stays fully transparent and leaves the background as it is.
    Painter::Clear(Clearing::COLOR_AND_DEPTH, {0, 0, 0, 0});
    for (const DrawItem& item : items.subspan(part.First, part.Count)) Painter::Draw(item);
    // Draw goes on with the real target after this.
    Painter::Begin(view);
}

void StillDraws::Forget() {
    mKept = {};
    if (!mPicture) return;
    // Undoes the filter set in Keep, since the texture goes back for others to use.
    mPicture->SetFilter(TextureFilter::SMOOTH);
    RenderTexture::ReturnTemporary(std::exchange(mPicture, nullptr));
}

void StillDraws::Draw(std::span<const DrawItem> items) {
    constexpr float WORTH = 100;
    constexpr int MOST_PIXELS = 2560 * 1600;  // else it would take too much memory
    static const Ref<Material> look = [] {
        auto made = New<Material>("Copy");
        // The colours are already multiplied by opacity and must not be multiplied again. Red at
        // half opacity is stored as (0.5, 0, 0, 0.5) and gives (1, 0.5, 0.5) over white.
        made->Set("_AlphaSrcBlend", RenderState::ONE);
        made->Set("_AlphaDstBlend", RenderState::ONE_MINUS_SOURCE_ALPHA);
        return made;
    }();
    FindChanges(items);
    // Must come before the search: it sets the kept cost to 0, so a new part then only has to beat
    // WORTH. A good picture that cost 200 gives way only to a part above 250, which avoids making
    // a new one for each small gain.
    if (mKept.Count && !IsPictureGood()) Forget();
    // While edges are smoothed, nothing is kept, since edges are smoothed only while something moves.
    if (mView.Format.Samples <= 1 && mView.Format.Width * mView.Format.Height <= MOST_PIXELS)
        if (const Part best = FindBest(); best.Cost > std::max(WORTH, 1.25f * mKept.Cost)) Keep(best, items);
    // The picture is drawn at the place of its first item, so what lies behind and in front of the
    // part still mixes in the right order.
    for (size_t i = 0; i < items.size();) {
        if (mKept.Count && i == mKept.First) {
            Painter::Cover(*Painter::Current().Target, mPicture, *look);
            i += mKept.Count;
        } else {
            Painter::Draw(items[i++]);
        }
    }
}

}  // namespace qd
