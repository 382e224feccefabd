#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"

namespace qd {

// Information about the device and the player, for error reports and analytics. Main thread.
class Services {
public:
    static const std::string& CLIENT_SESSION_GUID();  // a new id for each run of the client; any thread may call this

    static Ref<ValueMap> DeviceInfoDictionary();
    static Ref<ValueMap> SessionInfoDictionary();

    inline static std::string MobileCarrier = "N/A";
    inline static std::string NetworkType = "N/A";  // "WIFI" or "notWIFI" once it is known

    // Set by classes in `Game`; until then the texts are empty.
    using Text = Slot<std::string()>;
    inline static Text DevicePlatform, PlayerLevel, SocialNetwork, TutorialState, GatewayConnection, CombatConnection,
        TrackingIds;
    inline static Slot<Ref<ValueMap>()> QualitySettings;

    // such as "1.02:03:04.56", which is 1 day, 2 hours, 3 minutes and 4.56 seconds
    static std::string UpTimeText(double seconds);
};

}  // namespace qd
