#pragma once
#include "QDProto/Enumerations.h"

namespace qd {

// What this client tells the servers it is: they know no other device that it could be.
struct ClientProperties {
    static constexpr proto::DevicePlatform GetDevicePlatform() { return proto::DevicePlatform::android_device; }
    static constexpr proto::DistributionPlatform GetDistributionPlatform() {
        return proto::DistributionPlatform::google_play;
    }
};

}  // namespace qd
