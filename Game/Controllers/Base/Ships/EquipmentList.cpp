#include "Game/Controllers/Base/Ships/EquipmentList.h"

namespace qd {

const Context* TypeOf(const EquipedComponent& entry) {
    static const ContextPath TYPE("type");
    const Context* node = entry.Component ? entry.Component->AsObject().CurrentContext() : nullptr;
    return node ? node->Exists(TYPE) : nullptr;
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
