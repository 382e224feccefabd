#include "Game/Session/VersionPrompts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"

namespace qd {

static constexpr Logger versionLog("VersionPrompts");

void VersionPrompts::ShowMinVersionDialog() {
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = "pre_new_version_details",
        .Button = "pre_accept",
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
