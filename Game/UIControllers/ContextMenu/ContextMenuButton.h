#pragma once
#include "Game/Data/MobileContextMenuParams.h"
#include "Game/Doors/ContextButton.h"
#include "Lib/Engine/Audio/InterfaceSounds.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

class ContextMenuController;

// A button of the context menu. The menu keeps unused buttons, and uses them again for other actions. For each action a
// button gets conditions that can hide or disable it.
class ContextMenuButton : public ZelBehaviour {
    DESCRIBED(ContextMenuButton, ZelBehaviour)
public:
    // `Button`: the button's conditions in this menu have shown or hidden it. `Menu`: its conditions in all menus have
    // done this. The other conditions can't change it until the menu is filled again.
    enum class Owner { Button, Menu, None };
    REQUIRED_FIELD(WeakRef<ContextBindDispatchComponent>, BindDispatchComponent);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, mButton);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, mButtonLabel);
    REQUIRED_FIELD(WeakRef<Sprite>, mIcon);
    FIELD(WeakRef<UISoundScript>, mSoundScript);
    FIELD(WeakRef<SceneObject>, ScriptTriggerBreadcrumb);  // marks the button that the player should press next
    FIELD(WeakRef<ContextPathComponent>, m_PeakSpendPath);
    // while the button is disabled, this object takes its presses, so that they don't reach what is behind the menu
    FIELD(WeakRef<SceneObject>, m_Behind);
    FIELD(std::string, m_MainFrame) = "round.first";  // the sprite of the frame if this is the menu's main button
    FIELD(ThemeColor, m_MainColor) = Color::BLACK;
    FIELD(ThemeColor, m_Color) = Color::WHITE;
    FIELD(ThemeColor, m_OffColor) = Color::WHITE;  // the colour of the icon and the label while the button is disabled
    DESCRIBED_END

    using UpdateStates = std::vector<MobileContextMenuParams::UpdateStates>;
    struct Look {
        DESCRIBED_RECORD(Look)
        FIELD(ContextButton, ButtonType) = ContextButton::Info;
        FIELD(int, Order) = 0;  // the button's slot, from 0 to 3; the button in slot 2 is usually the main button
        FIELD(std::string, DisplayName);
        FIELD(std::string, Icon);
        DESCRIBED_END
    };

    void Init(ContextMenuController& menu);
    ContextButton ButtonType() const { return mButtonType; }
    void SetButtonType(ContextButton type);
    enum class Rank { USUAL, MAIN, UNWISE };  // `UNWISE`: the main button, but its action isn't a good idea now
    void SetLook(const Look& look, Rank rank);
    void SetLabel(std::string_view text) { mButtonLabel->SetText(text); }
    float LabelWidth() const;
    bool IsEnabled() const { return mButton->ButtonEnabled(); }

    void ShowButton(bool value, Owner owner);
    void EnableButton(bool value);  // a disabled button can't be enabled again in the same frame
    void EnableBreadcrumb(bool value);
    void SetUpdateStates(const UpdateStates* states);  // the conditions for the button's action, or null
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
