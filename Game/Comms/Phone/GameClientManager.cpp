#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Templates/Template.h"

namespace qd {

static constexpr Logger clientLog = Log::GetLoggerForClass<GameClientManager>();

// How much of a message's text the log may show. Most texts contain a token, an id of the device or a player's data.
// `BY_HANDLER`: the function that handles the message decides what to log.
enum class Shown { ALL, LENGTH, BY_HANDLER };

struct GameClientManager::Operation {
    Text Name;
    Shown InLog;
    // null: the message is only for the class that has asked for it with `On`
    void (GameClientManager::*Handle)(Text text) = nullptr;
    Text ErrorIfUnhandled = {};  // the error to log if no class has asked for the message with `On`
};

static constexpr std::string_view NO_PLATFORM_COMMS =
    "Received response from achievement plugin but platform comms is null";
static constexpr std::string_view NO_FRIENDS = "No callback for get GameCenter friendIDs";

// The messages that the phone's app can send.
const GameClientManager::Operation GameClientManager::OPERATIONS[] = {
    // clang-format off
    {"OnServerConfigDataLoaded", Shown::LENGTH, &GameClientManager::OnServerConfigDataLoaded},
    {"SetPlayerInfo", Shown::LENGTH},
    {"setGoogleAdvertisingID", Shown::LENGTH, &GameClientManager::SetGoogleAdvertisingID},
    {"InstallReferrerReceived", Shown::LENGTH, &GameClientManager::InstallReferrerReceived},
    {"OnRegisterPushToken", Shown::LENGTH, &GameClientManager::OnRegisterPushToken},
    {"OnGoogleLoginComplete", Shown::LENGTH},
    {"GoogleWebLogin", Shown::LENGTH},
    {"FacebookWebLogin", Shown::LENGTH},
    {"ZMLWebLogin", Shown::LENGTH},
    {"AppleWebLogin", Shown::LENGTH},
    {"CancelWebLogin", Shown::ALL},
    {"GoogleReconnectRequired", Shown::LENGTH},
    {"AchievementResponse", Shown::ALL, nullptr, NO_PLATFORM_COMMS},
    {"HandleDeepLink", Shown::LENGTH},
    {"ObjectiveC_Post_openURL", Shown::ALL},
    {"AndroidImageIntent", Shown::LENGTH, &GameClientManager::AndroidImageIntent},
    {"iOSImageLoaded", Shown::LENGTH},
    {"OnMemoryWarning", Shown::BY_HANDLER, &GameClientManager::OnMemoryWarning},
    {"InfoLog", Shown::BY_HANDLER, &GameClientManager::InfoLog},
    {"ErrorLog", Shown::BY_HANDLER, &GameClientManager::ErrorLog},
    {"RemoteLog", Shown::BY_HANDLER, &GameClientManager::RemoteLog},
    {"OnGameCenterLogin", Shown::LENGTH},
    {"OnGameCenterDisabled", Shown::ALL},
    {"OnGameCenterFriendIDsRecieved", Shown::LENGTH, nullptr, NO_FRIENDS},
    {"SetBypassMaintenance", Shown::ALL},
    {"ExternalResponse", Shown::LENGTH, &GameClientManager::ExternalResponse},
    // clang-format on
};

GameClientManager::Handler& GameClientManager::On(Text operation) {
    static std::map<std::string, Handler, std::less<>> handlers;
    const auto found = handlers.find(operation);
    return found != handlers.end() ? found->second : handlers[std::string(operation)];
}

void GameClientManager::Receive(Text name, Text text) {
    const Operation* operation = std::ranges::find(OPERATIONS, name, &Operation::Name);
    if (operation == std::end(OPERATIONS)) return clientLog.Error("Nobody knows the phone's message ", name);
    if (operation->InLog == Shown::ALL) clientLog.Info(name, ": ", text);
    if (operation->InLog == Shown::LENGTH) clientLog.Info(name, " with ", text.size(), " bytes");
    if (operation->Handle) (this->*operation->Handle)(text);
    if (On(name)) On(name)(text);
    else if (!operation->ErrorIfUnhandled.empty()) clientLog.Error(operation->ErrorIfUnhandled);
}

void GameClientManager::OnFrame() {
    for (const auto& [operation, text] : Phone::TakeMessages()) {
        try {
            Receive(operation, text);
        } catch (const std::exception& error) {
            clientLog.Error("The phone's message can't be handled: ", operation, error);
        }
    }
    const bool wasVisible = std::exchange(mKeyboardVisible, Application::IsKeyboardVisible());
    if ((wasVisible && !mKeyboardVisible) || Input::Shared().WasKeyReleased(KeyCode::BACKSPACE))
        RequestImmersionUpdate();
}

void GameClientManager::RequestImmersionUpdate() {
    Phone::Invoke(PhoneClass::INTERFACE, "EngineRequestImmersionUpdate");
}

// ---- Messages that are handled here ----

void GameClientManager::OnServerConfigDataLoaded(Text text) { Config::Inst().InitServerConfigData(text); }

void GameClientManager::SetGoogleAdvertisingID(Text text) { DeviceInformation::Inst().SetTRACKING_IDS(text); }

void GameClientManager::InstallReferrerReceived(Text text) {
    Preferences::SetText(DeviceInformation::PLAYER_PREFS_INSTALL_REFERRER, text);
}

void GameClientManager::OnRegisterPushToken(Text text) { Config::Inst().PUSH_TOKEN = text; }

void GameClientManager::InfoLog(Text text) { clientLog.Info("[Plugin] ", text); }

void GameClientManager::ErrorLog(Text text) { clientLog.Error("[Plugin] ", text); }

void GameClientManager::RemoteLog(Text text) { clientLog.Remote("ERROR.Plugin", text); }

void GameClientManager::AndroidImageIntent(Text text) {
    if (mImageReceivers.empty()) return clientLog.Warn("AndroidImageIntent but nowhere to send it");
    for (const auto& receiver : std::exchange(mImageReceivers, {})) receiver->Process(text);
}

void GameClientManager::OnMemoryWarning(Text text) {
    DataManager::Inst().ClearCache();
    Template::ForgetUnused();
    clientLog.Warn("Warning - memory warning receive (count =", ++mMemWarnCount,
        ") - attempting garbage collection to recover: ", text);
}

// ---- Questions to the phone's app ----

std::string GameClientManager::AddExternalCall(ExternalCall call) {
    std::string id = ToText(++sUniqueExternalCallbackId);
    mPendingExternalCalls[id] = std::move(call);
    return id;
}

void GameClientManager::ExternalResponse(Text text) {
    Json reply;
    if (!ParseJson(text, reply) || !reply.is_object()) return;
    const auto call = mPendingExternalCalls.extract(ToText(ToValue(reply["responseid"])));
    if (call) call.mapped()(WriteJson(reply["response"]));
}

DESCRIBE(GameClientManager)

}  // namespace qd
