#pragma once
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// The campaign of the month. The player has to light a number of dark bases, at most one a day. To light a base, the
// player must win several battles within a time limit; this is called a run. The server sends clients an object for the
// campaign, and another one for the present or last run.
class Campaigns : public SocialService {
public:
    explicit Campaigns(Community& community) : SocialService(community, {"otlc"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void EndFight(Player& player, const Fight& fight, int outcome) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
private:
    using Prizes = std::vector<std::pair<std::string, int>>;

    struct Run {
        std::string Theme = {};
        Prizes Brings = {};
    };

    struct Rules {
        std::string Theme = {}, Needs = {};  // `Needs`: the building without which a player can't play the campaign
        // In milliseconds. `Announced`: the time from the campaign's announcement to its start. `Lasts`: the time limit
        // of a run.
        int64_t Announced = 0, Lasts = 0;
        std::vector<Run> Runs = {};
        // For each level of the bridge: the enemies of each run, in the order of the battles.
        std::map<int, std::vector<std::vector<std::string>>> Targets = {};
    };

    struct Order {
        std::string_view Word;
        const char* (Campaigns::*Run)(Player& player, BaseChange& base, BaseObject& object, const Words& words);
    };
    static const Order CAMPAIGN_ORDERS[], RUN_ORDERS[];

    const Rules& GetRules();
    EventDates DatesAt(int64_t now);
    const std::vector<std::vector<std::string>>& TargetsFor(const BaseChange& base);

    void Update(Player& player, BaseChange& base, int64_t now);
    void Describe(const BaseChange& base, BaseObject& campaign, const EventDates& dates);
    void UpdateRequirements(BaseChange& base, BaseObject& campaign);
    void TellTargets(BaseChange& base, BaseObject& campaign);
    void TellNeeds(BaseChange& base, BaseObject& campaign);
    static void TellTimes(BaseChange& base, int64_t now);
    static void EndRun(BaseChange& base, BaseObject& run);
    Amounts Reward(Player& player, BaseChange& base, BaseObject& run);
    Amounts GivePrizes(BaseChange& base, int index);

    const char* Start(Player& player, BaseChange& base, BaseObject& campaign, const Words&);
    const char* GiveUp(Player& player, BaseChange& base, BaseObject& campaign, const Words&);
    template <const char* KEY> const char* Mark(Player&, BaseChange& base, BaseObject& campaign, const Words&) {
        return base.Set(campaign, KEY, 1), nullptr;
    }
    const char* Launch(Player& player, BaseChange& base, BaseObject& run, const Words& words);
    const char* TellResult(Player&, BaseChange& base, BaseObject& run, const Words&);
    const char* ForgetResult(Player&, BaseChange& base, BaseObject& run, const Words&);
    Rules mRules;
};

}  // namespace qd::server
