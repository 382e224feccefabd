#pragma once
#include "QDProto/Enumerations.h"

namespace qd {

// The platform and the shop that the client reports to the servers. The servers have no values for Linux, so these are
// the ones of an Android device.
struct ClientProperties {
    static constexpr proto::DevicePlatform GetDevicePlatform() { return proto::DevicePlatform::android_device; }
    static constexpr proto::DistributionPlatform GetDistributionPlatform() {
        return proto::DistributionPlatform::google_play;
    }
};

}  // namespace qd
