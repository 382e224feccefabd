#pragma once
#include <string_view>

namespace qd {

// Sends changed settings to the server.
class IClientSettingsComms {
public:
    virtual ~IClientSettingsComms() = default;
    virtual void ChangeClientSetting(std::string_view key, std::string_view value) = 0;
};

}  // namespace qd
