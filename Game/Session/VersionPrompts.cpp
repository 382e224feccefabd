#include "Game/Session/VersionPrompts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"

namespace qd {

static constexpr Logger versionLog("VersionPrompts");

// The text mentions the store only if its address is known.
void VersionPrompts::ShowMinVersionDialog() {
    const bool isInStore = !Config::Inst().STORE_URL.empty();
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = isInStore ? "pre_new_version_details" : "pre_new_version_elsewhere",
        .Button = isInStore ? "pre_accept" : "pre_exit",
        .OnButton = Call::Make<&GoToApplicationUpdatePage>(nullptr),
        .BackKey = SystemMessage::Back::QUITS});
}

void VersionPrompts::ShowMaxVersionDialog() {
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = "pre_max_version_exceeded", .BackKey = SystemMessage::Back::QUITS});
}

void VersionPrompts::GoToApplicationUpdatePage() {
    const std::string& store = Config::Inst().STORE_URL;
    versionLog.Info("GoToApplication");
    versionLog.Info("Open URL - ", store);
    if (!store.empty()) WebService::SpawnExternalUrl(store);
    doors::Session::DelayedGameQuit();
}

}  // namespace qd
