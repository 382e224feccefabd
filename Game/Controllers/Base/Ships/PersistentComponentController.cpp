#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

const LineTable<PersistentComponentController> PersistentComponentController::EVENTS(
    {
        {decltype(EVENTS)::On<&PersistentComponentController::Dispose>("d")},
    },
    2);

void PersistentComponentController::Init() {
    ComponentController::Init();
    mType = Node().Exists("type");
    Count(1, 0);
}

void PersistentComponentController::Dispose() {
    if (IsDisposed()) return;
    mReservedRefs = 0;
    ClearHolders();
    Count(-1, 0);
    mType = nullptr;
    ComponentController::Dispose();
}

// ---- Counting the components ----

void PersistentComponentController::Count(int free, int equipped) const {
    if (!mType) return;
    mType->SetItem("numFree", mType->GetValueOrElse("numFree", 0) + free);
    if (equipped) mType->SetItem("numEquipped", mType->GetValueOrElse("numEquipped", 0) + equipped);
    const Ref<Context> replacement = mType->Exists("persistentItemReplacementRedirect");
    const int total = mType->GetValueOrElse("numFree", 0)
        + (replacement ? replacement->GetValueOrElse("consumableContext.displayCount", 0) : 0);
    mType->SetItem("numFreeTotal", total);
    if (replacement) replacement->SetItem("numFreeTotal", total);
}

void PersistentComponentController::OnHoldersChanged() {
    const bool isUsed = IsEquipped() || mReservedRefs > 0;
    if (std::exchange(mIsUsed, isUsed) != isUsed) Count(isUsed ? -1 : 1, isUsed ? 1 : -1);
}

void PersistentComponentController::AddReservation() {
    ++mReservedRefs;
    OnHoldersChanged();
}

void PersistentComponentController::RemoveReservation() {
    if (mReservedRefs < 1) {
        log.Info("Reserved Refs on PersistentComponent ", Id(), " has gone below 0");
        return log.Remote("ERROR.PersistentComponentController.RemoveReservation",
            "Reserved Refs on PersistentComponent has gone below 0");
    }
    --mReservedRefs;
    OnHoldersChanged();
}

void PersistentComponentController::ReserveComponents(
    const BaseController& base, std::span<const std::string> ids, bool isReserved) {
    for (const std::string& id : ids) {
        const Ref<PersistentComponentController> component = base.FindObj<PersistentComponentController>(id);
        if (component) isReserved ? component->AddReservation() : component->RemoveReservation();
        else log.Info("Attempted to reserve a PersistentComponentController that does not exist.  Id:", id);
    }
}

// ---- Slots and reservations ----

BaseObjectController* PersistentComponentController::EquippedTo() const {
    for (const auto& holder : Holders())
        if (auto* object = dynamic_cast<BaseObjectController*>(holder.Get()); object && !holder->IsEditPreview())
            return object;
    return nullptr;
}

void PersistentComponentController::GetInfo(std::string& text) const {
    ComponentController::GetInfo(text);
    text += fmt::format("\tisUsed:{}\t{} reservations\tEquipped to {} Hulls", mIsUsed, mReservedRefs, Holders().size());
    for (const auto& holder : Holders())
        if (const auto* object = dynamic_cast<const ObjectController*>(holder.Get());
            object && object->CurrentContext())
            text += "\n\t\t" + object->Id() + " : " + object->Node().GetValueOrElse("type.type", "");
}

static void AddOnce(std::vector<std::string>& list, std::string text) {
    if (std::ranges::find(list, text) == list.end()) list.push_back(std::move(text));
}

std::vector<std::string> PersistentComponentController::GetUniquePersistentComponents(const BaseController& base) {
    std::vector<std::string> paths;
    for (const auto& component : base.FindAllObjectsOf<PersistentComponentController>())
        AddOnce(paths, "/objects." + component->Node().GetValueOrElse("type.type", ""));
    return paths;
}

std::vector<std::string> PersistentComponentController::GetEquippedListOfPersistentType(
    const BaseController& base, Text itemType) {
    std::vector<std::string> paths;
    for (const auto& component : base.FindAllObjectsOf<PersistentComponentController>())
        if (const auto* holder = component->EquippedTo();
            holder && component->Node().GetValueOrElse("type.type", "") == itemType)
            AddOnce(paths, holder->FullContextStr());
    return paths;
}

// ---- Numbers of the player's components ----

bool PersistentComponentController::IsPersistentComponentWithToken(const Context& definition) {
    return IsPersistentComponent(definition) || definition.GetValueOrElse("isPersistent", 0) != 0;
}

bool PersistentComponentController::HasFreePersistentWithToken(const Context& definition) {
    if (IsPersistentComponent(definition)) return HasUnusedComponent(definition);
    return IsPersistentComponentWithToken(definition)
        && definition.GetValueOrElse("consumableContext.displayCount", 0) > 0;
}

bool PersistentComponentController::PlayerHasComponent(const Context& definition, bool includesReplacement) {
    return definition.GetValueOrElse("cur", 0) > 0 || (includesReplacement && HasUnusedComponent(definition));
}

}  // namespace qd
