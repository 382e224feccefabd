#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"

namespace qd {

FrameworkPlayerSettings::FrameworkPlayerSettings() { doors::Accounts::PlayerSettings.SetObject(this); }

FrameworkPlayerSettings::~FrameworkPlayerSettings() = default;

// ---- Loading and saving ----

void FrameworkPlayerSettings::SendFrameworkPlayerSettingsRequest() {
    log.Info("Requesting framework player settings");
    if (FrameworkGatewayConnection* comms = doors::Session::FrameworkComms())
        comms->GetSettings(FrameworkCall::Make<&FrameworkPlayerSettings::OnFrameworkPlayerSettings>(this));
}

// The answer contains the player's e-mail address, so only the length of the answer is logged.
void FrameworkPlayerSettings::OnFrameworkPlayerSettings(const FrameworkResponse& response) {
    log.Info("Received player settings response. Success: ", response.Successful, ", Bytes: ", response.Data.size());
    auto document = std::make_unique<Json>();
    const bool isRead = response.Successful && ParseJson(response.Data, *document) && document->is_object()
        && (!document->contains("settings") || (*document)["settings"].is_object());
    mDocument = isRead ? std::move(document) : nullptr;
    if (!isRead)
        log.Remote("ERROR.OnFrameworkPlayerSettings",
            "Failed receiving player settings.  Success: ", response.Successful, "  Bytes: ", response.Data.size());
    OnLoaded.Raise();
}

void FrameworkPlayerSettings::SaveFrameworkPlayerSettings() {
    FrameworkGatewayConnection* comms = doors::Session::FrameworkComms();
    if (!mDocument || !comms) return;
    log.Info("Saving framework player settings");
    comms->SetSettings(
        WriteJson(*mDocument), FrameworkCall::Make<&FrameworkPlayerSettings::OnFrameworkPlayerSettingsSaved>(this));
}

static void ShowRefusal() {
    doors::Popups::ShowOutcome(
        {.Tag = "SETTINGS_REFUSED", .Title = "[/s.settings_notices]", .Message = "[/s.settings_refused]"});
}

void FrameworkPlayerSettings::OnFrameworkPlayerSettingsSaved(const FrameworkResponse& response) {
    log.Info("Player setting save response. Success: ", response.Successful);
    if (response.Successful) return;
    ShowRefusal();
    SendFrameworkPlayerSettingsRequest();  // loads the settings again, since the change wasn't saved
    log.Remote("WARN.RootView.OnFrameworkPlayerSettingsSaved",
        "Failed to save player settings.  Bytes: ", response.Data.size());
}

// ---- Values ----

std::string FrameworkPlayerSettings::Email() const {
    const auto email = mDocument ? mDocument->find("email") : Json::iterator();
    return mDocument && email != mDocument->end() && email->is_string() ? email->get<std::string>() : std::string();
}

void FrameworkPlayerSettings::SetEmail(std::string_view email) {
    if (mDocument) (*mDocument)["email"] = email;
}

std::optional<bool> FrameworkPlayerSettings::ReadFlag(const Json& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_string()) return EqualIgnoringCase(value.get_ref<const std::string&>(), "true");
    if (value.is_number()) return std::trunc(value.get<double>()) == 1;
    return {};
}

bool FrameworkPlayerSettings::GetBoolSetting(std::string_view name, bool orElse) const {
    if (!mDocument || !mDocument->contains("settings")) return orElse;
    const Json& settings = (*mDocument)["settings"];
    const auto value = settings.find(name);
    if (value == settings.end()) return orElse;
    if (const std::optional<bool> isOn = ReadFlag(*value)) return *isOn;
    log.Error("Unknown value type for setting '", name, "'. Type received: ", value->type_name());
    return orElse;
}

void FrameworkPlayerSettings::SetBoolSetting(std::string_view name, bool value) {
    if (mDocument) (*mDocument)["settings"][std::string(name)] = value;
}

}  // namespace qd
