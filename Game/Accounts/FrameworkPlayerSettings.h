#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/JsonForward.h"
#include <memory>
#include <optional>

namespace qd {

struct FrameworkResponse;

// The player's settings that the account services keep: their e-mail address, and which notifications they want.
// Settings that this client doesn't know are sent back unchanged. The settings are loaded once in a session; until then
// all are off. Main thread.
class FrameworkPlayerSettings : public Disposable {
public:
    static constexpr std::string_view NEWS = "news", MOBILE_NOTIF = "mobilenotif",
                                      MOBILE_NOTIF_OPT_IN_PROMPTED = "mobilenotif_optin_prompted", COMBAT = "combat",
                                      BUILDING = "building", RESOURCES = "resources";

    // Reads a flag as the services write it: true, "TRUE" or 1. No value for what is neither a text nor a number.
    static std::optional<bool> ReadFlag(const Json& value);

    FrameworkPlayerSettings();
    ~FrameworkPlayerSettings() override;
    void SendFrameworkPlayerSettingsRequest();
    bool IsLoaded() const { return mDocument != nullptr; }

    std::string Email() const;
    void SetEmail(std::string_view email);
    // `name` is one of the constants above, or the name of a dialog's switch.
    bool GetBoolSetting(std::string_view name, bool orElse = false) const;
    void SetBoolSetting(std::string_view name, bool value);
    void SaveFrameworkPlayerSettings();  // call it after a dialog's last change

    Event<> OnLoaded;  // also raised when the server has refused a change
private:
    static constexpr Logger log = Log::GetLoggerForClass<FrameworkPlayerSettings>();
    void OnFrameworkPlayerSettings(const FrameworkResponse& response);
    void OnFrameworkPlayerSettingsSaved(const FrameworkResponse& response);
    std::unique_ptr<Json> mDocument;
};

}  // namespace qd
