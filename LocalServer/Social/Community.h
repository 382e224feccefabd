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

// What others can learn about a player or captain.
struct Profile {
    int Id = 0;  // 0: there is no such person
    std::string Name = {}, VipRank = {};
    int Level = 1, Home = 0, Medals = 0;
    std::string AllianceId = "0", AllianceTag = "0", AllianceName = {};
    bool IsOnline = false;
    int64_t LastSeen = 0;  // a date in milliseconds
};

// Prepares a name or another text as a part of a line: characters that separate parts become dots. `WordOf` also turns
// blanks into underscores, for lines that are split at blanks.
std::string PlainName(std::string_view name);
std::string WordOf(std::string_view name);

// The captains of the ring, and all services by which players deal with them and with each other. It passes clients'
// lines to the right service, and runs the services when something is due. While `ServerOptions::HasNeighbours` is off,
// captains neither speak nor ask for anything, but players can still do so. Network's thread.
class Community {
public:
    using MakeService = std::unique_ptr<SocialService> (*)(Community& community);
    Community(ServerCore& core, Battles& battles, Maps& maps, std::span<const MakeService> services);
    ~Community();
    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    // A document of the community's folder, such as "Chat"; null if it can't be read.
    Json Read(std::string_view name) const;
    void Clear();  // ends all services
    // Makes this the present time of the calendar; all days before it count as past.
    void SetDay(int day, double hour);

    // ---- For connections ----

    bool HandleLine(Player& player, std::string_view line);   // returns false if no service handles the line
    bool HandleOrder(Player& player, std::string_view line);  // returns false if the order is for the base itself
    enum class Connecting { FIRST_TIME, AGAIN };
    // Called once for each connection that shows the base. `AGAIN` if the client has lost what it was told.
    void OnConnected(Player& player, Connecting how = Connecting::FIRST_TIME);
    void OnDisconnected(Player& player);
    void OnDeed(Player& player, const Deed& deed);
    void Rename(Player& player);  // updates the name wherever clients show it
    void EndFight(Player& player, const Fight& fight, int outcome);
    // Applies what a battle means for others: medals, comments in the chat, points of events.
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
    // The time of "table", "war", "campaign", "hunt" or "vote", if that event is open to the player.
    EventTime TimeOf(std::string_view event, const Player& player, int64_t now) const;
    bool IsOn(std::string_view event, const Player& player, int64_t now) const;
    int AllianceOf(int person) const;
    std::string_view TagOf(int alliance) const;  // empty: there is no such alliance
    Profile FindPerson(std::string_view idOrName, const Player& viewer) const;
    bool IsBusy(const Player& player) const;  // the player is in a battle or a lesson
    CommunityRecord& Record() const;          // call `SaveSoon` after changing it
    void SaveSoon();
    void SaveSoon(Player& player);
    bool HasNeighbours() const;
    // Captains live on each planet, so `planet` says which one is meant; 0: the viewer's own.
    Profile ProfileOf(int id, const Player& viewer, int planet = 0) const;
    int PlaceOf(const Player& player) const;  // the place in the ranking by medals, among all captains and players
    bool IsOnline(const Player& player) const { return mConnections.contains(player.Id); }
    std::vector<Player*> OnlinePlayers() const;  // players whose client shows their base
    // Sends a line on the social channel.
    void Tell(const Player& player, std::string_view line, ServerCore::Devices devices = ServerCore::Devices::ALL);
    void TellBase(Player& player, const std::string& lines);  // sends lines of the base, and saves the news among them
    BaseChange Change(Player& player) const;
    void TellBase(Player& player, const BaseChange& base);  // does nothing if nothing has changed
    void RunDueWorkSoon();                                  // call this when something new may be due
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
    std::map<int, int> mConnections;  // for each player's ID, how many connections show the base
    Deadline mNext;
};

}  // namespace qd::server
