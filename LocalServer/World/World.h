#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/Records.h"
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/MonotonicDate.h"
#include "Platform/Base/Value.h"
#include <array>
#include <functional>
#include <future>
#include <list>
#include <map>
#include <memory>
#include <set>
#include <vector>

namespace qd::server {

// Named values in the order in which clients get them. The kind of a value is its kind on the wire.
using Properties = std::vector<std::pair<std::string, Value>>;

// What is saved names its fields once, in `Fields` (see `Record.h`): a new value of a base, or of anything else here,
// is its declaration and one `use` at the end of that list. Earlier files don't have it, so it keeps the value that it
// begins with.

// What an object is busy with.
struct Activity {
    // What happens to asteroids: they are mined, or used up.
    static constexpr std::string_view MINED = "mined", USED_UP = "empty";
    static constexpr std::string_view BLITZ = "blitz";  // clients are told the seconds that remain
    std::string Tag;                                    // "upgrade"; empty: nothing
    // Whether this is real work, not a mere timer.
    bool IsWork() const { return !Tag.empty() && Tag != MINED && Tag != USED_UP && Tag != BLITZ; }
    double Seconds = 0;
    int64_t End = 0;  // the date in milliseconds
    // What the work is about, where the object alone doesn't say it: a type or an object's id.
    std::string About = {};
    Amounts Paid = {};  // given back when the work is cancelled
    HelpRequest Help = {};
    bool operator==(const Activity&) const = default;
    void Fields(auto& use) {
        use("tag", Tag), use("seconds", Seconds), use("end", End), use("about", About), use("paid", Paid);
        use("help", Help);
    }
};

struct BaseObject {
    int Id = 0;
    std::string Type = {};
    std::vector<int> At = {};  // its place on the base's grid, or nothing
    Properties Values = {};
    std::vector<int> Fitted = {};  // the objects in its slots
    Activity Work = {};
    std::vector<std::string> Slots = {};  // names of the slots; a fleet's are numbers
    int Rotation = 0;
    int64_t Since = 0;                            // the date since when a mine gathers
    int64_t Stopped = 0;                          // the date since when it stands still for lack of power
    bool IsToPlace = false;                       // a new module that waits for its place
    int DraftOf = 0;                              // the object from which this design, or part of one, was made
    int Device = 0;                               // the player's device on which it was made
    bool IsKept() const { return DraftOf == 0; }  // designs aren't saved
    void Fields(auto& use) {
        use.Must("id", Id), use.Must("type", Type), use.Rare("at", At), use.Rare("props", Values);
        use.Rare("fitted", Fitted), use.Rare("slots", Slots), use.Rare("work", Work), use.Rare("rotation", Rotation);
        use.Rare("since", Since), use.Rare("stopped", Stopped), use.Rare("toPlace", IsToPlace);
    }
};

// A battle of a fleet with one of the enemies. It is kept until it is over.
struct Fight {
    int Fleet = 0;  // 0: the enemy attacks the base
    std::string Enemy = {};
    uint32_t Seed = 0;
    int BattleId = 0;        // 0: it hasn't begun yet. A battle begins anew after the server was started again
    std::string Whose = {};  // if a captain's base is attacked: the captain's name,
    int Captain = 0;         // and the captain's id
    bool IsLed = false;      // the player has given an order in it
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("enemy", Enemy), use.Must("seed", Seed), use("whose", Whose);
        use("captain", Captain);
    }
};

// One of the player's fleets that is out. Its way has dates, so it flies on while the server is down.
struct Voyage {
    int Fleet = 0;
    int Map = 0;  // 0: it is about to leave the base
    Flight Course = {};
    int WarpsTo = 0;  // the map at which it arrives at the end of its way; 0: it stays on this one
    // its order, such as "a,101:10002", and one that the player has given in the base since
    std::string Order = {}, Wish = {};
    // the fleet that leads this one in a battle, and the id of their opponent
    int Battle = 0, Against = 0;
    int64_t SafeUntil = 0;                  // no enemy hunts it before that date
    bool IsStaying = false;                 // it has done its order, and waits for the next one
    std::map<std::string, int> Cargo = {};  // the resources that it has mined
    bool IsDigging = false;
    bool IsJump = false;     // it jumps there, and doesn't fly through a gate
    int64_t JumpsAgain = 0;  // the fleet can't jump again before that date
    int AimMap = 0;          // where it will meet whom it follows, as far as that is known
    Vector2 Aim = {};
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("map", Map), use.Must("way", Course), use.Must("begin", Course.Begin);
        use.Must("end", Course.End), use("warpsTo", WarpsTo), use("order", Order), use("wish", Wish);
        use("battle", Battle), use("against", Against), use("safeUntil", SafeUntil), use("stays", IsStaying);
        use("cargo", Cargo), use("digs", IsDigging), use.Rare("isJump", IsJump);
        use.Rare("jumpsAgain", JumpsAgain);
    }
};

// Dates of a hunt: victories count from the first to the second, and prizes can be taken until the third.
struct HuntTime {
    int64_t Begin = 0, End = 0, Closes = 0;
    void Fields(auto& use) { use("begin", Begin), use("end", End), use("closes", Closes); }
};

// How far an event has come that grows with victories in a sector.
struct Unrest {
    int Phase = 0, Victories = 0;  // in this phase
    int64_t End = 0;               // when the phase ends; the first one doesn't
    void Fields(auto& use) { use("phase", Phase), use("victories", Victories), use("end", End); }
};

// What the player has done since midnight, by the goals of daily missions. A later day clears it, an earlier one (a
// clock that was set back) doesn't.
struct Today {
    static constexpr int64_t LENGTH = 24 * 3'600'000;  // milliseconds
    int64_t Day = 0;                                   // since 1970
    std::map<std::string, int, std::less<>> Done = {};
    int64_t End() const { return (Day + 1) * LENGTH; }  // the date in milliseconds
    void Fields(auto& use) { use("day", Day), use("done", Done); }
};

// Where a base stands on its planet's map, and how large that is.
struct HomePlace {
    std::array<int, 2> At{}, Size{};
    std::string Look = {};
    void Fields(auto& use) { use.Must("at", At), use.Must("size", Size), use.Must("look", Look); }
};

// A player's base. A new player begins with a copy of the world's.
struct Base {
    HomePlace Home;
    int PowerDistance = 0;
    std::list<BaseObject> Objects;  // a list, so that references outlast changes
    int NextId = 100;               // ids aren't used again: clients may still know them
    int64_t NextRaid = 0;           // the date in milliseconds; 0: there are no guns yet
    int RaidWave = 0;               // which raiders come next
    bool IsRaidSeen = true;         // the player was there since the last raid: until then no other comes
    int Device = 0;                 // the player's device whose order is being handled
    HuntTime Hunted;                // the last hunt that the player was told of
    Unrest Stirred;
    qd::server::Today Today;
    std::vector<Fight> Fights;
    std::list<Voyage> Voyages;                         // a list, so that references outlast changes
    std::vector<std::pair<int, std::string>> Reports;  // of the last battles, by the object that shows each
    // By type: values that clients show, such as how many the player has.
    std::vector<std::pair<std::string, Properties>> Types;

    void Fields(auto& use) {
        use.Must("home", Home), use.Must("powerDistance", PowerDistance), use.Must("objects", Objects);
        use("nextId", NextId), use("nextRaid", NextRaid), use("raidWave", RaidWave), use("isRaidSeen", IsRaidSeen);
        use("hunted", Hunted), use("stirred", Stirred), use("today", Today), use("fights", Fights);
        use("voyages", Voyages), use("reports", Reports), use.Must("types", Types);
    }

    BaseObject* Find(std::string_view type);
    BaseObject* Find(int id);
    const BaseObject* Find(std::string_view type) const { return const_cast<Base*>(this)->Find(type); }
    const BaseObject* Find(int id) const { return const_cast<Base*>(this)->Find(id); }
    Voyage* FindVoyage(int fleet);  // null: it is at home
    const Voyage* FindVoyage(int fleet) const { return const_cast<Base*>(this)->FindVoyage(fleet); }
};

struct Player {
    int Id = 0;
    int HomePlanet = 0;
    int64_t InstallTime = 0;  // in seconds
    // digests by `World::DigestCredential`: the world can't read the credentials themselves
    std::vector<std::string> Credentials;
    std::set<std::string> Networks;  // whose sign-ins lead here, such as "stm"
    // JSON
    std::string AccountSettings = R"({"email":"","settings":{"mobilenotif_optin_prompted":true}})",
                ClientSettings = "{}";
    qd::server::Base Base;
    int InvitedBy = 0;                   // a player's id
    std::vector<std::string> News = {};  // the last "vp" lines: news that clients must receive
    SocialRecord Social = {};
    bool IsSaved = false;  // false: the player has changed since the last save
    int64_t NextEnd = 0;   // when the next work in the base ends; 0: not looked up yet
    void Fields(auto& use) {
        use.Must("id", Id), use.Must("home", HomePlanet), use.Must("installed", InstallTime);
        use.Must("credentials", Credentials), use.Must("accountSettings", AccountSettings);
        use.Must("clientSettings", ClientSettings), use.Must("base", Base), use("invitedBy", InvitedBy);
        use("news", News), use("social", Social), use.Rare("networks", Networks);
    }
};

// For how many more seconds the bought hours without raids go on; 0 or less: there are none. They end early when the
// player attacks a captain.
int SecondsWithoutRaids(const Player& player);

// Everything that outlives a connection, and the file that keeps it. For one thread.
class World {
public:
    static constexpr size_t MAX_PLAYERS = 500;

    // False when the world can't be used. What players have done is read from `progress`, if there is such a file. What
    // is damaged there comes from the copy before it, "….before", and the damaged file is renamed. If the file is there
    // but can't be opened, the world can't be used, so that nothing replaces the file.
    [[nodiscard]] bool Load(const std::string& world, const std::string& progress, std::string& problem);
    std::string Damage;              // what players are to know of the files that were read; empty: all is well
    MonotonicDate::Moment LastDate;  // the date at which the world was last saved
    // Moves the ends of work that lie further ahead than it can last: a save without a date may come from a clock that
    // was wrong.
    void CorrectDates();
    // Notes what has changed, for some two milliseconds at a time: false as long as there is more, or the file is still
    // being written. Then a thread of its own adds the changes to the file, or writes a new file in its place.
    [[nodiscard]] bool Save();
    void FinishSaving();                                     // waits until the file is written
    const std::string& Problem() const { return mProblem; }  // why the last save failed; known once it is finished
    bool IsWriting() const;
    std::function<void()> OnWritten;                    // called by the writing thread at its very end
    bool IsKept() const { return !mProgress.empty(); }  // false: nothing is saved

    Player* Find(std::string_view kind, std::string_view credential);
    Player* Find(int id);
    Base& Starter() { return mStarter; }                              // what new players begin with
    Player* Add(std::string_view kind, std::string_view credential);  // null when there is no room
    // From now on this credential leads to the player, and to nobody else.
    void Link(Player& player, std::string_view kind, std::string_view credential);
    // A new token for a guest whose machine has lost it, if there is only one player in this world, else empty. It is
    // for those who run the world, never for a connection.
    std::string FindLostGuest();
    const std::vector<std::unique_ptr<Player>>& Players() const { return mPlayers; }
    // The ids of those who were beaten on the maps, "101:10002", and until when others see that.
    std::map<std::string, int64_t> Beaten;
    bool IsBeaten(const std::string& id) const;
    CommunityRecord Community;  // what all players share; saved together with the next player
    size_t PlayerCount() const { return mPlayers.size(); }
private:
    static std::string DigestCredential(std::string_view kind, std::string_view credential);
    [[nodiscard]] bool LoadProgress(std::string& problem);
    size_t Take(std::vector<Json>& saves);  // adds players that aren't there yet; returns how many parts can't be read
    void AddWhatIsNew(Base& base) const;    // what the world's file got after the base was saved
    void MoveHome(Player& player) const;    // to where new bases stand, if planets have another size by now
    using PlayerTexts = std::map<int, std::string>;  // JSON by id
    // Called in any thread, by one at a time.
    void Write(PlayerTexts changed, const std::string& beaten, std::string community);
    Base mStarter;
    std::string mProgress, mProblem;
    PlayerTexts mChanged;  // players to write in the next save
    // the writing thread's: all that is saved, how long the file was when it was new, and what came since then
    PlayerTexts mTexts;
    std::string mCommunity;
    size_t mWhole = 0, mAdded = 0;
    std::future<void> mSaving;
    std::vector<std::unique_ptr<Player>> mPlayers;
};

// ---- Lines ----

template <class... Field> void AppendLine(std::string& lines, const Field&... fields) {
    ((AppendText(lines, fields), lines += ','), ...);
    lines.back() = '\n';
}
// The lines that show a base to a client from nothing, `more` before the mark of their end.
std::string BaseLines(const Player& player, std::string_view more);
void AppendHomePlace(std::string& lines, const Player& player);   // where the base stands on its planet
void AppendObject(std::string& lines, const BaseObject& object);  // without what is fitted to the object
void AppendFitted(std::string& lines, const BaseObject& object, size_t slot);
// "a,ID,TAG,COMPLETED,DURATION,PAUSED", and "rf,ID,DURATION,COMPLETED" if the player can get back what was paid.
std::string ActivityLines(const BaseObject& object);
void AppendHelp(std::string& lines, const BaseObject& object);  // that help was asked for, and how many have helped
// Prepares JSON to be the last field of a line. Clients put together again what its commas split.
std::string JsonForLine(std::string json);
// One value, for a client that knows the rest.
void AppendValueLine(std::string& lines, std::string_view owner, std::string_view key, const Value& value);

}  // namespace qd::server
