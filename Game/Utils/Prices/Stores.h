#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// What the player has of a resource, and how much finds room. Each of `BaseNames::RESOURCE_TYPES_MAIN` is stored. Read
// from the data tree when it is made.
struct Store {
    explicit Store(std::string_view resource);
    int Room() const { return std::max(Most - Held, 0); }
    int Held = 0, Most = 0;
};

// What a refund brings of one resource: what there is no room for is lost.
struct Refund {
    Refund(int amount, const Store& store)
        : Gained(std::max(amount, 0)), Lost(std::max(Gained - store.Room(), 0)), Stored(store.Held + Gained - Lost) {}
    int Gained, Lost, Stored;  // `Gained` includes what is lost; `Stored` is what the player has afterwards
};

// Whether some of what a definition gives back finds no room, by its "refund" with {"Ore": 120}.
bool IsRefundLost(const Context& definition);

}  // namespace qd
