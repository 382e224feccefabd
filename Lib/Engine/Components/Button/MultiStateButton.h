#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/UIUtils.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// One change of a sprite. The name "BLANK" hides it.
struct MultiStateVisual {
    DESCRIBED_RECORD(MultiStateVisual)
    FIELD(std::string, SpriteName);
    FIELD(WeakRef<Sprite>, SpriteObject);
    FIELD(bool, UseSpriteColor) = false;
    FIELD(ThemeColor, SpriteColor) = Color::WHITE;
    DESCRIBED_END
};

// A look with its name, such as "normal" or "equipped", and the sprites that it shows in each state of the button. An
// empty list means that `Normal` is used.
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

// The button of every dialog. Code chooses its look by name. The player's input and the button's flags choose the
// state, such as hovered or pressed, in which that look is shown. It may be a switch, which can be selected, or a
// toggle, which a click selects and deselects.
class MultiStateButton : public ZelBehaviour, public IContextConditionEnableable {
    DESCRIBED(MultiStateButton, ZelBehaviour)
public:
    FIELD(WeakRef<Label>, mLabel);
    FIELD(WeakRef<Sprite>, mIcon);  // pale while the button can't be pressed
    // empty: the button has one look, from the theme's frames for its sprite
    FIELD(std::vector<StateObject>, StateObjects);
    FIELD(WeakRef<HitArea>, mButtonHitArea);
    FIELD(bool, isEnabled) = true;
    FIELD(bool, isSwitch) = false;
    FIELD(bool, isToggle) = false;
    FIELD(bool, isSelected) = false;
    FIELD(bool, SpamProtection) = false;  // a click locks the button for a while
    FIELD(float, m_SpamProtectionTime) = 1;
    FIELD(bool, DisableOnPressed) = false;  // a click disables it until code enables it again
    FIELD(bool, EnableSelectedDisabale) = false;
    // seconds between the events of a button that is held down; 0: there are none
    FIELD(float, PressedUpdateInterval) = 0;
    FIELD(TemplateEvent, m_ButtonClickedEvent);
    // raised with true while the button is held, and with false when it is let go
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
    void SetState(std::string_view look);  // an unknown look is reported and ignored
    bool HasState(std::string_view look) const;
    ButtonState GetButtonState() const { return mButtonState; }
    bool IsInteractable() const { return isEnabled && !IsDisabledBySpamProtection(); }
    bool IsDisabledBySpamProtection() const { return mSpamProtectionUnlockTime.has_value(); }
    float SpamProtectionTimeRem() const;   // negative when it isn't locked
    void ResetSpamProtectionUnlockTIme();  // the next frame ends the lock
    void SetText(std::string_view text);
    void SetFrame(std::string_view name);  // shows another frame of the theme, together with the frames for its states
    // Changes a sprite of a look. The next `Refresh` shows this.
    void ChangeSpriteStates(std::string_view look, ButtonState state, const Sprite& sprite, std::string_view newName);
    void Refresh();  // updates the button's sprites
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
    void TakeLookOfTheme();
    void Show(ButtonState state);
    ButtonState RestState() const { return isSwitch && isSelected ? ButtonState::SELECTED : ButtonState::NORMAL; }

    std::string mCurrentState = "normal";
    ButtonState mButtonState = ButtonState::NORMAL;
    std::optional<double> mSpamProtectionUnlockTime;  // seconds of the game's time; none: the button isn't locked
    float mPressedDownUpdateTime = 0;                 // seconds until the event of a held button is raised again
    bool mIsCreated = false;
};

}  // namespace qd
