#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(RadioButton)
DESCRIBE(RadioButtonList)

void RadioButton::Init(int id, RadioButtonList& list) {
    mId = id;
    mRadioList = &list;
    if (m_Interactable) mButton->OnClicked.Add<&RadioButton::OnButtonClick>(this);
    if (mHeadingDisabled) mHeadingDisabled->SetActive(false);
}

void RadioButton::OnButtonClick() {
    if (mRadioList) mRadioList->OnButtonClicked(mId);
}

void RadioButton::SetEnabled(bool enabled) {
    mButton->SetButtonEnabled(enabled);
    if (!mHeadingDisabled) return;
    mHeadingDisabled->SetActive(!enabled);
    if (mHeading) mHeading->SetActive(enabled);
}

void RadioButtonList::OnCreated() {
    for (RadioButton* button : Object().GetAllInSubtree<RadioButton>(Inactive::INCLUDE)) {
        button->Init(GetRadioButtonListLength(), *this);
        mButtons.emplace_back(button);
    }
    if (!m_Selected.empty()) SelectButtonByIdentifier(m_Selected);
}

RadioButton* RadioButtonList::AddButton(std::string_view label, std::string_view identifier) {
    const Template* made = RadioTemplate.Get();
    RadioButton* button = made ? AddRowTo(Object(), *made).Get<RadioButton>() : nullptr;
    if (!button) return nullptr;
    if (button->mHeadingContextLabel) button->mHeadingContextLabel->SetText(label);
    button->mIdentifier = identifier;
    button->Init(GetRadioButtonListLength(), *this);
    mButtons.emplace_back(button);
    return button;
}

void RadioButtonList::Select(RadioButton* button) {
    if (RadioButton* before = GetButtonById(mSelected)) before->Button()->SetSelected(false);
    mSelected = button ? button->Id() : -1;
    if (button) button->Button()->SetSelected(true);
}

void RadioButtonList::OnButtonClicked(int id) {
    const Ref<RadioButton> button = GetButtonById(id);
    Select(button.Get());
    if (button) OnItemSelected.Raise(button->Identifier());
}

void RadioButtonList::SelectButtonByIdentifier(std::string_view identifier) {
    const auto found = std::ranges::find_if(
        mButtons, [&](const auto& button) { return button && EqualIgnoringCase(button->Identifier(), identifier); });
    Select(found == mButtons.end() ? nullptr : found->Get());
}

std::string RadioButtonList::SelectedItem() const {
    const RadioButton* button = GetButtonById(mSelected);
    return button ? button->Identifier() : std::string();
}

RadioButton* RadioButtonList::GetButtonById(int id) const {
    return id >= 0 && id < GetRadioButtonListLength() ? mButtons[id].Get() : nullptr;
}

void RadioButtonList::SetAllRadioButtonsEnabled(bool enabled) {
    for (const auto& button : mButtons)
        if (button) button->SetEnabled(enabled);
}

void RadioButtonList::SetAllRadioButtonsSelected(bool selected) {
    for (const auto& button : mButtons)
        if (button) button->Button()->SetSelected(selected);
}

}  // namespace qd
