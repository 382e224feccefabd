#pragma once
#include "QDProto/Enumerations.h"

namespace qd {

// The device and the shop that the client names to the servers, which know none for Linux.
struct ClientProperties {
    static constexpr proto::DevicePlatform GetDevicePlatform() { return proto::DevicePlatform::android_device; }
    static constexpr proto::DistributionPlatform GetDistributionPlatform() {
        return proto::DistributionPlatform::google_play;
    }
};

}  // namespace qd
