#pragma once
#include <string_view>

namespace qd {

// Who gets what the social services say, without the words that name the service. The texts are valid during the call.
class IPelorixMessenger {
public:
    virtual ~IPelorixMessenger() = default;
    virtual void DispatchChat(std::string_view text) = 0;
    virtual void DispatchBProxy(std::string_view text) = 0;
    virtual void DispatchAlliance(std::string_view text) = 0;
    virtual void DispatchPrivateMessaging(std::string_view text) = 0;
    virtual void DispatchSocialFriends(std::string_view text) = 0;
    virtual void DispatchGameInfo(std::string_view text) = 0;
    virtual void DispatchOnlineStatus(std::string_view text) = 0;
};

}  // namespace qd
