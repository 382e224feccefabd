#pragma once
#include "Game/Data/MobileContextMenuParams.h"
#include "Game/Doors/ContextButton.h"
#include "Lib/Engine/Audio/InterfaceSounds.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

class ContextMenuController;

// A button of the context menu. It is reused for one action after the other, and waits in a pool in between. The
// conditions that it gets for an action hide or disable it.
class ContextMenuButton : public ZelBehaviour {
    DESCRIBED(ContextMenuButton, ZelBehaviour)
public:
    // Whether the button itself or the menu has last shown or hidden it. The conditions of the one don't undo what the
    // other has done.
    enum class Owner { Button, Menu, None };
    REQUIRED_FIELD(WeakRef<ContextBindDispatchComponent>, BindDispatchComponent);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mButton);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, mButtonLabel);
    REQUIRED_FIELD(WeakRef<Sprite>, mIcon);
    FIELD(WeakRef<UISoundScript>, mSoundScript);
    FIELD(WeakRef<SceneObject>, ScriptTriggerBreadcrumb);  // shown if the player should press this button next
    FIELD(WeakRef<ContextPathComponent>, m_PeakSpendPath);
    // while the button is disabled, takes the presses that would otherwise hit what is behind it
    FIELD(WeakRef<SceneObject>, m_Behind);
    FIELD(std::string, m_MainFrame) = "round.first";  // the frame's sprite while this is the menu's main button
    FIELD(ThemeColor, m_MainColor) = Color::BLACK;    // the colour of a drawn icon while `m_MainFrame` is shown
    FIELD(ThemeColor, m_Color) = Color::WHITE;
    FIELD(ThemeColor, m_OffColor) = Color::WHITE;  // the colour of its icon and label while it can't be pressed
    DESCRIBED_END

    using UpdateStates = std::vector<MobileContextMenuParams::UpdateStates>;
    struct Look {  // how the button for an action looks
        DESCRIBED_RECORD(Look)
        FIELD(ContextButton, ButtonType) = ContextButton::Info;
        FIELD(int, Order) = 0;  // its slot, 0 to 3; 2 is the main one
        FIELD(std::string, DisplayName);
        FIELD(std::string, Icon);
        DESCRIBED_END
    };

    void Init(ContextMenuController& menu);
    ContextButton ButtonType() const { return mButtonType; }
    void SetButtonType(ContextButton type);
    enum class Rank { USUAL, MAIN, UNWISE };  // UNWISE: the main action, but not a good idea now
    void SetLook(const Look& look, Rank rank);
    void SetLabel(std::string_view text) { mButtonLabel->SetText(text); }
    float LabelWidth() const;
    bool IsEnabled() const { return mButton->ButtonEnabled(); }

    void ShowButton(bool value, Owner owner);
    void EnableButton(bool value);  // if it is called with both values within a frame, false wins
    void EnableBreadcrumb(bool value);
    void SetUpdateStates(const UpdateStates* states);  // the conditions for its action; null: none
    static std::string_view GetSoundBankName(ContextButton type);
    static bool KeepsMenuOpen(ContextButton type);
protected:
    void OnCreated() override;
    void OnLateFrame() override { mButtonDisabledThisFrame = false; }
private:
    void OnClick();
    void HandleOnBindUpdate(Context& context);
    void ShowPeakSpend(std::string_view path);
    void ColorPicture();
    WeakRef<ContextMenuController> mController;
    const UpdateStates* mCurrentButtonStates = nullptr;
    ContextButton mButtonType = ContextButton::Info;
    Owner mPreviousOwner = Owner::None;
    bool mButtonDisabledThisFrame = false, mIsBright = false;
};

}  // namespace qd
