#include "Game/Controllers/Base/Ships/EditSession.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"

namespace qd {

BaseObjectController* EditSession::Original() const {
    const Ref<BaseController> base = mDesign.Controller();
    return base && mDesign.CurrentContext()
        ? base->FindObj<BaseObjectController>(mDesign.Node().GetValueOrElse("_inherits.Id", "-1"))
        : nullptr;
}

// ---- Costs ----

void EditSession::WriteCosts() {
    mDesign.Write({{"resCost", 1}, {"cb", 0}});
    for (const Text resource : BaseNames::RESOURCE_TYPES_ALL) {
        const std::string cost = "cost." + std::string(resource);
        mDesign.Write({{cost + ".cost", 0}, {cost + ".resource", ">/instances.base." + std::string(resource)}});
    }
    mDesign.Write({{"fullCost.Time.cost", -1}});
}

void EditSession::ForgetTimes(std::optional<Text> path) {
    if (path)
        mDesign.Write({{std::string(*path) + ".cost.Time.cost", -1}, {std::string(*path) + ".fullCost.Time.cost", -1}});
}

// ---- Used items ----

static bool Replace(std::vector<std::string>& list, std::string_view ids) {
    std::vector<std::string> next;
    if (!ids.empty())
        for (const std::string_view id : Split(ids, ';')) next.emplace_back(id);
    return std::exchange(list, next) != next;
}

bool EditSession::SetTokens(Text ids) {
    const bool isNew = Replace(mTokens, ids);
    CountTokens();
    return isNew;
}

void EditSession::SetRemovedPersistentTokens(Text ids) {
    Replace(mRemovedTokens, ids);
    CountTokens();
}

void EditSession::CountTokens() {
    if (mHasEnded) return;
    ReleaseTokens();
    Use(mTokens, 1);
    Use(mRemovedTokens, -1);
}

void EditSession::ReleaseTokens() {
    for (const auto& item : std::exchange(mUsed, {}))
        if (!item->IsDisposed()) item->SetUsedValue(0);
}

void EditSession::Use(const std::vector<std::string>& components, int step) {
    const Ref<BaseController> base = mDesign.Controller();
    if (!base) return;
    for (const std::string& id : components) {
        const std::string itemId = id.empty()
            ? ""
            : Context::Root().GetValueOrElse("instances.base." + id + ".type.consumableContext.Id", "");
        const Ref<ConsumableController> item = base->FindObj<ConsumableController>(itemId);
        if (!item) continue;
        if (std::ranges::find(mUsed, item) == mUsed.end()) mUsed.push_back(item);
        item->IncrementUsedValue(step);
    }
}

// ---- Persistent components ----

void EditSession::Borrow(const std::vector<EquipedComponent>& equipment) {
    const Ref<IComponentController> original = dynamic_cast<IComponentController*>(Original());
    if (!original || mHasEnded || std::exchange(mHasBorrowed, true)) return;
    for (const EquipedComponent& entry : std::vector(equipment)) {
        if (!dynamic_cast<PersistentComponentController*>(entry.Component.Get())) continue;
        mBorrowed.push_back(entry);
        entry.Component->OnUnequippedFrom(*original, entry.SlotId);
    }
}

void EditSession::GiveBack() {
    const Ref<IComponentController> original = dynamic_cast<IComponentController*>(Original());
    mGivenBack = std::exchange(mBorrowed, {});
    for (const EquipedComponent& entry : mGivenBack)
        if (const auto* object = dynamic_cast<Disposable*>(entry.Component.Get());
            original && Disposable::IsAlive(object))
            entry.Component->OnEquippedTo(*original, entry.SlotId);
}

void EditSession::TakeBack() {
    const Ref<IComponentController> original = dynamic_cast<IComponentController*>(Original());
    if (!original || mHasEnded) return;
    std::erase_if(mGivenBack, [](const EquipedComponent& entry) {
        return !Disposable::IsAlive(dynamic_cast<Disposable*>(entry.Component.Get()));
    });
    mBorrowed = std::exchange(mGivenBack, {});
    for (const EquipedComponent& entry : mBorrowed) entry.Component->OnUnequippedFrom(*original, entry.SlotId);
}

bool EditSession::CanPutBack(Text type, const std::map<std::string, int>& present) const {
    const auto had = mStartingTally.find(std::string(type)), has = present.find(std::string(type));
    return had != mStartingTally.end() && had->second > (has == present.end() ? 0 : has->second);
}

void EditSession::End() {
    GiveBack();
    ReleaseTokens();
    mHasEnded = true;
}

void EditSession::Cancel() {
    const Ref<BaseGatewayConnection> comms = mDesign.Comms();
    if (!comms) return;
    End();
    comms->Cancel(mDesign.Id());
    mDesign.Dispose();
}

}  // namespace qd
