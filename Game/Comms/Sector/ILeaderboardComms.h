#pragma once
#include <string_view>

namespace qd {

class ILeaderboardComms {
public:
    virtual ~ILeaderboardComms() = default;
    virtual void RequestLeaderBoard(int mapId, std::string_view query) = 0;
};

}  // namespace qd
