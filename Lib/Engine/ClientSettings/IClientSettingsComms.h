#pragma once
#include <string_view>

namespace qd {

class IClientSettingsComms {
public:
    virtual ~IClientSettingsComms() = default;
    virtual void ChangeClientSetting(std::string_view key, std::string_view value) = 0;
};

}  // namespace qd
