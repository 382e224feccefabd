#include "Game/UIControllers/ContextMenu/ContextMenuPanels.h"
#include "Game/Controllers/ObjectController.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"
#include <ranges>

namespace qd {

DESCRIBE(ContextMenuPanel)
DESCRIBE(ExpandableContextPanel)
DESCRIBE(ContextMenuInfoPanel)
DESCRIBE(ContextMenuProcessPanel)

void ContextMenuPanel::Init(ContextMenuController& menu) { mController = &menu; }

// ---- The area ----

void ExpandableContextPanel::OnCreated() {
    mHeightTween->OnUpdated.Add<&ExpandableContextPanel::OnHeightChanged>(this);
    mHeightTween->OnFinished.Add<&ExpandableContextPanel::OnHeightTweenFinished>(this);
    mAlphaTween->OnFinished.Add<&ExpandableContextPanel::OnFadeFinished>(this);
    Reset();
}

void ExpandableContextPanel::OnHeightChanged() {
    if (m_Frame) m_Frame->SetActive(CurrentHeight() > 0);
}

void ExpandableContextPanel::AddPanel(ContextMenuPanel& panel, bool forceReposition) {
    // The panel has nothing to show. If it was visible before, `CleanPanels` removes it.
    if (!panel.OnAddPanel(*this)) return;
    panel.IsDirty = false;
    if (!IsPanelVisible(panel)) mVisibleChildren.emplace_back(&panel);
    else if (!forceReposition) return;
    Reposition();
}

void ExpandableContextPanel::RemovePanel(ContextMenuPanel& panel) {
    if (std::erase_if(mVisibleChildren, [&](const WeakRef<ContextMenuPanel>& shown) { return shown.Get() == &panel; })
        == 0)
        return;
    panel.Clear();
    Reposition();
}

void ExpandableContextPanel::MarkPanelsAsDirty() {
    for (const WeakRef<ContextMenuPanel>& panel : mVisibleChildren) panel->IsDirty = true;
}

void ExpandableContextPanel::CleanPanels() {
    for (const WeakRef<ContextMenuPanel>& panel : std::vector(mVisibleChildren))
        if (panel->IsDirty) RemovePanel(*panel);
}

void ExpandableContextPanel::ClearVisibleObjects() {
    for (const WeakRef<ContextMenuPanel>& panel : std::exchange(mVisibleChildren, {})) panel->Clear();
}

int ExpandableContextPanel::AlignPanels() const {
    float height = m_DefaultItemPosition.y;
    for (const WeakRef<ContextMenuPanel>& panel : std::views::reverse(mVisibleChildren)) {
        panel->Object().SetLocalPosition({m_DefaultItemPosition.x, height, m_DefaultItemPosition.z});
        height += static_cast<float>(panel->GetHeight());
    }
    return ToInt(std::abs(height));
}

void ExpandableContextPanel::Reposition() {
    const int height = AlignPanels();
    if (height == mHeightTween->To()) return;
    mHeightTween->SetFrom(mIsOpen ? CurrentHeight() : 0);
    mHeightTween->SetTo(height);
    if (!mIsOpen) return;
    mHeightTween->SetFactor(0);
    mHeightTween->PlayForward();
}

void ExpandableContextPanel::OnPanelsLoaded(bool forceOpen, bool userOpenPreference) {
    const bool wantsOpen = forceOpen || userOpenPreference;
    Reposition();
    if (mIsOpen && (!wantsOpen || mVisibleChildren.empty())) Hide();
    else if (wantsOpen && !mVisibleChildren.empty()) Display();
    mLoaded = true;
}

void ExpandableContextPanel::Toggle() {
    if (mLoaded) AudioEngine::PlayBank(mIsOpen ? "uislideinfoin" : "uislideinfoout");
    if (mIsOpen) Hide();
    else Display();
}

void ExpandableContextPanel::Display() {
    if (std::exchange(mIsOpen, true) && !mHeightTween->IsEnabled() && CurrentHeight() == mHeightTween->To())
        return ShowAllPanels(true);
    mHeightTween->PlayForward();
}

void ExpandableContextPanel::Hide() {
    if (!std::exchange(mIsOpen, false)) return;
    mHeightTween->SetFrom(0);
    mAlphaTween->PlayForward();
}

void ExpandableContextPanel::Reset() {
    mIsOpen = false;
    mHeightTween->SetEnabled(false);
    mAlphaTween->SetEnabled(false);
    mHeightTween->SetFrom(0);
    mHeightTween->SetTo(0);
    mHeightTween->SetFactor(0);
    mAlphaTween->SetFactor(1);  // at this end of the animation the area is invisible
}

// The player may open or close the area while an animation is running, so each animation checks `mIsOpen` at its end.
void ExpandableContextPanel::OnHeightTweenFinished() {
    if (!mIsOpen) return;
    ShowAllPanels(true);
    mAlphaTween->PlayBackward();
}

void ExpandableContextPanel::OnFadeFinished() {
    if (mIsOpen || !mAlphaTween->IsForward()) return;
    ShowAllPanels(false);
    mHeightTween->PlayBackward();
}

void ExpandableContextPanel::ShowAllPanels(bool show) {
    for (const WeakRef<ContextMenuPanel>& panel : mVisibleChildren) {
        panel->Object().SetActive(show);
        panel->OnPanelVisible(show);
    }
}

// ---- Lines of text ----

void ContextMenuInfoPanel::Init(ContextMenuController& menu) {
    ContextMenuPanel::Init(menu);
    ContainerWidget->SetHeight(0);
}

bool ContextMenuInfoPanel::ContextIsValid(std::string_view path) const {
    if (path.empty()) return true;
    const ObjectController* target = mController ? mController->CurrentContextTarget() : nullptr;
    const Context* node = target ? target->CurrentContext() : &Context::Root();
    return node && node->Exists(path);
}

void ContextMenuInfoPanel::SetLabel(std::string_view text, bool isDynamic, std::string_view contextPath, Kind kind) {
    const bool isThere = std::ranges::any_of(
        mVisibleListItems, [&](const Row& row) { return row.Text == text && row.Path == contextPath; });
    if (isThere || PoolObject->Children().empty() || !ContextIsValid(contextPath)) return;
    const Ref<SceneObject> object = PoolObject->Children().front();
    object->SetParent(&Object(), Keep::LOCAL_PLACE);
    object->SetActive(true);
    object->GetOrAdd<ContextPathComponent>().SetPath(contextPath);
    if (auto* label = object->GetInSubtree<ContextLabelComponent>(Inactive::INCLUDE)) {
        label->SetDynamicBind(isDynamic);
        label->SetText(text);
    }
    const bool isReason = kind == Kind::REASON;
    if (auto* widget = object->GetInSubtree<Widget>(Inactive::INCLUDE))
        widget->SetColor(isReason ? Color(m_ReasonColor) : Color::WHITE);
    mVisibleListItems.insert(isReason ? mVisibleListItems.begin() : mVisibleListItems.end(),
        {object, std::string(text), std::string(contextPath)});
    Sort();
}

void ContextMenuInfoPanel::Sort() {
    float height = 0;
    for (const Row& row : std::views::reverse(mVisibleListItems)) {
        height -= static_cast<float>(BottomPadding);
        row.Object->SetLocalPosition({0, height + static_cast<float>(TopPadding), 0});
        const auto* widget = row.Object->GetInSubtree<Widget>(Inactive::INCLUDE);
        height += static_cast<float>(InnerPadding + (widget ? widget->Height() : 0) + BottomPadding);
    }
    ContainerWidget->SetHeight(ToInt(height));
}

void ContextMenuInfoPanel::LightClear() {
    for (const Row& row : std::exchange(mVisibleListItems, {})) {
        if (auto* label = row.Object->GetInSubtree<ContextLabelComponent>(Inactive::INCLUDE)) label->SetText({});
        row.Object->SetParent(PoolObject.Get(), Keep::LOCAL_PLACE);
        row.Object->GetOrAdd<ContextPathComponent>().SetPath({});
    }
    Sort();
}

void ContextMenuInfoPanel::Clear() {
    LightClear();
    ContextMenuPanel::Clear();
}

// ---- The work of a building ----

void ContextMenuProcessPanel::SetLabel(
    int position, std::string_view text, bool isDynamic, std::string_view contextPath) {
    if (mLabels.empty()) return;
    const WeakRef<ContextLabelComponent>& label =
        mLabels[static_cast<size_t>(std::clamp(position, 0, static_cast<int>(mLabels.size()) - 1))];
    if (!label) return;
    if (!contextPath.empty()) label->Object().GetOrAdd<ContextPathComponent>().SetPath(contextPath);
    label->SetDynamicBind(isDynamic);
    label->SetText(text);
    // Binds the progress bars again, since the data tree has no values for them until the building begins to work.
    for (ContextPathComponent* bar : Object().GetAllInSubtree<ContextPathComponent>(Inactive::INCLUDE))
        bar->ForceFullRebind();
}

void ContextMenuProcessPanel::SetImage(std::string_view atlas, std::string_view image) {
    if (atlas.empty() || image.empty()) log.Error("!! Atlas or Image is empty - ATLAS: ", atlas, "-IMAGE:", image);
    if (!ImageSpriteContainer) return;
    ImageSpriteContainer->SetActive(true);
    if (auto* picture = ImageSpriteContainer->GetInSubtree<UITextureComponent>(Inactive::INCLUDE))
        picture->SetRootPath(atlas);
}

void ContextMenuProcessPanel::Clear() {
    for (const WeakRef<ContextLabelComponent>& label : mLabels) {
        if (!label) continue;
        label->SetText({});
        if (auto* path = label->Object().Get<ContextPathComponent>()) path->SetPath({});
    }
    if (ImageSpriteContainer) {
        if (auto* picture = ImageSpriteContainer->GetInSubtree<UITextureComponent>(Inactive::INCLUDE))
            picture->SetRootPath({});
        ImageSpriteContainer->SetActive(false);
    }
    ContextMenuPanel::Clear();
}

}  // namespace qd
