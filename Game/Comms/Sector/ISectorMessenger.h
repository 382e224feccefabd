#pragma once
#include <span>
#include <string_view>

namespace qd {

// Who gets what the maps' servers say: a line, whole and as tokens. The texts are valid during the call.
class ISectorMessenger {
public:
    virtual ~ISectorMessenger() = default;
    virtual void DispatchMeta(std::string_view line, std::span<const std::string_view> tokens, int mapId) = 0;
};

}  // namespace qd
