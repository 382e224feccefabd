#pragma once
#include <span>
#include <string_view>

namespace qd {

// Who gets what the base server says. The texts are valid during the call.
class IBaseMessenger {
public:
    virtual ~IBaseMessenger() = default;
    // One line. A token whose `data()` is null stands for a text that the server never explained.
    virtual void DispatchBase(std::span<const std::string_view> tokens) = 0;
    virtual void DispatchPrivateMessaging(std::string_view line) = 0;
    virtual void DispatchSocialFriends(std::string_view line) = 0;
};

}  // namespace qd
