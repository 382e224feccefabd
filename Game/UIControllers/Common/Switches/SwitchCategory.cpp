/*
 * Runs a list of collapsible sections, each with its own group of switches. `AddSwitch` makes a
 * section when its id first appears, and `Join` ties it to the list's template, details panel and
 * width. After the last switch, `DataLoadComplete` must run: it finishes the groups, sets the
 * tweens to the height of the entries and may select a default. Clicks in any section reach the
 * manager through the group's events.
 */
#include "Game/UIControllers/Common/Switches/SwitchCategory.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(SwitchCategory)
DESCRIBE(SwitchCategoryManager)

// ---- One section ----

void SwitchCategory::Join(SwitchCategoryManager& list, std::string_view id, std::string_view label) {
    // This must be set before `TakeWidth`, which reads the width through it.
    mList = &list;
    mCategoryId = id;
    mSwitchGroup->mCategory = this;
    // only one entry of the whole list is selected
    mSwitchGroup->mSelectDefaultTab = false;
    // A template or panel of the list replaces the section's own; if the list has none, the
    // section keeps what it had.
    if (list.mSwitchTemplate) mSwitchGroup->mSwitchTemplate = list.mSwitchTemplate;
    if (list.mDetailsPanel) mSwitchGroup->mDetailsPanel = list.mDetailsPanel;
    if (list.mWidth) {
        list.mWidth->OnDimensionsChanged.Add<&SwitchCategory::TakeWidth>(this);
        // The event reports only later changes, so the present width is taken here.
        TakeWidth();
    }
    if (mLabel) mLabel->SetText(label.empty() ? id : label);
    if (mCollapseTween) mCollapseTween->OnFinished.Add<&SwitchCategory::OnTweenFinished>(this);
    Init();
}

void SwitchCategory::TakeWidth() {
    Object().GetOrAdd<Widget>().SetWidth(mList->mWidth->Width());
    SetTweenData();
}

void SwitchCategory::SetTweenData() {
    const int height = mSwitchGroup->FitEntries();
    if (!mCollapseTween) return;
    // The end value is the entries' height plus the table's offset below the top: 200 with the
    // table at y -40 gives 240. With no height, the end equals the start, so an empty section
    // doesn't grow.
    mCollapseTween->SetTo(
        height > 0 ? height - ToInt(mSwitchGroup->Table().LocalPosition().y) : mCollapseTween->From());
    // An enabled tween is left to go on; otherwise the section jumps to the size for its state.
    if (!mCollapseTween->IsEnabled()) mCollapseTween->SetFactor(mCollapsed ? 0.0f : 1.0f);
}

// Each call switches between closed and open. Entries are hidden before the section shrinks, but
// appear only once it has grown. Without a tween the section can't be closed.
void SwitchCategory::Collapse() {
    if (!mCollapseTween) return;
    mCollapsed = !mCollapsed;
    if (mCollapseButton) mCollapseButton->SetState(mCollapsed ? "collapsed" : "normal");
    // `OnTweenFinished` shows the entries of an opened section
    if (mCollapsed) mSwitchGroup->Table().SetActive(false);
    mCollapseTween->Play(!mCollapsed);
}

void SwitchCategory::OnTweenFinished() { mSwitchGroup->Table().SetActive(!mCollapsed); }

// ---- The list of sections ----

SwitchCategory* SwitchCategoryManager::CreateCategory(std::string_view id, std::string_view label) {
    const Template* made = mCategoryTemplate.Get();
    SceneObject* object = made ? &AddRowTo(mSwitchList->Object(), *made) : nullptr;
    auto* category = object ? object->Get<SwitchCategory>() : nullptr;
    DebugUtils::Assert(category, "The template of the sections is missing, or isn't one: ", Object().Path());
    // A row that isn't a section is removed again, and the caller gets null.
    if (!category) return object ? object->Destroy() : void(), nullptr;
    category->Join(*this, id, label);
    category->Group().OnSwitchClicked.Add<&SwitchCategoryManager::Clicked>(this);
    category->Group().OnSwitchDoubleClicked.Add<&SwitchCategoryManager::DoubleClicked>(this);
    mSwitchCategories.emplace(id, category);
    return category;
}

ContextSwitch* SwitchCategoryManager::AddSwitch(
    std::string_view categoryId, std::string_view path, std::string_view label, ObjectController* controller) {
    SwitchCategory* known = GetCategory(categoryId);
    SwitchCategory* category = known ? known : CreateCategory(categoryId, label);
    ContextSwitch* added = category ? category->Group().AddSwitch(path, controller) : nullptr;
    // Sorting waits for the first switch of a new section, because it takes both. `label` has no
    // effect on a known section.
    if (added && !known) SortCategories(*category, *added);
    return added;
}

void SwitchCategoryManager::DataLoadComplete() {
    for (const auto& [id, category] : mSwitchCategories) {
        if (!category) continue;
        // The entries must be complete before their height is measured, and the default is
        // selected last.
        category->Group().AllSwitchesAdded();
        category->SetTweenData();
    }
    if (mSelectDefault) SelectDefault();
}

void SwitchCategoryManager::SelectDefault() {
    // This goes through the children and not the map, whose order needn't be that on screen. Only
    // the first section is asked, even if it has no switches.
    for (SceneObject* object : mSwitchList->Children())
        if (auto* category = object->Get<SwitchCategory>())
            return category->Group().SelectSwitch(category->Group().mDefaultIndex);
}

SwitchCategory* SwitchCategoryManager::GetCategory(std::string_view id) const {
    const auto found = mSwitchCategories.find(id);
    return found == mSwitchCategories.end() ? nullptr : found->second.Get();
}

ContextSwitch* SwitchCategoryManager::GetSwitch(std::string_view categoryId, std::string_view id) const {
    const SwitchCategory* category = GetCategory(categoryId);
    return category ? category->Group().GetSwitchByString(id) : nullptr;
}

ContextSwitch* SwitchCategoryManager::GetSelectedSwitch() const {
    // The first selection found is returned, which relies on there being one for the whole list.
    for (const auto& [id, category] : mSwitchCategories)
        if (ContextSwitch* selected = category ? category->Group().GetSelectedSwitch() : nullptr) return selected;
    return nullptr;
}

void SwitchCategoryManager::DeselectAll() {
    for (const auto& [id, category] : mSwitchCategories)
        if (category) category->Group().Deselect();
}

}  // namespace qd
