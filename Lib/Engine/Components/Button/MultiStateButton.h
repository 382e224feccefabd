#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/UIUtils.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// What one sprite shows. The name "BLANK" hides the sprite.
struct MultiStateVisual {
    DESCRIBED_RECORD(MultiStateVisual)
    FIELD(std::string, SpriteName);
    FIELD(WeakRef<Sprite>, SpriteObject);
    FIELD(bool, UseSpriteColor) = false;
    FIELD(ThemeColor, SpriteColor) = Color::WHITE;
    DESCRIBED_END
};

// A look of the button, such as "normal" or "equipped". It lists what the sprites show in each state. A state with an
// empty list uses that of `Normal`.
struct StateObject {
    DESCRIBED_RECORD(StateObject)
    FIELD(std::string, State) = "normal";
    FIELD(std::vector<MultiStateVisual>, Normal);
    FIELD(std::vector<MultiStateVisual>, Hover);
    FIELD(std::vector<MultiStateVisual>, Down);
    FIELD(std::vector<MultiStateVisual>, Selected);
    FIELD(std::vector<MultiStateVisual>, Disabled);
    FIELD(std::vector<MultiStateVisual>, SelectedDisabled);
    DESCRIBED_END
};

// A button. Code chooses one of its looks by name. Its state, such as hovered or pressed, follows from the player's
// input and the fields below. With `isSwitch` it can be selected. With `isToggle` each click selects or deselects it.
class MultiStateButton : public ZelBehaviour, public IContextConditionEnableable {
    DESCRIBED(MultiStateButton, ZelBehaviour)
public:
    FIELD(WeakRef<Label>, mLabel);
    FIELD(WeakRef<Sprite>, mIcon);
    // The button's looks. If the list is empty, the button has a single look, which comes from the theme.
    FIELD(std::vector<StateObject>, StateObjects);
    FIELD(WeakRef<HitArea>, mButtonHitArea);
    FIELD(bool, isEnabled) = true;
    FIELD(bool, isSwitch) = false;
    FIELD(bool, isToggle) = false;
    FIELD(bool, isSelected) = false;
    // after a click, the button ignores further clicks for `m_SpamProtectionTime` seconds
    FIELD(bool, SpamProtection) = false;
    FIELD(float, m_SpamProtectionTime) = 1;
    FIELD(bool, DisableOnPressed) = false;  // after a click, the button is disabled until code enables it again
    FIELD(bool, EnableSelectedDisabale) = false;
    // seconds after which the event of a held button is raised again; 0 for never
    FIELD(float, PressedUpdateInterval) = 0;
    FIELD(TemplateEvent, m_ButtonClickedEvent);
    // raised with true while the button is held down, and with false when it is released
    FIELD(TemplateEvent, m_ButtonPressedEvent);
    METHOD(OnHover);
    METHOD(OnPress);
    METHOD(OnClick);
    DESCRIBED_END

    enum class ButtonState { NORMAL, HOVER, PRESSED, SELECTED, DISABLED, SELECT_DISABLED };

    bool ButtonEnabled() const { return isEnabled; }
    void SetButtonEnabled(bool enabled);
    void OnContextConditionEnabled(bool enabled) override { SetButtonEnabled(enabled); }
    bool Selected() const { return isSelected; }
    void SetSelected(bool selected);
    const std::string& GetState() const { return mCurrentState; }
    void SetState(std::string_view look);  // reports an error if the button has no such look
    bool HasState(std::string_view look) const;
    ButtonState GetButtonState() const { return mButtonState; }
    bool IsInteractable() const { return isEnabled && !IsDisabledBySpamProtection(); }
    bool IsDisabledBySpamProtection() const { return mSpamProtectionUnlockTime.has_value(); }
    float SpamProtectionTimeRem() const;   // seconds; negative if the button accepts clicks
    void ResetSpamProtectionUnlockTIme();  // the button accepts clicks from the next frame on
    void SetText(std::string_view text);
    void SetFrame(std::string_view name);  // `name` is the theme's picture for the button's frame
    // Changes what a sprite shows, which becomes visible after `Refresh`.
    void ChangeSpriteStates(std::string_view look, ButtonState state, const Sprite& sprite, std::string_view newName);
    void Refresh();
    void RefreshButtonState();

    void OnHover(bool isOver);
    void OnPress(bool isDown);
    void OnClick();

    Event<> OnClicked;
    Event<> OnSelectedChanged;
    Event<> OnActiveStateChanged;

protected:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }
    void OnDisabled() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MultiStateButton>();
    static std::vector<MultiStateVisual>& VisualsOf(StateObject& look, ButtonState state);
    StateObject* Find(std::string_view look);
    void UseThemeFrames();
    void Show(ButtonState state);
    ButtonState RestState() const { return isSwitch && isSelected ? ButtonState::SELECTED : ButtonState::NORMAL; }

    std::string mCurrentState = "normal";
    ButtonState mButtonState = ButtonState::NORMAL;
    // in seconds of `GetGameTimeSeconds`; nothing if the button accepts clicks
    std::optional<double> mSpamProtectionUnlockTime;
    float mPressedDownUpdateTime = 0;  // seconds until the event of a held button is raised again
    bool mIsCreated = false;
};

}  // namespace qd
