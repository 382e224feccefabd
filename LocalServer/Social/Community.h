#pragma once
#include "LocalServer/Social/AllianceScores.h"
#include "LocalServer/Social/ComputerPlayers.h"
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

// What others can see of a human or computer player.
struct Profile {
    int Id = 0;  // 0: there is no such person
    std::string Name = {}, VipRank = {};
    int Level = 1, Home = 0, Medals = 0;
    std::string AllianceId = "0", AllianceTag = "0", AllianceName = {};
    bool IsOnline = false;
    int64_t LastSeen = 0;  // in milliseconds since 1970
};

// Prepare a name for a line that is sent to clients. `PlainName` writes dots in place of the characters that separate
// the line's values. `NameWithUnderscores` also writes underscores in place of blanks.
std::string PlainName(std::string_view name);
std::string NameWithUnderscores(std::string_view name);

// All computer players, and all services through which players deal with them and with each other. This class passes
// lines from clients to the right service, and runs the services when something is due. Used only on the network's
// thread.
class Community {
public:
    using MakeService = std::unique_ptr<SocialService> (*)(Community& community);
    Community(ServerCore& core, Battles& battles, Maps& maps, std::span<const MakeService> services);
    ~Community();
    [[nodiscard]] bool Load(const std::string& folder, std::string& problem);
    // Reads a document of the community's folder, such as "Chat". Null: it can't be read.
    Json Read(std::string_view name) const;
    void Clear();
    // Sets the calendar to this day and hour, and moves the date of each player's first visit with it.
    void SetDay(int day, double hour);

    // ---- For connections ----

    bool HandleLine(Player& player, std::string_view line);  // returns false if no service handles the line
    // Returns false if no service handles the order. It is then an order to the base itself.
    bool HandleOrder(Player& player, std::string_view line);
    enum class Connecting { FIRST_TIME, AGAIN };
    // Called each time a client shows the player's base. `AGAIN`: it has done so before on the same connection, and has
    // forgotten all earlier data.
    void OnConnected(Player& player, Connecting how = Connecting::FIRST_TIME);
    void OnDisconnected(Player& player);
    void OnPlayerAction(Player& player, const PlayerAction& action);
    void Rename(Player& player);
    void EndFight(Player& player, const Fight& fight, int outcome);
    // Updates everything outside of the base that a battle changes: medals, comments in the chat, points of events.
    void NoteFight(Player& player, const Fight& fight, const battle::Battle& battle, int captain);

    // ---- For services ----

    ServerCore& GetCore() const { return mCore; }
    Battles& GetBattles() const { return mBattles; }
    Maps& GetMaps() const { return mMaps; }
    const ComputerPlayers& GetComputerPlayers() const { return mPeople; }
    const Calendar& GetCalendar() const { return mCalendar; }
    Calendar& GetCalendar() { return mCalendar; }
    AllianceScores& GetAllianceScores() { return mAllianceScores; }
    const AllianceScores& GetAllianceScores() const { return mAllianceScores; }
    // The latest dates of an event. "hunt" is the player's last hunt, and "vote" is the vote on an alliance's leader
    // who is away. All other events are in the calendar.
    EventTime TimeOf(std::string_view event, const Player& player, int64_t now) const;
    bool IsOn(std::string_view event, const Player& player, int64_t now) const;
    int AllianceOf(int person) const;
    std::string_view TagOf(int alliance) const;  // empty: there is no such alliance
    Profile FindPerson(std::string_view idOrName, const Player& viewer) const;
    bool IsBusy(const Player& player) const;  // whether the player is in a battle or a lesson
    CommunityRecord& Record() const;          // call `SaveSoon` after a change
    void SaveSoon();
    void SaveSoon(Player& player);
    bool HasNeighbours() const;
    // A computer player has a base on every planet, so `planet` says which one is meant. 0: the viewer's own planet.
    Profile ProfileOf(int id, const Player& viewer, int planet = 0) const;
    // The player's place in the ranking by medals, among all human and computer players.
    int PlaceOf(const Player& player) const;
    bool IsOnline(const Player& player) const { return mConnections.contains(player.Id); }
    std::vector<Player*> OnlinePlayers() const;  // players whose client shows their base
    // Sends a line about chat, alliances or other players.
    void Tell(const Player& player, std::string_view line, ServerCore::Devices devices = ServerCore::Devices::ALL);
    // Sends lines about the base. News among these lines is also stored, and is sent again when the player signs in.
    void TellBase(Player& player, const std::string& lines);
    BaseChange Change(Player& player) const;
    void TellBase(Player& player, const BaseChange& base);
    void RunDueWorkSoon();  // call this when a change may have made new work due
    int64_t RunDueWork();   // returns the date of the next work
    template <class Service> Service& Get() {
        for (const auto& service : mServices)
            if (auto* found = dynamic_cast<Service*>(service.get())) return *found;
        throw std::logic_error("there is no such service");
    }

    std::function<void(const Player& player, std::string_view line)> OnLineSent;  // for tests without connections
private:
    ServerCore& mCore;
    Battles& mBattles;
    Maps& mMaps;
    std::string mFolder;
    ComputerPlayers mPeople;
    Calendar mCalendar;
    AllianceScores mAllianceScores{*this};
    std::vector<std::unique_ptr<SocialService>> mServices;
    Alliances* mAlliances = nullptr;
    std::map<int, int> mConnections;  // for each player, the number of connections that show the base
    NetworkTimer mNext;
};

}  // namespace qd::server
