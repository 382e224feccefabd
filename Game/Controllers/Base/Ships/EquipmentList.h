#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>

namespace qd {

// The equipment of a ship, fleet or building, with one entry for each slot. The slots are in the order in which they
// were first filled.
class EquipmentList {
    using Text = std::string_view;
public:
    const std::vector<EquipedComponent>& Entries() const { return mEntries; }
    IComponentController* InSlot(Text slotId) const;  // null: the slot has never been filled
    bool Has(const IComponentController& component) const;
    void Put(const EquipedComponent& entry);
    std::vector<EquipedComponent> TakeAll() { return std::exchange(mEntries, {}); }
    // How many components of each type there are. Placeholders of empty slots don't count.
    std::map<std::string, int> CreateTally() const;
private:
    std::vector<EquipedComponent> mEntries;
};

// the component's definition; null if the component was disposed
const Context* TypeOf(const EquipedComponent& entry);
// empty for a disposed component, and for the placeholder of an empty slot
std::string TypeNameOf(const EquipedComponent& entry);

}  // namespace qd
