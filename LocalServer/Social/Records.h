#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

// What is kept of a player among the people of the ring, with the player. Each service adds a record of its own here
// (see `Record.h`), so what was given and that it was given are always saved together.
struct SocialRecord {
    int64_t Since = 0;  // the date when they came first
    int64_t LastSeen = 0;
    int Medals = 0;
    void Fields(auto& use) { use("since", Since), use("lastSeen", LastSeen), use("medals", Medals); }
};

// What all players share, with the world.
struct CommunityRecord {
    int64_t Begin = 0;           // midnight of the first day
    std::map<int, int> Members;  // captains who have changed their alliance, and where they are now
    void Fields(auto& use) { use("begin", Begin), use("members", Members); }
};

}  // namespace qd::server
