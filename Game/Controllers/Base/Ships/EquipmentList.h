#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include <map>

namespace qd {

// The equipment in the slots of a ship, fleet or module. There is one entry for each slot, in the order in which the
// slots were first filled.
class EquipmentList {
    using Text = std::string_view;
public:
    const std::vector<EquipedComponent>& Entries() const { return mEntries; }
    IComponentController* InSlot(Text slotId) const;  // null: the slot is empty
    bool Has(const IComponentController& component) const;
    void Put(const EquipedComponent& entry);  // replaces the slot's present component
    std::vector<EquipedComponent> TakeAll() { return std::exchange(mEntries, {}); }
    // How many components of each type there are, without the placeholders of empty slots.
    std::map<std::string, int> CreateTally() const;
private:
    std::vector<EquipedComponent> mEntries;
};

const Context* TypeOf(const EquipedComponent& entry);   // the component's definition; null if the component is gone
std::string TypeNameOf(const EquipedComponent& entry);  // also empty for the placeholder of an empty slot

}  // namespace qd
