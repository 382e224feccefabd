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

// Named values in the order in which they are sent to clients. Each value has the kind that server lines give it.
using Properties = std::vector<std::pair<std::string, Value>>;

// Saved records list their fields once, in `Fields` (see `Record.h`). To save a new value, declare it and add one `use`
// at the end of that list. It keeps its initial value when an earlier file is read.

// The work that an object does.
struct Activity {
    // What happens to asteroids: they are mined, or used up.
    static constexpr std::string_view MINED = "mined", USED_UP = "empty";
    static constexpr std::string_view BLITZ = "blitz";  // clients are sent the seconds that remain
    std::string Tag;                                    // such as "upgrade"; empty: the object does nothing
    // Whether this is real work, not a mere timer.
    bool IsWork() const { return !Tag.empty() && Tag != MINED && Tag != USED_UP && Tag != BLITZ; }
    double Seconds = 0;
    int64_t End = 0;  // the date of its end in milliseconds
    // The subject of the work, if the object itself isn't it: a type or an object's ID.
    std::string About = {};
    Amounts Paid = {};  // the price, which is given back when the work is cancelled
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
    int64_t Since = 0;                            // the date from which on a mine's content is computed
    int64_t Stopped = 0;                          // the date at which it stopped for lack of power; 0: it works
    bool IsToPlace = false;                       // a new module that the player hasn't placed yet
    int DraftOf = 0;                              // for a design or its parts: the object from which it was made
    int Device = 0;                               // the device on which the player made the design
    bool IsKept() const { return DraftOf == 0; }  // designs aren't saved
    void Fields(auto& use) {
        use.Must("id", Id), use.Must("type", Type), use.Rare("at", At), use.Rare("props", Values);
        use.Rare("fitted", Fitted), use.Rare("slots", Slots), use.Rare("work", Work), use.Rare("rotation", Rotation);
        use.Rare("since", Since), use.Rare("stopped", Stopped), use.Rare("toPlace", IsToPlace);
    }
};

// A battle of a fleet or of the base against an enemy. The record is kept until the battle is over.
struct Fight {
    int Fleet = 0;  // 0: the enemy attacks the base
    std::string Enemy = {};
    uint32_t Seed = 0;
    int BattleId = 0;        // 0: it hasn't begun yet. After a restart of the server, the battle begins anew
    std::string Whose = {};  // if a captain's base is attacked: the captain's name,
    int Captain = 0;         // and that captain's ID
    bool IsLed = false;      // the player has given an order in this battle
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("enemy", Enemy), use.Must("seed", Seed), use("whose", Whose);
        use("captain", Captain);
    }
};

// One of the player's fleets away from the base. Its way has dates, so it flies on while the server is down.
struct Voyage {
    int Fleet = 0;
    int Map = 0;  // 0: it is about to leave the base
    Flight Course = {};
    int WarpsTo = 0;  // the map that it enters at the end of its way; 0: it stays on this one
    // Its present order, such as "a,101:10002", and an order that the player has given since and that is still to be
    // handled.
    std::string Order = {}, Wish = {};
    // The fleet that leads this one in a battle, and the ID of their opponent.
    int Battle = 0, Against = 0;
    int64_t SafeUntil = 0;                  // no enemy hunts it before that date
    bool IsStaying = false;                 // it has carried out its order, and waits for the next one
    std::map<std::string, int> Cargo = {};  // the resources that it has mined
    bool IsDigging = false;
    bool IsJump = false;     // it jumps there instead of flying through a gate
    int64_t JumpsAgain = 0;  // the fleet can't jump again before that date
    int AimMap = 0;          // the map where it will meet the fleet that it follows, as far as that is known
    Vector2 Aim = {};
    void Fields(auto& use) {
        use.Must("fleet", Fleet), use.Must("map", Map), use.Must("way", Course), use.Must("begin", Course.Begin);
        use.Must("end", Course.End), use("warpsTo", WarpsTo), use("order", Order), use("wish", Wish);
        use("battle", Battle), use("against", Against), use("safeUntil", SafeUntil), use("stays", IsStaying);
        use("cargo", Cargo), use("digs", IsDigging), use.Rare("isJump", IsJump);
        use.Rare("jumpsAgain", JumpsAgain);
    }
};

// Dates of a hunt: victories count from `Begin` to `End`, and prizes can be claimed until `Closes`.
struct HuntTime {
    int64_t Begin = 0, End = 0, Closes = 0;
    void Fields(auto& use) { use("begin", Begin), use("end", End), use("closes", Closes); }
};

// The progress of an event that victories in a sector bring about.
struct Unrest {
    int Phase = 0, Victories = 0;  // `Victories` counts those in the present phase
    int64_t End = 0;               // the end of the phase; the first phase has none
    void Fields(auto& use) { use("phase", Phase), use("victories", Victories), use("end", End); }
};

// What the player has done since midnight, by the goals of daily missions. A new day clears it. An earlier day doesn't,
// since that only means that the clock was set back.
struct DailyProgress {
    static constexpr int64_t LENGTH = 24 * 3'600'000;  // milliseconds
    int64_t Day = 0;                                   // since 1970
    std::map<std::string, int, std::less<>> Done = {};
    int64_t End() const { return (Day + 1) * LENGTH; }  // the date of its end in milliseconds
    void Fields(auto& use) { use("day", Day), use("done", Done); }
};

// The place of a base on its planet's map, and the size of that map.
struct HomePlace {
    std::array<int, 2> At{}, Size{};
    std::string Look = {};
    void Fields(auto& use) { use.Must("at", At), use.Must("size", Size), use.Must("look", Look); }
};

// A player's base. A new player begins with a copy of the world's.
struct Base {
    HomePlace Home;
    int PowerDistance = 0;
    std::list<BaseObject> Objects;  // a list, so that references to objects stay valid
    int NextId = 100;               // IDs are never reused, since clients may still know the old objects
    int64_t NextRaid = 0;           // the date of the next raid in milliseconds; 0: the base had no guns so far
    int RaidWave = 0;               // which raiders come next
    bool IsRaidSeen = true;  // whether the player was online since the last raid; before that, no other raid comes
    int Device = 0;          // the player's device whose order is being handled
    HuntTime Hunted;         // the last hunt that was announced to the player
    Unrest Stirred;
    DailyProgress Today;
    std::vector<Fight> Fights;
    std::list<Voyage> Voyages;  // a list, so that references to voyages stay valid
    // The reports of the last battles, each with the ID of the object that shows it.
    std::vector<std::pair<int, std::string>> Reports;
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
    Voyage* FindVoyage(int fleet);  // null: the fleet is at home
    const Voyage* FindVoyage(int fleet) const { return const_cast<Base*>(this)->FindVoyage(fleet); }
};

struct Player {
    int Id = 0;
    int HomePlanet = 0;
    int64_t InstallTime = 0;  // in seconds
    // Digests by `World::DigestCredential`. The world doesn't store the credentials themselves.
    std::vector<std::string> Credentials;
    std::set<std::string> Networks;  // services whose sign-in leads to this player, such as "stm"
    // Both are JSON.
    std::string AccountSettings = R"({"email":"","settings":{"mobilenotif_optin_prompted":true}})",
                ClientSettings = "{}";
    qd::server::Base Base;
    int InvitedBy = 0;                   // the ID of the player who has invited this one
    std::vector<std::string> News = {};  // the last "vp" lines: news that are kept until the client has received them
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

// Returns how many more seconds the player's bought hours without raids last; 0 or less: there are none. They end early
// when the player attacks a captain.
int SecondsWithoutRaids(const Player& player);

// Everything that is kept when clients disconnect, and the file in which it is saved. For one thread.
class World {
public:
    static constexpr size_t MAX_PLAYERS = 500;

    // Returns false if the world can't be used. Players' progress is read from `progress`, if there is such a file.
    // Damaged parts are replaced from the copy "….before", and the damaged file is renamed. If the file exists but
    // can't be opened, the world can't be used either, so that the file isn't overwritten.
    [[nodiscard]] bool Load(const std::string& world, const std::string& progress, std::string& problem);
    std::string Damage;              // a message for players about damaged files; empty: there were none
    MonotonicDate::Moment LastDate;  // the date at which the world was last saved
    // Corrects work that would end later than is possible. A save without a date may come from a clock that was wrong.
    void CorrectDates();
    // Copies what has changed, for about two milliseconds. Returns false if there is more to copy, or if the file is
    // still being written. After the last copy, another thread adds the changes to the file, or replaces the file by a
    // new one.
    [[nodiscard]] bool Save();
    void FinishSaving();                                     // waits until the file is written
    const std::string& Problem() const { return mProblem; }  // why the last save failed; known once it is finished
    bool IsWriting() const;
    std::function<void()> OnWritten;                    // called by the writing thread at its end
    bool IsKept() const { return !mProgress.empty(); }  // false: nothing is saved

    Player* Find(std::string_view kind, std::string_view credential);
    Player* Find(int id);
    Base& Starter() { return mStarter; }                              // the base with which new players begin
    Player* Add(std::string_view kind, std::string_view credential);  // null if there are too many players
    // From now on, this credential belongs to that player only.
    void Link(Player& player, std::string_view kind, std::string_view credential);
    // Makes a new token for a guest whose device has lost the old one. Works only if this world has a single player;
    // otherwise the token is empty. Only the program that runs the server may call this, never a connection.
    std::string FindLostGuest();
    const std::vector<std::unique_ptr<Player>>& Players() const { return mPlayers; }
    // The IDs of captains and fleets that were beaten on maps, such as "101:10002", each with the date until which that
    // counts.
    std::map<std::string, int64_t> Beaten;
    bool IsBeaten(const std::string& id) const;
    CommunityRecord Community;  // what all players share; saved together with the next player
    size_t PlayerCount() const { return mPlayers.size(); }
private:
    static std::string DigestCredential(std::string_view kind, std::string_view credential);
    [[nodiscard]] bool LoadProgress(std::string& problem);
    size_t Take(std::vector<Json>& saves);  // adds players who aren't there yet; returns how many parts can't be read
    void AddWhatIsNew(Base& base) const;    // adds objects that the world's file has got since the base was saved
    // Moves the base to the place of new bases if the size of planets has changed.
    void MoveHome(Player& player) const;
    using PlayerTexts = std::map<int, std::string>;  // JSON by id
    // Runs on the writing thread, never twice at the same time.
    void Write(PlayerTexts changed, const std::string& beaten, std::string community);
    Base mStarter;
    std::string mProgress, mProblem;
    PlayerTexts mChanged;  // players to write in the next save
    // Used by the writing thread: everything that is saved, the length of the file when it was new, and what was added
    // since.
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
// The lines that describe the whole base to a client. `more` is put before the line that marks their end.
std::string BaseLines(const Player& player, std::string_view more);
void AppendHomePlace(std::string& lines, const Player& player);   // where the base stands on its planet
void AppendObject(std::string& lines, const BaseObject& object);  // without the parts that are fitted to the object
void AppendFitted(std::string& lines, const BaseObject& object, size_t slot);
// "a,ID,TAG,COMPLETED,DURATION,PAUSED", and "rf,ID,DURATION,COMPLETED" if the player can get back what was paid.
std::string ActivityLines(const BaseObject& object);
void AppendHelp(std::string& lines, const BaseObject& object);  // that help was requested, and how many have helped
// Prepares JSON to be the last field of a line. Clients join the pieces into which its commas split the field.
std::string JsonForLine(std::string json);
// Sends one value to a client that knows the object already.
void AppendValueLine(std::string& lines, std::string_view owner, std::string_view key, const Value& value);

}  // namespace qd::server
