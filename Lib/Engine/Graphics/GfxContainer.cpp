/*
 * Builds a group of sprites from parameters and lets it act as one display. Setters pass their
 * value on to the elements, and some also keep it in the base class. Positions take another path:
 * the base class computes the corner of the container's area, and the elements get this corner as
 * their position, to which they add their own indents. Questions about layer and depth are
 * answered by the first element, those about loading and visible parts by all of them.
 */
#include "Lib/Engine/Graphics/GfxContainer.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/GfxSprite.h"

namespace qd {

GfxContainer::GfxContainer(const ContainerParams& params, std::string_view viewport) {
    mArea = params.Area;
    mHotSpot = params.HotSpot;
    if (!params.Viewport.empty()) viewport = params.Viewport;
    // Several elements can have the same `Url`. A number at the end makes their keys different.
    std::map<std::string_view, int> counts;
    for (const ContainerElementParams& element : params.Elements) {
        // Skipped elements leave no gap in `mElements`, so the list can even be empty. The other
        // methods must allow for that.
        if (element.DisableOnLowEndDevice && GfxQualitySettings::Inst().MemoryLevel == GfxQuality::Level::Low) continue;
        const DisplayParams& display = element.DisplayParams;
        auto sprite = New<GfxSprite>(
            viewport, AtlasLoader::Find(display.Url), display, element.IsMirrored ? Mirroring::YES : Mirroring::NO);
        const Rect& indent = element.Indent;
        // The corner that the elements receive already has the container's hot spot subtracted, so
        // it is added back here. With the container at x = 100, a hot spot of 10 and an indent of
        // 3, the element gets position 90 and indent 13, which puts its hot spot at 103.
        sprite->SetIndent({indent.x + mHotSpot.x, indent.y + mHotSpot.y, indent.width, indent.height});
        if (element.StartingFrame >= 0) sprite->SetStartingFrame(element.StartingFrame);
        // Two elements with the `Url` "a" get the keys "a_0" and "a_1".
        if (params.CacheAnimationTimeline)
            sprite->SetCacheAnimationTimelineKey(element.Url + "_" + ToText(counts[element.Url]++));
        mElements.push_back(sprite);
    }
    // Places the sprites relative to the hot spot even if `SetPosition` is never called.
    UpdateVisualPos();
}

void GfxContainer::Dispose() {
    SafeDispose(mElements);
    GfxDisplay::Dispose();
}

void GfxContainer::UpdateVisualPos() {
    // This must come first, because the loop reads the corner that it computes.
    GfxDisplay::UpdateVisualPos();
    for (const Ref<GfxDisplay>& element : mElements) element->SetPosition(mArea.Min());
}

void GfxContainer::ResizeToChildren() {
    Vector2 size{};
    for (const Ref<GfxDisplay>& element : mElements) {
        // Inner containers are resized first, so that the size read below is already their final
        // one.
        if (auto* inner = dynamic_cast<GfxContainer*>(element.Get())) inner->ResizeToChildren();
        // Width and height are compared separately: 10 x 40 and 30 x 20 give 30 x 40. Without
        // elements the size becomes zero.
        size = max(size, element->Size());
    }
    SetSize(size);
}

bool GfxContainer::IsLoaded() const {
    return std::ranges::all_of(mElements, [](const Ref<GfxDisplay>& element) { return element->IsLoaded(); });
}

Rect GfxContainer::SeenArea() const {
    // Starts with an element and not with `mArea`, which would otherwise enlarge the result even
    // where no sprite shows anything.
    Rect all = mElements.empty() ? mArea : mElements[0]->SeenArea();
    for (const Ref<GfxDisplay>& element : mElements) all = Union(all, element->SeenArea());
    return all;
}

bool GfxContainer::IsSeenAt(const Vector2& point) const {
    return std::ranges::any_of(mElements, [&](const Ref<GfxDisplay>& element) { return element->IsSeenAt(point); });
}

float GfxContainer::Depth() const { return mElements.empty() ? NO_DEPTH : mElements[0]->Depth(); }

void GfxContainer::SetDepth(float depth) {
    for (const Ref<GfxDisplay>& element : mElements) element->SetParentDepth(depth);
}

// ---- Passed on to all sprites ----

void GfxContainer::SetSize(const Vector2& size) {
    GfxDisplay::SetSize(size);
    for (const Ref<GfxDisplay>& element : mElements) element->SetSize(size);
}

void GfxContainer::SetScale(float scale) {
    for (const Ref<GfxDisplay>& element : mElements) element->SetScale(scale);
}

void GfxContainer::SetColor(Color32 color) {
    GfxDisplay::SetColor(color);
    for (const Ref<GfxDisplay>& element : mElements) element->SetColor(color);
}

void GfxContainer::SetVisible(bool visible) {
    GfxDisplay::SetVisible(visible);
    for (const Ref<GfxDisplay>& element : mElements) element->SetVisible(visible);
}

void GfxContainer::OnStoredInCache() {
    // Calls the base class directly, since the override of `SetVisible` would also call all
    // elements, which are told by `OnStoredInCache` instead.
    GfxDisplay::SetVisible(false);
    for (const Ref<GfxDisplay>& element : mElements) element->OnStoredInCache();
}

void GfxContainer::OnLoadedFromCache() {
    GfxDisplay::SetVisible(true);
    for (const Ref<GfxDisplay>& element : mElements) element->OnLoadedFromCache();
}

void GfxContainer::ForceRefresh() {
    for (const Ref<GfxDisplay>& element : mElements) element->ForceRefresh();
}

void GfxContainer::SetParentEntityType(std::string_view type) {
    for (const Ref<GfxDisplay>& element : mElements) element->SetParentEntityType(type);
}

void GfxContainer::SetText(std::string_view text) {
    for (const Ref<GfxDisplay>& element : mElements) element->SetText(text);
}

void GfxContainer::SetContext(Context* context) {
    for (const Ref<GfxDisplay>& element : mElements) element->SetContext(context);
}

}  // namespace qd
