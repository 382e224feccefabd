#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"

namespace qd {

// Information about the device and this run, for reports and analytics. Main thread.
class Services {
public:
    static const std::string& CLIENT_SESSION_GUID();  // names this run; any thread

    static Ref<ValueMap> DeviceInfoDictionary();
    static Ref<ValueMap> SessionInfoDictionary();

    inline static std::string MobileCarrier = "N/A";
    inline static std::string NetworkType = "N/A";  // later "WIFI" or "notWIFI"

    // Values that only higher folders know, and that these folders supply. Until then the texts are empty.
    using Text = Slot<std::string()>;
    inline static Text DevicePlatform, PlayerLevel, SocialNetwork, TutorialState, GatewayConnection, CombatConnection,
        TrackingIds;
    inline static Slot<Ref<ValueMap>()> QualitySettings;

    static std::string UpTimeText(double seconds);  // "1.02:03:04.56": days, hours, minutes, seconds
};

}  // namespace qd
