#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Every other week, a finished ship is for sale. It costs less than building it, and the player gets it at once. Only
// ships that the player could build are offered. `Community/Store.json` contains the dates.
class ShipSales : public SocialService {
public:
    explicit ShipSales(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
private:
    struct Time {
        int64_t Begin = 0, End = 0;
        bool IsOn(int64_t now) const { return now >= Begin && now < End; }
    };
    void Load();
    // When the present sale begins and ends; if there is none, the times of the next one.
    Time TimeAt(int64_t now) const;
    Amounts PriceOf(const BaseChange& base, std::string_view sale) const;
    // The best ship on sale that the player could build; empty: none.
    std::string BestFor(const BaseChange& base) const;
    void Update(Player& player, int64_t now);

    std::vector<std::string> mSales;
    int mFromDay = 1, mEveryDays = 1, mOff = 0;
    double mHour = 0, mHours = 0;
};

}  // namespace qd::server
