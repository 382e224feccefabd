#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

// What a player has had of things of which there are so many a week: "scrap.plates 3" in the fourth week.
struct ShopRecord {
    std::map<std::string, int> Had;
    std::string Listed;  // the category that they look at
    int Session = 0;
    void Fields(auto& use) { use("had", Had), use("listed", Listed), use("session", Session); }
};

struct GiftRecord {
    int Taken = 0;                     // of the first visits
    int64_t NextAt = 0, ParcelAt = 0;  // dates in milliseconds
    bool HasParcel = false;
    void Fields(auto& use) {
        use("taken", Taken), use("nextAt", NextAt), use("parcelAt", ParcelAt), use("hasParcel", HasParcel);
    }
};

// What is kept of a player among the people of the ring, with the player. Each service adds a record of its own here
// (see `Record.h`), so what was given and that it was given are always saved together.
struct SocialRecord {
    int64_t Since = 0;  // the date when they came first
    int64_t LastSeen = 0;
    int Medals = 0;
    ShopRecord Shop;
    GiftRecord Gifts;
    void Fields(auto& use) {
        use("since", Since), use("lastSeen", LastSeen), use("medals", Medals);
        use("shop", Shop), use("gifts", Gifts);
    }
};

// What all players share, with the world.
struct CommunityRecord {
    int64_t Begin = 0;           // midnight of the first day
    std::map<int, int> Members;  // captains who have changed their alliance, and where they are now
    void Fields(auto& use) { use("begin", Begin), use("members", Members); }
};

}  // namespace qd::server
