#pragma once
#include "QDProto/Enumerations.h"

namespace qd {

// What the client says about its platform and its app shop when it signs in. It says that it is an Android device, as
// the servers have no values for Linux.
struct ClientProperties {
    static constexpr proto::DevicePlatform GetDevicePlatform() { return proto::DevicePlatform::android_device; }
    static constexpr proto::DistributionPlatform GetDistributionPlatform() {
        return proto::DistributionPlatform::google_play;
    }
};

}  // namespace qd
