#pragma once
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"

namespace qd {

class ContextLabelComponent;

// An on/off switch for lists that are made by code. For a switch that is bound to the data tree, use `CheckBox`.
class ToggleSwitch : public ZelBehaviour {
    DESCRIBED(ToggleSwitch, ZelBehaviour)
public:
    FIELD(WeakRef<ContextLabelComponent>, m_Label);
    FIELD(WeakRef<SceneObject>, m_ToggleSceneObject);
    FIELD(std::string, mKey);  // the name by which code finds the switch
    FIELD(bool, mState) = false;
    METHOD(OnButtonClick);
    DESCRIBED_END
    void Init(std::string_view label, std::string_view key, Ref<CallWith<ToggleSwitch&>> callback);
    const std::string& Key() const { return mKey; }
    bool State() const { return mState; }
    void Set(bool isOn);  // calls the callback of `Init`, even if the state doesn't change
    void OnButtonClick() {
        Set(!mState);
        OnClicked.Raise();
    }
    Event<> OnClicked;  // not raised by `Set`
protected:
    void OnCreated() override { Show(); }
private:
    void Show() {
        if (m_ToggleSceneObject) m_ToggleSceneObject->SetActive(mState);
    }
    Ref<CallWith<ToggleSwitch&>> mClickCallback;
};

// The background of a dialog. A tap on it closes the dialog.
class TapOnBGClose : public ZelBehaviour {
    DESCRIBED(TapOnBGClose, ZelBehaviour)
    FIELD(WeakRef<DialogController>, mDialog);  // if not set: the dialog that contains this object
    METHOD(OnPress);
    DESCRIBED_END
public:
    void OnPress(bool isDown);
};

}  // namespace qd
