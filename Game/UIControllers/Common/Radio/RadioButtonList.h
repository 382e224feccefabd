// Lists in which one entry is chosen, such as ways to sort, languages or ranks.
#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Templates/Template.h"

namespace qd {

class RadioButtonList;

class RadioButton : public ZelBehaviour {
    DESCRIBED(RadioButton, ZelBehaviour)
public:
    FIELD(WeakRef<ContextLabelComponent>, mHeadingContextLabel);
    FIELD(WeakRef<SceneObject>, mHeading);  // shown while the button can be chosen
    // shown instead of the heading while the button can't be chosen; if not set, the heading stays
    FIELD(WeakRef<SceneObject>, mHeadingDisabled);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mButton);
    FIELD(std::string, mIdentifier);  // the name by which code finds the button
    FIELD(bool, m_Interactable) = true;
    METHOD(OnButtonClick);
    DESCRIBED_END
    const std::string& Identifier() const { return mIdentifier; }
    int Id() const { return mId; }  // its place in the list, from 0
    MultiStateButton* Button() const { return mButton.Get(); }
    void SetEnabled(bool enabled);
    void OnButtonClick();
private:
    friend class RadioButtonList;
    void Init(int id, RadioButtonList& list);
    WeakRef<RadioButtonList> mRadioList;
    int mId = -1;
};

// A group of buttons of which one is chosen. It consists of the buttons below it in the template, and those that code
// adds.
class RadioButtonList : public ZelBehaviour {
    DESCRIBED(RadioButtonList, ZelBehaviour)
public:
    FIELD(TemplateRef, RadioTemplate);  // the template for buttons that code adds
    FIELD(std::string, m_Selected);     // the identifier of the button that is chosen at first
    DESCRIBED_END

    RadioButton* AddButton(std::string_view label, std::string_view identifier);  // null without a template
    // Has the same effect as a tap: raises `OnItemSelected` even if the button is already chosen.
    void OnButtonClicked(int id);
    void SelectButtonByIdentifier(std::string_view identifier);  // ignores case, raises no event
    std::string SelectedItem() const;                            // the chosen button's identifier, or empty
    RadioButton* GetButtonById(int id) const;                    // null outside the list
    int GetRadioButtonListLength() const { return static_cast<int>(mButtons.size()); }
    void SetAllRadioButtonsEnabled(bool enabled);
    void SetAllRadioButtonsSelected(bool selected);  // changes how the buttons look, but not which one is chosen

    Event<std::string_view> OnItemSelected;  // with the chosen button's identifier
protected:
    void OnCreated() override;
private:
    void Select(RadioButton* button);
    std::vector<WeakRef<RadioButton>> mButtons;
    int mSelected = -1;
};

}  // namespace qd
