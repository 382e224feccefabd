#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>

namespace qd {

// What stands in the slots of a ship, fleet or module: one entry a slot, in the order in which the slots were first
// filled.
class EquipmentList {
    using Text = std::string_view;
public:
    const std::vector<EquipedComponent>& Entries() const { return mEntries; }
    IComponentController* InSlot(Text slotId) const;  // null when it is empty
    bool Has(const IComponentController& component) const;
    void Put(const EquipedComponent& entry);  // replaces what stands in the slot
    std::vector<EquipedComponent> TakeAll() { return std::exchange(mEntries, {}); }
    // how many there are of each type, without the placeholders of empty slots
    std::map<std::string, int> CreateTally() const;
private:
    std::vector<EquipedComponent> mEntries;
};

const Context* TypeOf(const EquipedComponent& entry);   // its definition; null once it is gone
std::string TypeNameOf(const EquipedComponent& entry);  // empty for the placeholder of an empty slot, too

}  // namespace qd
