// Lists in which the player chooses one entry, such as ways to sort, languages or ranks.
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
    FIELD(WeakRef<SceneObject>, mHeading);  // shown while the player can choose the button
    // replaces `mHeading` while the player can't choose the button; if not set, `mHeading` stays
    FIELD(WeakRef<SceneObject>, mHeadingDisabled);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mButton);
    FIELD(std::string, mIdentifier);  // the name by which code finds the button
    FIELD(bool, m_Interactable) = true;
    METHOD(OnButtonClick);
    DESCRIBED_END
    const std::string& Identifier() const { return mIdentifier; }
    int Id() const { return mId; }
    MultiStateButton* Button() const { return mButton.Get(); }
    void SetEnabled(bool enabled);
    void OnButtonClick();
private:
    friend class RadioButtonList;
    void Init(int id, RadioButtonList& list);
    WeakRef<RadioButtonList> mRadioList;
    int mId = -1;
};

// A group of buttons of which one is chosen. The buttons are in the template below this component, or are added by
// code.
class RadioButtonList : public ZelBehaviour {
    DESCRIBED(RadioButtonList, ZelBehaviour)
public:
    FIELD(TemplateRef, RadioTemplate);
    FIELD(std::string, m_Selected);  // the identifier of the button that is chosen at first
    DESCRIBED_END

    // returns null if `RadioTemplate` isn't set
    RadioButton* AddButton(std::string_view label, std::string_view identifier);
    // like a tap; raises `OnItemSelected` even if the button is already chosen
    void OnButtonClicked(int id);
    // ignores upper and lower case; doesn't raise `OnItemSelected`
    void SelectButtonByIdentifier(std::string_view identifier);
    std::string SelectedItem() const;
    RadioButton* GetButtonById(int id) const;
    int GetRadioButtonListLength() const { return static_cast<int>(mButtons.size()); }
    void SetAllRadioButtonsEnabled(bool enabled);
    void SetAllRadioButtonsSelected(bool selected);  // changes how the buttons look, but not which one is chosen

    Event<std::string_view> OnItemSelected;
protected:
    void OnCreated() override;
private:
    void Select(RadioButton* button);
    std::vector<WeakRef<RadioButton>> mButtons;
    int mSelected = -1;
};

}  // namespace qd
