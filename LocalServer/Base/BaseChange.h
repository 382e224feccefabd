#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

struct GridArea {
    int Left, Top, Right, Bottom;
};
GridArea AreaOf(const ItemType& type, int x, int y, int rotation);
bool IsBeside(const GridArea& area, const BaseObject& asteroid);

// Changes a base for an order. `Lines` collects the messages about these changes, for all clients that show the base.
class BaseChange {
public:
    BaseChange(qd::server::Base& base, const Definitions& definitions) : Base(base), Known(definitions) {}
    qd::server::Base& Base;
    const Definitions& Known;
    std::string Lines;

    template <class... Field> void Tell(const Field&... fields) { AppendLine(Lines, fields...); }
    // Tells clients that an object has finished its work. If the work took time, or made a ship, the message is also
    // kept as news for a player who was away.
    void TellEnd(const Activity& work, int id, std::string_view code, std::string_view what);
    void Set(BaseObject& object, std::string_view key, const Value& value);

    // Returns a number that the base stores for a type. `key` says which one: "cur" is how much the player has.
    int AmountOf(std::string_view type, std::string_view key = "cur") const;
    void SetAmountOf(const std::string& type, std::string_view key, int number);
    void ChangeAmountOf(const std::string& type, int change) {
        SetAmountOf(type, "cur", std::max(AmountOf(type) + change, 0));
    }
    bool MayUse(const ItemType& type) const;  // whether the player has done the research that this type needs

    // How many the player can use: units of a resource, items in a stack such as scrap, or reusable parts that aren't
    // fitted anywhere.
    int Available(std::string_view type) const;
    // IDs of reusable parts that aren't fitted anywhere, or only in `holder`.
    std::vector<int> FreeParts(std::string_view type, const BaseObject* holder = nullptr) const;
    int FreeStorage(std::string_view resource) const;
    bool CanPay(const Amounts& cost);  // if not, `Lacking` says what is missing
    Amounts Lacking;
    void Pay(const Amounts& cost);
    // Gives back the whole amount, even if the storage is full.
    void Give(const Amounts& amounts);
    void AddExperience(int experience);
    void DropYesterdaysCounts();  // if midnight has passed
    void NoteToday(std::string_view what) { DropYesterdaysCounts(), ++Base.Today.Done[std::string(what)]; }
    // Gives something that was won, made or bought: the whole count, even if the storage is full.
    void Grant(std::string_view type, int count);
    // Gives something for an item that was recycled or exchanged. What doesn't fit into the storage is lost, as the
    // client has warned.
    void Refund(std::string_view type, int count);

    void Begin(BaseObject& object, std::string_view tag, double seconds, std::string_view about, const Amounts& paid);
    BaseObject& Make(std::string_view type);  // doesn't announce the object to clients yet
    void Remove(int id);                      // clients remove the object themselves
    bool IsBusyWith(std::initializer_list<std::string_view> tags) const;
    int BridgeLevel() const;
    // Finds out which buildings have power, which spreads from the bridge to buildings near it, and from these to
    // others. Call this after a building has been placed, moved or removed.
    void SharePower();
    // How long work takes with the player's discounts. `seconds` is the usual time, and `category` is the kind of work,
    // such as "build" or "upgrade".
    double SecondsWithDiscount(std::string_view category, double seconds) const;

    // For mines. How much a working mine holds isn't stored, but computed from the time at which it began.
    bool IsBeside(const BaseObject& mine, const BaseObject& asteroid) const;
    double MiningRate(const BaseObject& mine) const;  // units an hour; asteroids beside the mine raise it
    // What a mine holds now, or held at the time `at`.
    int MineContent(const BaseObject& mine, int64_t at = 0) const;
    void SetMineContent(BaseObject& mine, int amount, int64_t at = 0);
    void SetMineRunning(BaseObject& mine, bool hasPower);  // starts or stops the mine; what it holds stays
    void SendMineState(const BaseObject& mine);
    // Sends everything about an object to the clients again. They need this if they have removed an object that the
    // server keeps.
    void TellAgain(const BaseObject& object);
private:
    void Add(std::string_view type, int amount);
    void AddParts(const std::string& type, int amount);
    void AddPieces(const std::string& blueprint, int pieces);
};

// The ids of the reusable parts that are reserved for the ship that this factory refits now.
std::vector<int> ReservedParts(const BaseObject& factory);

int64_t OfferEnd(const BaseObject& offer);  // when a discount ends, in milliseconds since 1970

template <class T> T ValueIn(const Properties& properties, std::string_view key, T orElse) {
    const auto found = std::ranges::find(properties, key, &Properties::value_type::first);
    if (found != properties.end()) (void)found->second.Read(orElse);
    return orElse;
}
inline int NumberIn(const Properties& properties, std::string_view key) { return ValueIn(properties, key, 0); }
std::string_view TextIn(const Properties& properties, std::string_view key);
std::string_view PlayerName(const Base& base);

}  // namespace qd::server
