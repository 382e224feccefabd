#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Controllers/ObjectController.h"

namespace qd {

const Context* TypeOf(const EquipedComponent& entry) {
    const auto* object = dynamic_cast<const ObjectController*>(entry.Component.Get());
    return object && object->CurrentContext() ? object->CurrentContext()->Exists("type") : nullptr;
}

std::string TypeNameOf(const EquipedComponent& entry) {
    const Context* type = TypeOf(entry);
    const std::string name = type ? type->GetValueOrElse("type", "") : std::string();
    return name == "EmptyHullComponent" || name == "EmptyModuleComponent" ? std::string() : name;
}

IComponentController* EquipmentList::InSlot(Text slotId) const {
    const auto found = std::ranges::find(mEntries, slotId, &EquipedComponent::SlotId);
    return found == mEntries.end() ? nullptr : found->Component.Get();
}

bool EquipmentList::Has(const IComponentController& component) const {
    return std::ranges::any_of(
        mEntries, [&](const EquipedComponent& entry) { return entry.Component.Get() == &component; });
}

void EquipmentList::Put(const EquipedComponent& entry) {
    const auto place = std::ranges::find(mEntries, entry.SlotId, &EquipedComponent::SlotId);
    if (place == mEntries.end()) mEntries.push_back(entry);
    else *place = entry;
}

std::map<std::string, int> EquipmentList::CreateTally() const {
    std::map<std::string, int> tally;
    for (const EquipedComponent& entry : mEntries)
        if (const std::string name = TypeNameOf(entry); !name.empty()) ++tally[name];
    return tally;
}

}  // namespace qd
