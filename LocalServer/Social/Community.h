#pragma once
#include "LocalServer/Social/AllianceScores.h"
#include "LocalServer/Social/People.h"
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/ServerCore.h"
#include "Platform/Net/Network.h"
#include <functional>
#include <set>

namespace qd::battle {
class Battle;
}

namespace qd::server {

class Alliances;
class BaseChange;
class Battles;
class Maps;

// What others may know of somebody, player or captain.
struct Profile {
    int Id = 0;  // 0: nobody
    std::string Name = {}, VipRank = {};
    int Level = 1, Home = 0, Medals = 0;
    std::string AllianceId = "0", AllianceTag = "0", AllianceName = {};
    bool IsOnline = false;
    int64_t LastSeen = 0;  // a date in milliseconds
};

// A name or another text as a part of a line: signs that separate such parts become dots. `WordOf` also makes blanks
// underscores, for lines that are split at blanks.
std::string PlainName(std::string_view name);
std::string WordOf(std::string_view name);

// The people of the ring and what players have to do with them. It brings what clients say to the service that it is
// for, and wakes the services when something is due. While `ServerOptions::HasNeighbours` is off, captains neither
// speak nor ask for anything; players among themselves still can. Network's thread.
class Community {
public:
    using MakeService = std::unique_ptr<SocialService> (*)(Community& community);
    Community(ServerCore& core, Battles& battles, Maps& maps, std::span<const MakeService> services);
    ~Community();
    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    Json Read(std::string_view name) const;  // a document of its folder: "Chat"; null when it can't be read
    void Clear();                            // nothing happens any more
    void SetDay(int day, double hour);       // it is that time now; the days before have passed

    // ---- For connections ----

    bool HandleLine(Player& player, std::string_view line);   // false: it is for none of the services
    bool HandleOrder(Player& player, std::string_view line);  // false: it is the base's own order
    enum class Connecting { FIRST_TIME, AGAIN };
    // Once for each connection that shows the base; `AGAIN` if the client has forgotten what it was told.
    void OnConnected(Player& player, Connecting how = Connecting::FIRST_TIME);
    void OnDisconnected(Player& player);
    void OnDeed(Player& player, const Deed& deed);
    void Rename(Player& player);  // whoever sees the name somewhere reads the new one
    void EndFight(Player& player, const Fight& fight, int outcome);
    // What a battle brings among the people of the ring: medals, a word in the chat, points of events.
    void NoteFight(Player& player, const Fight& fight, const battle::Battle& battle, int captain);

    // ---- For services ----

    ServerCore& GetCore() const { return mCore; }
    Battles& GetBattles() const { return mBattles; }
    Maps& GetMaps() const { return mMaps; }
    const People& GetPeople() const { return mPeople; }
    const Calendar& GetCalendar() const { return mCalendar; }
    Calendar& GetCalendar() { return mCalendar; }
    AllianceScores& GetAllianceScores() { return mAllianceScores; }
    const AllianceScores& GetAllianceScores() const { return mAllianceScores; }
    // "table", "war", "campaign", "hunt" or "vote", as far as it is for that player
    EventTime TimeOf(std::string_view event, const Player& player, int64_t now) const;
    bool IsOn(std::string_view event, const Player& player, int64_t now) const;
    int AllianceOf(int person) const;
    std::string_view TagOf(int alliance) const;  // empty: there is none
    Profile FindPerson(std::string_view idOrName, const Player& viewer) const;
    bool IsBusy(const Player& player) const;  // in a battle or a lesson
    CommunityRecord& Record() const;          // whoever changes it says so by `SaveSoon`
    void SaveSoon();
    void SaveSoon(Player& player);
    bool HasNeighbours() const;
    // Captains live round each planet; 0: that of the viewer.
    Profile ProfileOf(int id, const Player& viewer, int planet = 0) const;
    int PlaceOf(const Player& player) const;  // by medals, among all captains and players
    bool IsOnline(const Player& player) const { return mConnections.contains(player.Id); }
    std::vector<Player*> OnlinePlayers() const;  // who sees their base
    // on the social channel
    void Tell(const Player& player, std::string_view line, ServerCore::Devices devices = ServerCore::Devices::ALL);
    void TellBase(Player& player, const std::string& lines);  // lines of the base, and news of it
    BaseChange Change(Player& player) const;
    void TellBase(Player& player, const BaseChange& base);  // if anything has changed
    void RunDueWorkSoon();                                  // something new may be due
    void RunDueWork();
    template <class Service> Service& Get() {
        for (const auto& service : mServices)
            if (auto* found = dynamic_cast<Service*>(service.get())) return *found;
        throw std::logic_error("there is no such service");
    }

    std::function<void(const Player& player, std::string_view line)> OnTold;  // for tests that have no connection
private:
    ServerCore& mCore;
    Battles& mBattles;
    Maps& mMaps;
    std::string mFolder;
    People mPeople;
    Calendar mCalendar;
    AllianceScores mAllianceScores{*this};
    std::vector<std::unique_ptr<SocialService>> mServices;
    Alliances* mAlliances = nullptr;  // one of `mServices`
    std::map<int, int> mConnections;  // how many connections see the base, by players' ids
    Deadline mNext;
};

}  // namespace qd::server
