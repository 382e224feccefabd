// Small parts that dialogs put on their objects.
#pragma once
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class ContextLabelComponent;
class Slider;

// On or off, for lists of them that code makes. What is kept in the data tree takes a `CheckBox`.
class ToggleSwitch : public ZelBehaviour {
    DESCRIBED(ToggleSwitch, ZelBehaviour)
public:
    FIELD(WeakRef<ContextLabelComponent>, m_Label);
    FIELD(WeakRef<SceneObject>, m_ToggleSceneObject);   // seen while it is on
    FIELD(std::string, mKey);                           // what it is called in code
    FIELD(bool, mState) = false;
    METHOD(OnButtonClick);
    DESCRIBED_END
    void Init(std::string_view label, std::string_view key, Ref<CallWith<ToggleSwitch&>> callback);
    const std::string& Key() const { return mKey; }
    bool State() const { return mState; }
    void Set(bool isOn);                                // tells the callback in any case
    void OnButtonClick() { Set(!mState); }
protected:
    void OnCreated() override { Show(); }
private:
    void Show() { if (m_ToggleSceneObject) m_ToggleSceneObject->SetActive(mState); }
    Ref<CallWith<ToggleSwitch&>> mClickCallback;
};

// ---- Ways to close a dialog ----

// What lies behind a dialog closes it when it is touched.
class TapOnBGClose : public ZelBehaviour {
    DESCRIBED(TapOnBGClose, ZelBehaviour)
    FIELD(WeakRef<DialogController>, mDialog);          // none: the one around it
    METHOD(OnPress);
    DESCRIBED_END
public:
    void OnPress(bool isDown);
};

// Shows a way out of a dialog that should have closed by itself by now.
class CloseButtonTimerComponent : public ZelBehaviour {
    DESCRIBED(CloseButtonTimerComponent, ZelBehaviour)
public:
    FIELD(float, m_CloseTime) = 60;
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ButtonContainer);
    FIELD(std::string, m_PopupString) = "mbcd";         // the message that follows, below "dialog.messagebox"; none: no message
    FIELD(WeakRef<DialogController>, m_DialogController);               // none: the one around it
    FIELD(bool, m_AutoStart) = false;
    FIELD(WiredEvent, m_ButtonClickedEvent);            // in place of closing
    METHOD(StartTimer);
    METHOD(OnCloseButtonPressed);
    DESCRIBED_END
    void StartTimer();
    void ShowButton(bool isVisible) { m_ButtonContainer->SetActive(isVisible); }
    void OnCloseButtonPressed();
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    float mCurrentTime = 0;
    bool mIsRunning = false;
};

// ---- What they show ----

struct ColorKey {
    DESCRIBED_RECORD(ColorKey)
    FIELD(float, Value) = 0;
    FIELD(ThemeColor, Colour) = Color::WHITE;
    DESCRIBED_END
};
// Colours a widget by where a slider stands.
class ColorFromSliderComponent : public ZelBehaviour {
    DESCRIBED(ColorFromSliderComponent, ZelBehaviour)
public:
    FIELD(WeakRef<Slider>, m_Slider);
    FIELD(WeakRef<Widget>, m_TargetWidget);
    FIELD(std::vector<ColorKey>, m_Keyframes);
    FIELD(bool, m_TweenColours) = true;                 // else each holds until the next one
    DESCRIBED_END
protected:
    void OnCreated() override;
private:
    void OnSliderValueChanged();
};

// The mark of a hull: chevrons or a number.
class MarkLevelComponent : public ContextBindComponent {
    DESCRIBED(MarkLevelComponent, ContextBindComponent)
public:
    FIELD(std::string, m_BindString) = "[markLevel]";
    FIELD(bool, m_UseSprite) = false;
    FIELD(int, m_LabelSize) = 22;
    FIELD(WeakRef<Sprite>, m_MarkSprite);
    FIELD(WeakRef<Sprite>, m_MaxMarkSprite);            // the same in gold
    FIELD(WeakRef<Label>, m_MarkLabel);
    DESCRIBED_END
protected:
    void OnCreated() override;
    std::string_view GetBindString() override { return m_BindString; }
    void UpdateValue(Context& context) override;
};

// Tells the server's scripts when something holds, by the key that is the condition's result.
class ContextConditionalScriptTrigger : public ConditionalFor<ContextConditionalScriptTrigger> {
    DESCRIBED(ContextConditionalScriptTrigger, ContextConditionalComponent)
public:
    FIELD(std::vector<ContextConditionString>, Conditions);
    FIELD(std::string, Default);
    FIELD(bool, DisposeOnTrigger) = true;               // once only
    DESCRIBED_END
    void SetResult(Context& context, std::string_view result);
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};

// For developers: writes to the log what some labels say.
class DebugLogLabelContentsComponent : public ZelBehaviour {
    DESCRIBED(DebugLogLabelContentsComponent, ZelBehaviour)
    FIELD(std::vector<WeakRef<Label>>, m_Labels);
    FIELD(bool, m_DisableInFinal) = true;
    METHOD(OnClick);
    DESCRIBED_END
public:
    void LogContents() const;
    void OnClick() { LogContents(); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<DebugLogLabelContentsComponent>();
};

}  // namespace qd
