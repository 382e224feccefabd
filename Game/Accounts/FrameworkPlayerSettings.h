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

    // Returns true for true, "TRUE" and 1, which all occur in the services' answers. Returns nothing if the value is a
    // list or an object.
    static std::optional<bool> ReadFlag(const Json& value);

    FrameworkPlayerSettings();
    ~FrameworkPlayerSettings() override;
    void SendFrameworkPlayerSettingsRequest();
    bool IsLoaded() const { return mDocument != nullptr; }

    std::string Email() const;
    void SetEmail(std::string_view email);
    // `name` is one of the constants above, or the key of a switch in the settings dialog.
    bool GetBoolSetting(std::string_view name, bool orElse = false) const;
    void SetBoolSetting(std::string_view name, bool value);
    void SaveFrameworkPlayerSettings();  // sends all settings to the account services

    Event<> OnLoaded;  // the settings have arrived; they are also loaded again after the server has refused a change
private:
    static constexpr Logger log = Log::GetLoggerForClass<FrameworkPlayerSettings>();
    void OnFrameworkPlayerSettings(const FrameworkResponse& response);
    void OnFrameworkPlayerSettingsSaved(const FrameworkResponse& response);
    std::unique_ptr<Json> mDocument;
};

}  // namespace qd
