#pragma once
#include "Game/UIControllers/ContextMenu/ContextMenuButton.h"
#include "Game/UIControllers/ContextMenu/ContextMenuPanels.h"
#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Lib/Engine/GameData/DisabledReasons.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Templates/Template.h"
#include <map>

namespace qd {

class ControlledEntity;
class ISceneView;
class ObjectController;

// The menu for the object that the player has tapped: its name, up to four buttons, and an area with information.
// `MobileContextMenuParams` says which buttons and information each kind of object has in each state. There is one menu
// for the whole session. Main thread.
class ContextMenuController : public DialogController {
    DESCRIBED(ContextMenuController, DialogController)
public:
    static constexpr size_t SLOTS = 4;
    using Slots = std::array<ContextMenuButton*, SLOTS>;
    enum class ExtraInfo { Info, ProcessPanel, ResScanPanel, Loot, Coop, Repair, COUNT };

    REQUIRED_FIELD(WeakRef<ContextPathComponent>, MenuRoot);
    REQUIRED_FIELD(WeakRef<ContextBindDispatchComponent>, BindDispatchComponent);
    FIELD(WeakRef<ContextPathComponent>, FleetBindPath);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, TitleLabel);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, LevelLabel);
    FIELD(TemplateRef, ContextButtonTemplate);
    FIELD(TemplateRef, ContextInstantButtonTemplate);
    FIELD(TemplateRef, ContextHelpButtonTemplate);
    FIELD(TemplateRef, ContextAllianceButtonTemplate);
    FIELD(TemplateRef, ContextRecallWaitRepairButtonTemplate);
    FIELD(std::vector<ContextMenuButton::Look>, m_ButtonLooks);
    REQUIRED_FIELD(WeakRef<ExpandableContextPanel>, InfoPanel);
    FIELD(int, MaxContextButtons) = 4;
    REQUIRED_FIELD(WeakRef<SceneObject>, ContextButtonPool);
    REQUIRED_FIELD(WeakRef<SceneObject>, ContextButtonContainer);
    REQUIRED_FIELD(WeakRef<ContextMenuInfoPanel>, PanelInfo);
    REQUIRED_FIELD(WeakRef<ContextMenuProcessPanel>, PanelProcess);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelResScan);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelLoot);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelCoop);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelRepair);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Heading);  // the name, above the target
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Actions);  // the buttons and the information, below the target
    // How far the menu stays away from the edges of the screen, where other buttons are. `m_MarginMin` is for the left
    // and the lower edge, `m_MarginMax` for the right and the upper one.
    FIELD(Vector2, m_MarginMin) = Vector2(16, 132);
    FIELD(Vector2, m_MarginMax) = Vector2(216, 12);
    DESCRIBED_END

    // the target is null if the menu has no object
    static inline Event<ObjectController*, ContextButton> OnContextMenuClick;

    void Init(const MobileContextMenuParams& descriptor);

    // ---- Opening and filling the menu ----

    void SetController(ObjectController& target);  // opens the menu of this target, or closes it if it is already open
    void SpawnCustomMenu(
        std::string_view tag, std::string_view state, std::string_view contextPath, const Vector2& place);
    void UpdateContextMenu();  // fills the menu again for the same target
    void Show() override;
    void Hide() override;
    void Refresh();
    void HideAlliances() { mIsStale = true; }  // fills the menu again in this frame, without the button for alliances
    // Adds a row to the information, such as the reason why an action isn't possible. The text can contain values from
    // `contextPath`, or from the target if that is empty.
    void AddLabelText(std::string_view text, bool isDynamic, std::string_view contextPath, bool forceOpen);
    // A button calls this when the result of its conditions has changed. While the menu is being filled, this returns
    // true, and the button applies the result. Otherwise it returns false, and the menu is filled again in this frame.
    bool TakesConditions() {
        mIsStale |= !mIsFilling;
        return mIsFilling;
    }

    // ---- The state of the menu ----

    ObjectController* CurrentContextTarget() const { return mCurrentSelectedController.Get(); }
    Vector2 ContextMenuTargetPoint() const;  // on a map: where the player has tapped, or the place of the bookmark
    // All buttons in their order, including buttons that a condition hides.
    std::vector<ContextMenuButton*> ShownButtons() const;
    // from left to right, in the order of the keys that press them; null for a disabled button
    Slots GetCurrentButtonsInSlotOrder() const;
    // Where the menu's name and buttons are, in units of the interface from the middle of the screen.
    std::span<const Rect> Areas();

    // ---- Presses ----

    // does what the target's main button does, such as an attack; returns false if there is none
    bool PerformPrimaryInteraction();
    bool TriggerContextMenuFromKey(int action);
    bool TriggerContextMenuButton(ContextMenuButton& button);
    // if several callers ignore a button, it works again only after all of them have called this with false
    void SetButtonActionIgnored(ContextButton type, bool isIgnored);

protected:
    void OnLateFrame() override;
    void OnScreenResized();
    void ResponseBeforePress();
    void OnZelDestroy() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextMenuController>();
    using State = MobileContextMenuParams::ModuleStateStruct;
    // Ignores upper and lower case, since some names in template files have small letters.
    template <class E> static bool ParseKind(std::string_view name, E& kind) {
        const auto found = std::ranges::find_if(
            ENUM_NAMES<E>, [&](std::string_view each) { return !each.empty() && EqualIgnoringCase(each, name); });
        return found != ENUM_NAMES<E>.end() && EnumValue(*found, kind);
    }
    ContextMenuPanel* PanelOf(ExtraInfo kind) const;
    void SetCurrentSelectedController(ObjectController* target);
    void AskWhatItResists();
    void DisplayContextMenu(std::string_view contextPath, std::string_view tag, std::string_view state);
    void ClearContextMenu();
    std::string StateNow() const;
    void SwitchStateTo(std::string_view state);
    void OnContextMenuStateChange() { mIsStale = true; }
    void OnActivityStateChange();
    std::string_view LevelText() const;
    void Fill(std::string_view state);
    void DescribeTarget() const;
    void CompareWithFleet() const;
    void AddPanels(const State* state);
    void AddInfoRows(const State& state);
    std::string HintsFor(const Context& target, const State& state) const;

    // these functions are in ContextMenuButtons.cpp
    const ContextMenuButton::Look* LookOf(ContextButton type) const;
    const Context* TargetNode() const;
    std::vector<ContextButton> KindsOf(const State& state) const;
    bool HasHandler(ContextButton type) const;
    ContextMenuButton* Find(ContextButton type) const;
    void AddButtons(const State* state, const std::vector<ContextButton>& kinds);
    ContextMenuButton* AddButton(ContextButton type);
    std::string LabelOf(ContextButton type) const;
    void RemoveButton(ContextButton type);
    void ReturnToPool(ContextMenuButton& button);
    std::string WhyNot(ContextButton type) const;
    std::string Reasons() const;  // the reasons why buttons are disabled, as one text
    void ApplyFleetModifier(ContextMenuButton& button);
    std::string Advice() const;
    ContextMenuButton* MainButtonOf(const Slots& buttons) const;
    size_t SlotFor(ContextButton type, const Slots& taken) const;
    void ArrangeButtons();
    void MarkAdvised() const;

    // these functions are in ContextMenuPresses.cpp
    bool PressByKey(ContextMenuButton& button);
    bool PressInstantOrHelp();

    Ref<const MobileContextMenuParams> mContextButtonDescr;
    // the conditions that a button has in all menus, by the button's action
    std::map<ContextButton, DisabledReasons> mButtonUpdateStates;
    std::vector<ContextButton> mIgnoreButtons;
    WeakRef<ObjectController> mCurrentSelectedController;
    std::string mCurrentContextStr, mCurrentTag, mCurrentState, mReasons;
    Vector2 mTriggerLocation{};
    bool mForceOpen = false;
    bool mKeepOpen = false;  // the player has opened the information
    bool mIsFilling = false, mIsStale = false;
    ContextMenuPlace mPlace{*this};
};

}  // namespace qd
