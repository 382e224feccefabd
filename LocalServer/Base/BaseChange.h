#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

struct GridArea {
    int Left, Top, Right, Bottom;
};
GridArea AreaOf(const ItemType& type, int x, int y, int rotation);
bool IsBeside(const GridArea& area, const BaseObject& asteroid);

// A base while an order changes it: what is changed here is told in `Lines`, for the clients that see the base.
class BaseChange {
public:
    BaseChange(qd::server::Base& base, const Definitions& definitions) : Base(base), Known(definitions) {}
    qd::server::Base& Base;
    const Definitions& Known;
    std::string Lines;

    template <class... Field> void Tell(const Field&... fields) { AppendLine(Lines, fields...); }
    // What an object has finished: "v,ID,CODE,WHAT". What took its time is news, which the player gets later if need
    // be: "vp,MILLISECONDS,1,|,ID,CODE,WHAT". So is a new ship, also one that was bought at once: nobody sees it come.
    void TellEnd(const Activity& work, int id, std::string_view code, std::string_view what);
    void Set(BaseObject& object, std::string_view key, const Value& value);

    // What the player has of a type: "cur" and others.
    int Have(std::string_view type, std::string_view key = "cur") const;
    void SetHave(const std::string& type, std::string_view key, int number);
    void Own(const std::string& type, int change) { SetHave(type, "cur", std::max(Have(type) + change, 0)); }
    bool MayUse(const ItemType& type) const;  // what it needs is researched

    // How many there are of a resource, of what is held in a stack, such as scrap, or of reusable parts that are in use
    // nowhere.
    int Available(std::string_view type) const;
    // Ids of reusable parts that are in use nowhere, or only in `holder`.
    std::vector<int> FreeParts(std::string_view type, const BaseObject* holder = nullptr) const;
    int Room(std::string_view resource) const;  // until the storage is full
    bool CanPay(const Amounts& cost);           // else `Lacking` tells what is missing
    Amounts Lacking;
    void Pay(const Amounts& cost);
    // Gives all of it, even if the storage is full: what comes back was there before.
    void Give(const Amounts& amounts);
    void Learn(int experience);
    void DropYesterdaysCounts();  // after midnight nothing counts as done today
    void NoteToday(std::string_view what) { DropYesterdaysCounts(), ++Base.Today.Done[std::string(what)]; }
    // For anything that can be won, made or bought: whole, even if the storage is full.
    void Grant(std::string_view type, int count);
    // Gives back for what is taken apart or exchanged; resources only as far as there is room, as the client has
    // warned.
    void Refund(std::string_view type, int count);

    void Begin(BaseObject& object, std::string_view tag, double seconds, std::string_view about, const Amounts& paid);
    BaseObject& Make(std::string_view type);                              // tells nothing yet
    void Remove(int id);                                                  // tells nothing: clients do that themselves
    bool IsBusyWith(std::initializer_list<std::string_view> tags) const;  // any object of the base
    int BridgeLevel() const;
    // Needed once a building has come, moved or gone: from the bridge on, each hands its power to those near it.
    void SharePower();
    // How long work takes while the player has a discount on it: "build", "upgrade", "craft", "researchNAL" and so on.
    double Discounted(std::string_view category, double seconds) const;

    // A mine gathers by itself: only the time is kept since when it does.
    bool IsBeside(const BaseObject& mine, const BaseObject& asteroid) const;
    double RateOf(const BaseObject& mine) const;  // an hour; asteroids beside it help
    int Gathered(const BaseObject& mine) const;
    void KeepGathered(BaseObject& mine, int amount);  // from now on it holds so much
    void LetGather(BaseObject& mine, bool hasPower);  // what it holds stays
    void TellMine(const BaseObject& mine);
    void TellAgain(const BaseObject& object);  // for a client that has removed the object already
private:
    void Add(std::string_view type, int amount);
    void AddParts(const std::string& type, int amount);
    void AddPieces(const std::string& blueprint, int pieces);
};

// Reusable parts that a refit waits for: "50;LB_01:GunA;@120;@121" names them behind what it is about.
std::vector<int> PromisedParts(const BaseObject& factory);

int64_t OfferEnd(const BaseObject& offer);  // of a discount, in milliseconds since 1970

template <class T> T ValueIn(const Properties& properties, std::string_view key, T orElse) {
    const auto found = std::ranges::find(properties, key, &Properties::value_type::first);
    if (found != properties.end()) (void)found->second.Read(orElse);
    return orElse;
}
inline int NumberIn(const Properties& properties, std::string_view key) { return ValueIn(properties, key, 0); }
std::string_view TextIn(const Properties& properties, std::string_view key);
std::string_view PlayerName(const Base& base);

}  // namespace qd::server
