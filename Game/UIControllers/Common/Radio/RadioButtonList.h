// Lists of which one entry is chosen: ways to sort, languages, ranks.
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
    FIELD(WeakRef<SceneObject>, mHeading);          // shown while it can be chosen
    FIELD(WeakRef<SceneObject>, mHeadingDisabled);  // shown in its place while it can't; none: the heading stays
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mButton);
    FIELD(std::string, mIdentifier);  // what the choice is called in code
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

// Its buttons lie below it in the template, code adds others.
class RadioButtonList : public ZelBehaviour {
    DESCRIBED(RadioButtonList, ZelBehaviour)
public:
    FIELD(TemplateRef, RadioTemplate);  // of buttons that are added
    FIELD(std::string, m_Selected);     // at the beginning
    DESCRIBED_END

    RadioButton* AddButton(std::string_view label, std::string_view identifier);  // null without a template
    // Does what a tap does, and so also tells of one that is chosen already.
    void OnButtonClicked(int id);
    void SelectButtonByIdentifier(std::string_view identifier);  // ignores case, raises no event
    std::string SelectedItem() const;                            // its identifier, empty when none is chosen
    RadioButton* GetButtonById(int id) const;                    // null outside the list
    int GetRadioButtonListLength() const { return static_cast<int>(mButtons.size()); }
    void SetAllRadioButtonsEnabled(bool enabled);
    void SetAllRadioButtonsSelected(bool selected);  // how they look; what is chosen stays

    Event<std::string_view> OnItemSelected;  // its identifier
protected:
    void OnCreated() override;
private:
    void Select(RadioButton* button);
    std::vector<WeakRef<RadioButton>> mButtons;
    int mSelected = -1;
};

}  // namespace qd
