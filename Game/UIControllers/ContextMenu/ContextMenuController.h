#pragma once
#include "Game/UIControllers/ContextMenu/ContextMenuButton.h"
#include "Game/UIControllers/ContextMenu/ContextMenuPanels.h"
#include "Game/UIControllers/ContextMenu/ContextMenuPlace.h"
#include "Lib/Engine/GameData/ConditionList.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Templates/Template.h"
#include <map>

namespace qd {

class ControlledEntity;
class ICommonView;
class ObjectController;

// The menu of the object that the player has tapped: its name, up to four buttons, and an area with information.
// Content defines the buttons and the information for each tag and state of an object. A press raises
// `OnContextMenuClick`. One menu serves the whole session. Main thread.
class ContextMenuController : public DialogController {
    DESCRIBED(ContextMenuController, DialogController)
public:
    static constexpr size_t SLOTS = 4;
    using Slots = std::array<ContextMenuButton*, SLOTS>;
    enum class ExtraInfo { Info, ProcessPanel, ResScanPanel, Loot, Coop, Repair, COUNT };

    REQUIRED_FIELD(WeakRef<ContextPathComponent>, MenuRoot);  // leads to the target, for all that the menu shows
    REQUIRED_FIELD(WeakRef<ContextBindDispatchComponent>, BindDispatchComponent);
    FIELD(WeakRef<ContextPathComponent>, FleetBindPath);  // follows the selected fleet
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
    REQUIRED_FIELD(WeakRef<SceneObject>, ContextButtonPool);       // holds the buttons that aren't used now
    REQUIRED_FIELD(WeakRef<SceneObject>, ContextButtonContainer);  // holds the buttons that are shown
    REQUIRED_FIELD(WeakRef<ContextMenuInfoPanel>, PanelInfo);
    REQUIRED_FIELD(WeakRef<ContextMenuProcessPanel>, PanelProcess);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelResScan);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelLoot);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelCoop);
    FIELD(WeakRef<ContextMenuPanel>, m_PanelRepair);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Heading);  // stands above the target
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Actions);  // below the target: the buttons, then the information
    // Room for other buttons at the edges of the screen: left and below, right and above.
    FIELD(Vector2, m_MarginMin) = Vector2(16, 132);
    FIELD(Vector2, m_MarginMax) = Vector2(216, 12);
    DESCRIBED_END

    static inline Event<ObjectController*, ContextButton> OnContextMenuClick;  // the target is null in a custom menu

    void Init(const MobileContextMenuParams& descriptor);

    // ---- What it shows ----

    void SetController(ObjectController& target);  // opens the target's menu, or closes it if it is open already
    void SpawnCustomMenu(
        std::string_view tag, std::string_view state, std::string_view contextPath, const Vector2& place);
    void UpdateContextMenu();  // fills the menu anew for the same target
    void Show() override;
    void Hide() override;
    void Refresh();                            // reads all values again
    void HideAlliances() { mIsStale = true; }  // the menu is filled again in this frame, without alliances
    // Adds a row to the information, such as the reason why something can't be done. Without a path, the text shows
    // values of the target.
    void AddLabelText(std::string_view text, bool isDynamic, std::string_view contextPath, bool forceOpen);
    // Called by a button when its conditions have a new result. Returns true while the menu is being filled. At any
    // other time a value has changed, so the menu is filled again in this frame.
    bool TakesConditions() {
        mIsStale |= !mIsFilling;
        return mIsFilling;
    }

    // ---- What is asked ----

    ObjectController* CurrentContextTarget() const { return mCurrentSelectedController.Get(); }
    Vector2 ContextMenuTargetPoint() const;  // on the map: where the player has tapped, or the bookmark's place
    // All buttons in their order, also those that a condition hides.
    std::vector<ContextMenuButton*> ShownButtons() const;
    Slots GetCurrentButtonsInSlotOrder() const;  // from left to right, as keys count them; null where a button is off
    // The places of the menu's name and its buttons, in units from the middle of the screen.
    std::span<const Rect> Areas();

    // ---- What is pressed ----

    bool PerformPrimaryInteraction();  // the target's default action, such as an attack; false if there is none
    bool TriggerContextMenuFromKey(int action);
    bool TriggerContextMenuButton(ContextMenuButton& button);
    // if several callers ignore a button, each of them has to undo that
    void SetButtonActionIgnored(ContextButton type, bool isIgnored);

protected:
    void OnLateFrame() override;
    void OnScreenResized();
    void ResponseBeforePress();
    void OnZelDestroy() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextMenuController>();
    using State = MobileContextMenuParams::ModuleStateStruct;
    // Content also writes the names of buttons and panels in small letters.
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

    // ContextMenuButtons.cpp
    const ContextMenuButton::Look* LookOf(ContextButton type) const;
    const Context* TargetNode() const;
    std::vector<ContextButton> KindsOf(const State& state) const;
    bool IsAnswered(ContextButton type) const;
    ContextMenuButton* Find(ContextButton type) const;
    void AddButtons(const State* state, const std::vector<ContextButton>& kinds);
    ContextMenuButton* AddButton(ContextButton type);
    std::string LabelOf(ContextButton type) const;
    void RemoveButton(ContextButton type);
    void ReturnToPool(ContextMenuButton& button);
    std::string WhyNot(ContextButton type) const;
    std::string Reasons() const;  // why the menu's buttons can't be pressed
    void ApplyFleetModifier(ContextMenuButton& button);
    std::string Advice() const;
    ContextMenuButton* MainOf(const Slots& buttons) const;
    size_t SlotFor(ContextButton type, const Slots& taken) const;
    void ArrangeButtons();
    void MarkAdvised() const;  // marks the button that the player should press next

    // ContextMenuPresses.cpp
    bool PressByKey(ContextMenuButton& button);
    bool PressInstantOrHelp();

    Ref<const MobileContextMenuParams> mContextButtonDescr;
    std::map<ContextButton, ConditionList> mButtonUpdateStates;  // conditions that a button has in every menu
    std::vector<ContextButton> mIgnoreButtons;
    WeakRef<ObjectController> mCurrentSelectedController;
    std::string mCurrentContextStr, mCurrentTag, mCurrentState, mReasons;
    Vector2 mTriggerLocation{};
    bool mForceOpen = false;  // the information opens by itself for what the menu shows now
    bool mKeepOpen = false;   // the player has opened the information
    bool mIsFilling = false, mIsStale = false;
    ContextMenuPlace mPlace{*this};
};

}  // namespace qd
