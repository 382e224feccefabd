#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Value.h"

namespace qd {

// The ids by which advertisers recognise this device, and the advertising campaign that led the player to the game.
// Main thread.
class DeviceInformation : public Singleton<DeviceInformation> {
public:
    static constexpr std::string_view PLAYER_PREFS_INSTALL_REFERRER = "ref", UNSUPPORTED_STRING = "unsupported";

    DeviceInformation();
    // Returns a JSON object for the game's servers. It contains what the phone has reported, except for the ids for
    // advertisers. Empty before the phone has reported.
    std::string TRACKING_IDS() const;
    void SetTRACKING_IDS(std::string_view json);
    bool TrackingIdsReady() const { return mTrackingIdsReady; }
    // Processes the call once the ids are known. Only one call can wait: a later call, or null, replaces it.
    void ContinueOnTrackingIDsReady(Ref<Call> callback);
    void LogTrackingInformation() const;  // sends the event "install", with what advertisers need

    std::string IDFA() const { return TextOf("idfa"); }
    std::string IDFV() const { return TextOf("idfv"); }
    std::string GAID() const { return TextOf("gaid"); }
    std::string GameAndroidID() const { return TextOf("android_id"); }
    void SetGAID(std::string_view id) { Set("gaid", id); }
    void SetGameAndroidID(std::string_view id) { Set("android_id", id); }

    static std::string MACAddressWlan0();  // the address of the device's network card, or "unsupported"
private:
    std::string TextOf(std::string_view key) const;
    void Set(std::string_view key, Value value);
    void AddInstallReferrer();

    Ref<ValueMap> mDeviceInformation;  // null until the phone has reported
    bool mTrackingIdsReady = false;
    Ref<Call> mOnTrackingIdsReadyCallback;
};

}  // namespace qd
