#include "Game/Controllers/Base/Ships/ComponentController.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

void WriteSlot(Context& node, std::string_view key, const IComponentController& holder, std::string_view slotId) {
    const std::string_view type = slotId.substr(0, 2);
    node.SetItem(key, ">/" + holder.AsObject().FullContextStr());
    node.SetItem("slotId", type);
    node.SetItem("fullSlotId", slotId);
    if (!node.GetRawValue("slotType")) node.SetItem("slotType", ">/objects." + std::string(type));
}

void ComponentController::Init() {
    BaseObjectController::Init();
    const Ref<Context> node = CurrentContext();
    const std::string tag = node->GetValueOrElse("type.tag", ""), type = node->GetValueOrElse("type.type", "");
    const bool isPersistent = tag == "PersistentComponent" || tag == "PersistentWeapon";
    mIsShield = (tag == "Component" || isPersistent) && type.starts_with("SHI_");
    mIsHangar = tag == "Weapon" && type.find("_HAN_") != Text::npos;
    mIsWeapon = tag == "Weapon" || tag == "PersistentWeapon";
    mIsModuleSkin = EqualIgnoringCase(node->GetValueOrElse("type.category", ""), "moduleskin");
    mMaxCharges = node->GetValueOrElse("type.activeAbility_numCharges", -1);
    node->SetItem("maxCharges", mMaxCharges);
    node->SetItem("chargeProgress", 1.f);
}

void ComponentController::OnPropertySet(Text name, const Value& value) {
    int charges = 0;
    if (name == "numCharges" && value.Read(charges) && CurrentContext())
        Node().SetItem("chargeProgress",
            charges < 0 || mMaxCharges < 1 ? 1.f : static_cast<float>(charges) / static_cast<float>(mMaxCharges));
    BaseObjectController::OnPropertySet(name, value);
}

void ComponentController::ForceEquip(IComponentController& holder) {
    if (!CurrentContext() || (holder.IsEditPreview() && !CountsDesigns())) return;
    if (!holder.IsEditPreview())
        Node().SetItem(holder.IsModule() ? "module" : "ship", ">/" + holder.AsObject().FullContextStr());
    if (std::ranges::find(mEquippedTo, &holder, &WeakRef<IComponentController>::Get) == mEquippedTo.end())
        mEquippedTo.emplace_back(&holder);
    OnHoldersChanged();
}

void ComponentController::OnEquippedTo(IComponentController& holder, Text slotId) {
    ForceEquip(holder);
    if (!holder.IsEditPreview() && CurrentContext())
        WriteSlot(*CurrentContext(), holder.IsModule() ? "module" : "ship", holder, slotId);
}

void ComponentController::OnUnequippedFrom(IComponentController& holder, Text) {
    std::erase_if(mEquippedTo, [&](const auto& held) { return !held || held.Get() == &holder; });
    OnHoldersChanged();
}

void ComponentController::ClearHolders() {
    mEquippedTo.clear();
    OnHoldersChanged();
}

std::vector<std::string> ComponentController::GetEquippedListOfType(const BaseController& base, Text itemType) {
    std::vector<std::string> paths;
    for (const auto& component : base.FindAllObjectsOf<ComponentController>()) {
        if (component->Node().GetValueOrElse("type.type", "") != itemType) continue;
        for (const auto& holder : component->mEquippedTo)
            if (const std::string path = holder ? holder->AsObject().FullContextStr() : "";
                !path.empty() && std::ranges::find(paths, path) == paths.end())
                paths.push_back(path);
    }
    return paths;
}

}  // namespace qd
