#include "Game/UIControllers/Common/Accordion/AccordionList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

DESCRIBE(AccordionListItem)
DESCRIBE(AccordionListManager)

// ---- One entry ----

void AccordionListItem::OnCreated() {
    mContent->Object().SetActive(false);
    mBGTweener->OnFinished.Add<&AccordionListItem::OnTweenFinished>(this);
}

void AccordionListItem::OnListItemClicked() {
    if (!mInteractable) return;
    if (mList) mList->SelectItem(std::string(mRawName));
    else SetOpen(!mOpen);
}

void AccordionListItem::SetOpen(bool isOpen) {
    if (mOpen == isOpen || (isOpen && !mInteractable)) return;
    mOpen = isOpen;
    if (mMenuItemButton && mMenuItemButton->HasState("open")) mMenuItemButton->SetState(isOpen ? "open" : "normal");
    mBGTweener->SetTo(mBGTweener->From() + mContent->Height() + mBottomPadding);
    // The content is hidden before the animation that closes the entry. `OnTweenFinished` shows it after the animation
    // that opens the entry.
    if (!isOpen) mContent->Object().SetActive(false);
    mBGTweener->Play(isOpen);
}

// ---- The list ----

AccordionListItem* AccordionListManager::GetItemByName(std::string_view name) const {
    const auto found = std::ranges::find_if(
        mListItems, [&](const auto& item) { return item && item->RawName() == name; });
    return found == mListItems.end() ? nullptr : found->Get();
}

AccordionListItem* AccordionListManager::GetSelectedItem() const {
    const auto found = std::ranges::find_if(mListItems, [](const auto& item) { return item && item->IsOpen(); });
    return found == mListItems.end() ? nullptr : found->Get();
}

AccordionListItem* AccordionListManager::AddListItem(std::string_view path) {
    const std::string_view name = path.substr(path.rfind('.') + 1);
    if (GetItemByName(name)) return nullptr;
    const Template* made = mListItemTemplate.Get();
    SceneObject* object = made ? &AddRowTo(*mListItemTable, *made) : nullptr;
    auto* item = object ? object->Get<AccordionListItem>() : nullptr;
    if (!item) {
        log.Remote("ERROR.AccordionListManager.AddListItem",
            "The template of the entries is missing, or isn't one: ", Object().Path());
        if (object) object->Destroy();
        return nullptr;
    }
    object->SetName(name);
    item->mRawName = name;
    item->mList = this;
    item->mContextPath->SetPath(path);
    object->SetActive(mFilter.empty() || item->mFilterType.empty() || item->mFilterType == mFilter);
    mListItems.emplace_back(item);
    item->SetUpTab();
    return item;
}

void AccordionListManager::InitListFromData(const std::vector<std::string>& paths) {
    const auto old = std::exchange(mListItems, {});
    for (const std::string& path : paths) {
        const auto kept = std::ranges::find_if(
            old, [&](const auto& item) { return item && item->ContextPath() == path; });
        if (kept == old.end()) AddListItem(path);
        else if (!GetItemByName((*kept)->RawName())) mListItems.push_back(*kept);
    }
    for (const auto& item : old)
        if (item && GetItemByName(item->RawName()) != item.Get()) item->Object().Destroy();
    for (size_t i = 0; i < mListItems.size(); ++i) mListItems[i]->Object().SetIndex(i);
    if (!mDefaultKey.empty() && GetItemByName(mDefaultKey)) SelectItem(std::exchange(mDefaultKey, {}));
}

void AccordionListManager::SelectItem(std::string_view name) {
    const Ref<AccordionListItem> item = GetItemByName(name);
    if (!item) return;
    const bool opens = !item->IsOpen();
    if (opens && mSingleSelection) CloseCurrentSelected();
    item->SetOpen(opens);
    if (item->IsOpen()) mShown = item;
    OnItemToggled.Raise(*item);
}

void AccordionListManager::CloseCurrentSelected() {
    for (const auto& item : mListItems)
        if (item) item->SetOpen(false);
}

void AccordionListManager::FilterByType(std::string_view type) {
    mFilter = mFilter.empty() ? type : std::string_view();
    for (const auto& item : mListItems)
        if (item && !item->mFilterType.empty())
            item->Object().SetActive(mFilter.empty() || item->mFilterType == mFilter);
}

void AccordionListManager::OnFrame() {
    if (!mShown || !mListScroller || !mListScroller->GetPanel()) return;
    const Ref<AccordionListItem> item = mShown.Get();
    const Panel& panel = *mListScroller->GetPanel();
    const Rect rect = MapRect(item->Object().Get<Widget>()->LocalRect(), item->Object(), panel.Object());
    if (const Vector2 way = panel.ConstrainOffset(rect.Min(), rect.Max()); way != Vector2(0))
        mListScroller->MoveRelative(way);
    if (!item->mBGTweener->IsEnabled()) mShown = nullptr;
}

}  // namespace qd
