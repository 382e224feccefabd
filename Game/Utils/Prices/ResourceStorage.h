#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How much the player has of a resource, and how much more they can store. There is storage for each of
// `BaseNames::RESOURCE_TYPES_MAIN`. The constructor reads the values from the data tree.
struct ResourceStorage {
    explicit ResourceStorage(std::string_view resource);
    int FreeSpace() const { return std::max(Most - Held, 0); }
    int Held = 0, Most = 0;
};

// The result of a refund of one resource. The part that can't be stored is lost.
struct Refund {
    Refund(int amount, const ResourceStorage& store)
        : Gained(std::max(amount, 0)), Lost(std::max(Gained - store.FreeSpace(), 0)),
          Stored(store.Held + Gained - Lost) {}
    int Gained, Lost, Stored;  // `Gained` includes the lost part; `Stored` is the amount after the refund
};

// Whether the player has too little storage for the refund in this definition, and would lose a part of it.
bool IsRefundLost(const Context& definition);

}  // namespace qd
