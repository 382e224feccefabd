// Small components for dialogs.
#pragma once
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"

namespace qd {

class ContextLabelComponent;

// An on/off switch for lists that are made by code. For a value of the data tree, use a `CheckBox`.
class ToggleSwitch : public ZelBehaviour {
    DESCRIBED(ToggleSwitch, ZelBehaviour)
public:
    FIELD(WeakRef<ContextLabelComponent>, m_Label);
    FIELD(WeakRef<SceneObject>, m_ToggleSceneObject);  // shown while the switch is on
    FIELD(std::string, mKey);                          // the switch's name in code
    FIELD(bool, mState) = false;
    METHOD(OnButtonClick);
    DESCRIBED_END
    void Init(std::string_view label, std::string_view key, Ref<CallWith<ToggleSwitch&>> callback);
    const std::string& Key() const { return mKey; }
    bool State() const { return mState; }
    void Set(bool isOn);  // calls the callback even if nothing changes
    void OnButtonClick() {
        Set(!mState);
        OnClicked.Raise();
    }
    Event<> OnClicked;  // the player has tapped it; `Set` doesn't raise this
protected:
    void OnCreated() override { Show(); }
private:
    void Show() {
        if (m_ToggleSceneObject) m_ToggleSceneObject->SetActive(mState);
    }
    Ref<CallWith<ToggleSwitch&>> mClickCallback;
};

// On the background of a dialog: a touch closes the dialog.
class TapOnBGClose : public ZelBehaviour {
    DESCRIBED(TapOnBGClose, ZelBehaviour)
    FIELD(WeakRef<DialogController>, mDialog);  // if not set: the dialog around this object
    METHOD(OnPress);
    DESCRIBED_END
public:
    void OnPress(bool isDown);
};

}  // namespace qd
