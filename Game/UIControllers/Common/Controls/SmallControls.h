// Small parts that dialogs put on their objects.
#pragma once
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"

namespace qd {

class ContextLabelComponent;

// A switch for lists that are made by code. For a value of the data tree, use a `CheckBox`.
class ToggleSwitch : public ZelBehaviour {
    DESCRIBED(ToggleSwitch, ZelBehaviour)
public:
    FIELD(WeakRef<ContextLabelComponent>, m_Label);
    FIELD(WeakRef<SceneObject>, m_ToggleSceneObject);  // seen while it is on
    FIELD(std::string, mKey);                          // what it is called in code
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
    Event<> OnClicked;  // by the player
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
    FIELD(WeakRef<DialogController>, mDialog);  // none: the one around it
    METHOD(OnPress);
    DESCRIBED_END
public:
    void OnPress(bool isDown);
};

}  // namespace qd
