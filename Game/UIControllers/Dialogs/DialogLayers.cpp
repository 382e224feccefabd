#include "Game/UIControllers/Dialogs/DialogLayers.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

// ---- Layers ----

constexpr int PLAYERS = DialogQueue::UserSpawnedDialogLayer | DialogQueue::IsFullscreen
    | DialogQueue::DialogsHideLowerPriorityDialogs | DialogQueue::CanBeDisabled;
constexpr int HUD = DialogQueue::HUDLayer | DialogQueue::CanBeDisabled;

static const struct {
    std::string_view Name;
    int Priority;
    int Settings;
} LAYERS[] = {
    // the layer in front comes first
    {"DebugTools", 0, DialogQueue::IsDebugLayer | DialogQueue::CanBeDisabled},
    {"UnclosableSystemDialogs", 1,
        DialogQueue::IsFullscreen | DialogQueue::DialogsHideLowerPriorityDialogs
            | DialogQueue::ImmuneToViewSwitchClosure},
    {"SystemDialogs", 2,
        DialogQueue::IsFullscreen | DialogQueue::DialogsHideLowerPriorityDialogs | DialogQueue::CanBeDisabled},
    {"UltimateStatsDisplayDialogs", 20, PLAYERS}, {"HighestPrioritySubDialogs", 25, PLAYERS},
    {"PriorityWarningSubDialogs", 30, PLAYERS}, {"PriorityWarningDialogs", 35, PLAYERS},
    {"UnclosablePriorityWarningDialogs", 36,
        DialogQueue::IsFullscreen | DialogQueue::DialogsHideLowerPriorityDialogs | DialogQueue::CanBeDisabled
            | DialogQueue::ImmuneToViewSwitchClosure},
    {"WarningDialogs", 40,
        DialogQueue::UserSpawnedDialogLayer | DialogQueue::IsFullscreen | DialogQueue::CanBeDisabled},
    {"UnboxDialogs", 41, PLAYERS}, {"TertiarySubDialogs", 43, PLAYERS}, {"SecondarySubDialogs", 44, PLAYERS},
    {"PrimarySubDialogs", 45, PLAYERS}, {"PrimaryDialogs", 50, PLAYERS},
    // clang-format off
    {"HUDChat", 80, HUD}, {"EventHUD", 90, HUD | DialogQueue::HideLowerPriorityOnlyWithinSameQueue}, {"HUD", 100, HUD | DialogQueue::IsHideableHUDLayer},
    {"HUDFleetTabs", 105, HUD}, {"ContextMenus", 110, HUD}, {"Tooltips", 130, DialogQueue::HUDLayer},
    {"SceneHide", 159, HUD | DialogQueue::IgnoreSubPriorities | DialogQueue::IsHideableHUDLayer}, {"Scene", 160, HUD | DialogQueue::IgnoreSubPriorities},
    {"TutorialSkip", 200, DialogQueue::HUDLayer | DialogQueue::IgnoreSubPriorities | DialogQueue::IsModalDialogTutorialLayer},
    {"Tutorial", 201, DialogQueue::HUDLayer | DialogQueue::IsModalDialogTutorialLayer},
    // clang-format on
};

SceneObject& GetUILayer(SceneObject& uiRoot, std::string_view name) {
    SceneObject* layer = uiRoot.FindChild(name);
    return layer && layer->Get<Panel>() ? *layer : uiRoot;
}

bool TryParseUILayer(std::string_view name, int& priority) {
    const auto layer = std::ranges::find(
        LAYERS, name == "ChatHUD" ? "HUDChat" : name, [](const auto& row) { return row.Name; });
    if (layer == std::end(LAYERS)) return false;
    priority = layer->Priority;
    return true;
}

// ---- Dialogs ----

const RegisteredDialogs* RegisteredDialogs::sFirst = nullptr;

void InitUIManager(SceneObject& uiRoot) {
    UIManager& manager = UIManager::Inst();
    for (const auto& layer : LAYERS)
        manager.AddQueue(New<DialogQueue>(layer.Priority, GetUILayer(uiRoot, layer.Name), layer.Settings));
    manager.SetToastRoot(&GetUILayer(uiRoot, "Toasts"));
    const auto registration = New<DialogRegistration>();
    for (const RegisteredDialogs* list = RegisteredDialogs::sFirst; list; list = list->mNext)
        for (const RegisteredDialog& row : list->mRows) row.Register(*registration, row);
    manager.Init(&uiRoot, registration);
    manager.OnGameReady();
}

}  // namespace qd
