#include "Game/Session/SessionPopups.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Doors/Views.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

SessionPopups::SessionPopups() {
    doors::Session::OnCombatServerFail.Set<&SessionPopups::OnCombatServerFail>(this);
    doors::Session::SpawnQuitGamePopup.Set<&SessionPopups::SpawnQuitGamePopup>(this);
}

static std::string MessageNode(std::string_view type) { return "/dialog.messagebox." + std::string(type); }

// ---- When the session is lost ----

void SessionPopups::DisplayDisconnectionMessage(std::string_view message, std::string_view type) {
    doors::Hud::DisableLoadingScreen();
    log.Info("The player reads \"", type, "\": ", message);
    if (type.empty()) return;
    const std::string node = MessageNode(type);
    if (UIManager::Inst().IsInitialised() && Context::Root().Exists(node)) {
        doors::Popups::Add({.Tag = std::string(type),
            .Callback = PopupCall::Make<&SessionPopups::Reload>(this),
            .ContextString = node,
            .BackButtonCallback = "ok"});
        return;
    }
    if (type == "ste")
        doors::SystemMessages::Show({.Text = "dialog_ste_message",
            .Button = "pre_accept",
            .OnButton = Call::Make<&SessionPopups::Logout>(this)});
    else
        doors::SystemMessages::Show({.Text = "pre_error_long",
            .Button = "pre_accept",
            .OnButton = Call::Make<&SessionPopups::Reload>(this, "")});
}

void SessionPopups::Reload(std::string_view) { doors::Session::ReloadGame("Reload from DisplayDisconnectionMessage"); }

void SessionPopups::Logout() { doors::Session::Logout(); }

// ---- When a battle is lost and the session goes on ----

void SessionPopups::OnCombatServerFail(std::string_view message, std::string_view type) {
    if (CommsEvents::IsDisconnecting()) return;
    doors::Hud::DisableLoadingScreen();  // the loading screen would cover the message
    if (std::exchange(mIsBattleLost, true)) return;
    log.Error("The battle is lost: ", message);
    doors::Popups::Add({.Tag = std::string(type),
        .Callback = PopupCall::Make<&SessionPopups::CloseCombatConnectionErrorDialog>(this),
        .ContextString = MessageNode(type)});
}

void SessionPopups::CloseCombatConnectionErrorDialog(std::string_view) {
    mIsBattleLost = false;
    doors::Views::LeaveLostBattle();
}

// ---- Quitting ----

void SessionPopups::SpawnQuitGamePopup() {
    // Quits at once if the player couldn't read the question.
    if (doors::SystemMessages::IsActive() || Context::Root().GetNonEmptyStringOrElse("s.quit_game", "").empty())
        return doors::Session::DelayedGameQuit();
    doors::Popups::Add({.Tag = "quitgame",
                           .Title = "[/s.quit_game:U]",
                           .Message = "[/s.quit_game_question]",
                           .Buttons = {{"[/s.battle_leave_stay]", "cancel"}, {"[/s.quit_game]", "yes"}},
                           .Callback = PopupCall::Make<&SessionPopups::OnQuitGameConfirmAction>(this),
                           .ForceInteractableInTutorial = true},
        // in front of the dialog from which the player quits
        DialogInitLayerOverride{1, -1});
}

void SessionPopups::OnQuitGameConfirmAction(std::string_view button) {
    if (button == "yes") doors::Session::DelayedGameQuit();
}

}  // namespace qd
