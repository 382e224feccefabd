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

// Named values, in the order in which clients get them.
using Properties = std::vector<std::pair<std::string, Value>>;

// To save a new value, declare it and add a `use` at the end of the record's `Fields`, see `Record.h`. When an old file
// is read, the value keeps its initial value.

// The work that an object does now.
struct Activity {
    // Tags of asteroids. `MINED`: a mine uses the asteroid. `USED_UP`: the asteroid is empty for some time.
    static constexpr std::string_view MINED = "mined", USED_UP = "empty";
    // After a victory, the player can buy further victories over the same fleet for a short time. Meanwhile the object
    // "Blitz" has this tag.
    static constexpr std::string_view BLITZ = "blitz";
    std::string Tag;  // such as "upgrade"; empty: the object does nothing
    // Whether this is real work, and not only a timer.
    bool IsWork() const { return !Tag.empty() && Tag != MINED && Tag != USED_UP && Tag != BLITZ; }
    double Seconds = 0;
    int64_t End = 0;  // when the work ends, in milliseconds
    // Details that depend on the kind of work. For a box that is being opened, for example, these are the items in it.
    std::string About = {};
    Amounts Paid = {};  // the price that was paid, which the player gets back if the work is cancelled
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
    std::vector<int> At = {};  // the place on the grid of the base; empty: none
    Properties Values = {};
    std::vector<int> Fitted = {};  // the objects in its slots
    Activity Work = {};
    std::vector<std::string> Slots = {};  // the names of the slots; a fleet's slots have numbers
    int Rotation = 0;
    int64_t Since = 0;                            // for a mine: the date from which its content is computed
    int64_t Stopped = 0;                          // for a mine: when it stopped, because it had no power; 0: it works
    bool IsToPlace = false;                       // a new module without a place
    int DraftOf = 0;                              // for a design or a part of it: the object that the player redesigns
    int Device = 0;                               // for a design: the device on which the player makes it
    bool IsKept() const { return DraftOf == 0; }  // designs aren't saved
    void Fields(auto& use) {
        use.Must("id", Id), use.Must("type", Type), use.NonDefault("at", At), use.NonDefault("props", Values);
        use.NonDefault("fitted", Fitted), use.NonDefault("slots", Slots), use.NonDefault("work", Work),
            use.NonDefault("rotation", Rotation);
        use.NonDefault("since", Since), use.NonDefault("stopped", Stopped), use.NonDefault("toPlace", IsToPlace);
    }
};

// A battle of a fleet or of the base against an enemy. This record exists until the battle is over.
struct Fight {
    int Fleet = 0;  // 0: the enemy attacks the base
    std::string Enemy = {};
    uint32_t Seed = 0;
    // 0: the battle hasn't begun; a restart of the server also resets it to 0, so that the battle begins again
    int BattleId = 0;
    std::string CaptainName = {};  // the computer player whose base is attacked; empty: none
    int Captain = 0;               // the ID of that player
    bool IsLed = false;            // whether the player has given an order in this battle
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("enemy", Enemy), use.Must("seed", Seed), use("whose", CaptainName);
        use("captain", Captain);
    }
};

// A fleet of the player that is away from the base. Its flight has dates, so the fleet goes on flying while the server
// is off.
struct Voyage {
    int Fleet = 0;
    int Map = 0;  // 0: the fleet is about to leave the base
    Flight Course = {};
    int WarpsTo = 0;  // the map that the fleet enters at the end of its flight; 0: it stays on this one
    // `Order`: what the fleet does now. `NextOrder`: a newer order that the server hasn't handled yet.
    std::string Order = {}, NextOrder = {};
    // `Battle`: the ID of the player's fleet that began the battle in which this fleet fights. `Against`: the ID of the
    // enemy there. Both are 0 if the fleet isn't fighting.
    int Battle = 0, Against = 0;
    int64_t SafeUntil = 0;   // no enemy hunts the fleet before this date
    bool IsStaying = false;  // the fleet has carried out its order and waits for another one
    std::map<std::string, int> Cargo = {};
    bool IsDigging = false;
    bool IsJump = false;  // the fleet uses its jump drive, not a gate
    int64_t JumpsAgain = 0;
    int AimMap = 0;  // the map on which the fleet will meet its target; 0: not known
    Vector2 Aim = {};
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("map", Map), use.Must("way", Course), use.Must("begin", Course.Begin);
        use.Must("end", Course.End), use("warpsTo", WarpsTo), use("order", Order), use("wish", NextOrder);
        use("battle", Battle), use("against", Against), use("safeUntil", SafeUntil), use("stays", IsStaying);
        use("cargo", Cargo), use("digs", IsDigging), use.NonDefault("isJump", IsJump);
        use.NonDefault("jumpsAgain", JumpsAgain);
    }
};

// The dates of a hunt. Victories count from `Begin` to `End`, and prizes can be claimed until `Closes`.
struct HuntTime {
    int64_t Begin = 0, End = 0, Closes = 0;
    void Fields(auto& use) { use("begin", Begin), use("end", End), use("closes", Closes); }
};

// A player's progress in the event that `UnrestRules` describes. In phase 0, victories are counted until the event
// begins.
struct UnrestProgress {
    int Phase = 0, Victories = 0;  // `Victories`: in the present phase
    int64_t End = 0;               // when the phase ends, in milliseconds; not used in phase 0
    void Fields(auto& use) { use("phase", Phase), use("victories", Victories), use("end", End); }
};

// What the player has done today that counts for daily missions.
struct DailyProgress {
    static constexpr int64_t LENGTH = 24 * 3'600'000;  // milliseconds
    int64_t Day = 0;                                   // days since 1970
    std::map<std::string, int, std::less<>> Done = {};
    int64_t End() const { return (Day + 1) * LENGTH; }
    void Fields(auto& use) { use("day", Day), use("done", Done); }
};

// The place of a base on its planet's map, and the size of that map.
struct HomePlace {
    std::array<int, 2> At{}, Size{};
    std::string Look = {};
    void Fields(auto& use) { use.Must("at", At), use.Must("size", Size), use.Must("look", Look); }
};

// A player's base. New players begin with a copy of the base in the world's file.
struct Base {
    HomePlace Home;
    int PowerDistance = 0;
    std::list<BaseObject> Objects;  // a list, so that references to objects stay valid
    int NextId = 100;               // IDs are never used again, since clients may still know the old objects
    int64_t NextRaid = 0;           // when the next raid comes, in milliseconds; 0: none, as the base has too few guns
    int RaidWave = 0;
    bool IsRaidSeen = true;  // whether the player has been online since the last raid; if not, no other raid comes
    int64_t RaidPause = 0;   // how many milliseconds after the last raid the next one comes
    int Device = 0;          // the player's device whose order is being handled
    HuntTime LastHunt;
    UnrestProgress Unrest;
    DailyProgress Today;
    std::vector<Fight> Fights;
    std::list<Voyage> Voyages;  // a list, so that references to voyages stay valid
    // The reports of the last battles. The number is the ID of the object in the base that stands for the report.
    std::vector<std::pair<int, std::string>> Reports;
    // Values that belong to a type and not to a single object, such as how many things of this type the player has.
    std::vector<std::pair<std::string, Properties>> Types;

    void Fields(auto& use) {
        use.Must("home", Home), use.Must("powerDistance", PowerDistance), use.Must("objects", Objects);
        use("nextId", NextId), use("nextRaid", NextRaid), use("raidWave", RaidWave), use("isRaidSeen", IsRaidSeen);
        use.NonDefault("raidPause", RaidPause);
        use("hunted", LastHunt), use("stirred", Unrest), use("today", Today), use("fights", Fights);
        use("voyages", Voyages), use("reports", Reports), use.Must("types", Types);
    }

    BaseObject* Find(std::string_view type);
    BaseObject* Find(int id);
    const BaseObject* Find(std::string_view type) const { return const_cast<Base*>(this)->Find(type); }
    const BaseObject* Find(int id) const { return const_cast<Base*>(this)->Find(id); }
    Voyage* FindVoyage(int fleet);  // null: the fleet is at home
    const Voyage* FindVoyage(int fleet) const { return const_cast<Base*>(this)->FindVoyage(fleet); }
};

struct Player {
    int Id = 0;
    int HomePlanet = 0;
    int64_t InstallTime = 0;  // when the player began, in seconds since 1970
    // Computed by `World::DigestCredential`, since the credentials themselves must not be stored.
    std::vector<std::string> Credentials;
    std::set<std::string> Networks;  // providers with whose accounts the player has signed in, such as Steam
    // Both texts are JSON.
    std::string AccountSettings = R"({"email":"","settings":{"mobilenotif_optin_prompted":true}})",
                ClientSettings = "{}";
    qd::server::Base Base;
    int InvitedBy = 0;
    // the latest notices for the player, which are kept until a client has received them
    std::vector<std::string> News = {};
    SocialRecord Social = {};
    bool IsSaved = false;
    int64_t NextEnd = 0;  // when the next work in the base ends; 0: not known yet
    void Fields(auto& use) {
        use.Must("id", Id), use.Must("home", HomePlanet), use.Must("installed", InstallTime);
        use.Must("credentials", Credentials), use.Must("accountSettings", AccountSettings);
        use.Must("clientSettings", ClientSettings), use.Must("base", Base), use("invitedBy", InvitedBy);
        use("news", News), use("social", Social), use.NonDefault("networks", Networks);
    }
};

// Returns how many more seconds the truce lasts that the player has bought. 0 or less: there is none.
int SecondsWithoutRaids(const Player& player);

// All data that the server keeps when clients disconnect, and the file in which it is saved. Only one thread can use
// it.
class World {
public:
    static constexpr size_t MAX_PLAYERS = 500;

    // Reads the world, and the players' progress from the file `progress` if it exists. A damaged part of that file is
    // read from the copy "….before". If this returns false, the server mustn't go on, since the next save would
    // overwrite the file.
    [[nodiscard]] bool Load(const std::string& world, const std::string& progress, std::string& problem);
    std::string Damage;  // a message for players about damaged files; empty: there were none
    // When the server's last run saved the world. It is 0 once the server has done all that became due since then.
    // Until that, each save keeps this date, so that the next run does it if this one ends too early.
    MonotonicDate::Moment LastDate;
    // Corrects work that would end later than is possible. Its date may come from a clock that was wrong.
    void CorrectDates();
    // Copies what has changed, for at most about two milliseconds. Returns false if there is more to copy, or if the
    // last save is still being written. After the last copy, another thread writes the changes to the file.
    [[nodiscard]] bool Save();
    void FinishSaving();
    const std::string& Problem() const { return mProblem; }  // why the last save failed; call `FinishSaving` first
    bool IsWriting() const;
    std::function<void()> OnWritten;                    // called at the end of each save, on the thread that writes
    bool IsKept() const { return !mProgress.empty(); }  // whether the world is saved at all

    Player* Find(std::string_view kind, std::string_view credential);
    Player* Find(int id);
    Base& Starter() { return mStarter; }                              // the base with which new players begin
    Player* Add(std::string_view kind, std::string_view credential);  // null: there are too many players
    // From now on, whoever signs in with this credential gets this player's base.
    void Link(Player& player, std::string_view kind, std::string_view credential);
    // Creates a new token for a guest whose device has lost the old one. This works only if the world has exactly one
    // player; otherwise the token is empty. Only the program that runs the server may call this, never a connection.
    std::string FindLostGuest();
    const std::vector<std::unique_ptr<Player>>& Players() const { return mPlayers; }
    // What was beaten or emptied on the maps: computer players, fleets and ore fields. The keys are their IDs,
    // "MAP:NUMBER". The values are the dates until which they can't be attacked or mined.
    std::map<std::string, int64_t> Beaten;
    bool IsBeaten(const std::string& id) const;
    CommunityRecord Community;  // data that all players share; it is saved whenever a player is saved
    size_t PlayerCount() const { return mPlayers.size(); }
private:
    static std::string DigestCredential(std::string_view kind, std::string_view credential);
    [[nodiscard]] bool LoadProgress(std::string& problem);
    // Adds the players in `saves` who aren't in the world yet; returns how many parts couldn't be read.
    size_t Take(std::vector<Json>& saves);
    void AddWhatIsNew(Base& base) const;  // adds objects that are new in the world's file since the base was saved
    void MoveHome(Player& player) const;
    using PlayerTexts = std::map<int, std::string>;  // JSON for each player's ID
    // Called on the thread that writes, never twice at the same time.
    void Write(
        const MonotonicDate::Moment& date, PlayerTexts changed, const std::string& beaten, std::string community);
    Base mStarter;
    std::string mProgress, mProblem;
    PlayerTexts mChanged;
    // Only the thread that writes the file uses these values. `mTexts` and `mCommunity` are all that is saved. `mWhole`
    // is the file's length when it was written as a whole, and `mAdded` is how much was appended since.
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
// Returns the lines that describe the whole base to a client. `more` is inserted before the last line, after which the
// client shows the base.
std::string BaseLines(const Player& player, std::string_view more);
void AppendHomePlace(std::string& lines, const Player& player);
void AppendObject(std::string& lines, const BaseObject& object);  // without the parts that are fitted into the object
void AppendFitted(std::string& lines, const BaseObject& object, size_t slot);
// Returns the lines that describe the object's work: what it is, how much is done, and how long it takes.
std::string ActivityLines(const BaseObject& object);
// Appends a line that says how many players have helped with the object's work.
void AppendHelp(std::string& lines, const BaseObject& object);
// Changes JSON so that it can be the last value of a server line. Commas separate the values of a line, so they also
// split the JSON. Clients join the parts again.
std::string JsonForLine(std::string json);
// Appends one value of an object that the client has already.
void AppendValueLine(std::string& lines, std::string_view owner, std::string_view key, const Value& value);

}  // namespace qd::server
