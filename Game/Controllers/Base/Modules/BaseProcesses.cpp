#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Doors/RootView.h"
#include <cmath>

namespace qd {

static const ContextPath AMOUNT("amount"), CAPACITY("cargo_capacity"), HEALTH("health");
static constexpr size_t FLEET_SLOTS_MAX = 100;

// ---- Timers that can be finished for coins ----

void ProgressWithCostProcess::Init(Ref<Call> onComplete, double duration, double completed, Ref<Context> context) {
    ProgressProcess::Init(std::move(onComplete), duration, completed, std::move(context));
    WriteHelp();
}

float ProgressWithCostProcess::DurationMinusFree() const {
    return std::max(Duration() - static_cast<float>(doors::RootView::FreeTimeSeconds()), 0.f);
}

void ProgressWithCostProcess::WriteHelp() {
    const Ref<Context> context = GetContext();  // a `Ref`, as event handlers for the values below may delete the node
    if (!context) return;
    const float charged = DurationMinusFree();
    context->SetItem("helped", mHelped);
    context->SetItem("helpTime", mHelpTime);
    context->SetItem("helpTimePercent", charged > 0 ? static_cast<float>(mHelpTime) / charged : 0.f);
}

void ProgressWithCostProcess::Help(int helped, int seconds) {
    mHelped = helped;
    mHelpTime = seconds;
    WriteHelp();
    UpdateCost();
}

void ProgressWithCostProcess::UpdateCost() {
    mCost = doors::RootView::CalculateInstantCost(Remaining(), static_cast<float>(mHelpTime));
    if (const Ref<Context> context = GetContext()) context->SetItem("instCost", mCost);
}

void ProgressWithCostProcess::UpdateProgress() {
    ProgressProcess::UpdateProgress();
    UpdateCost();
    const float charged = DurationMinusFree();
    if (const Ref<Context> context = GetContext())
        context->SetItem("timeUntilFree", charged > 0 ? Elapsed() / charged : 1.f);
}

// ---- Repairs ----

RepairProcess::RepairProcess(Ref<Context> module) : mModule(std::move(module)) {
    DebugUtils::Assert(mModule->TryGetValue(HEALTH, mInitialHealth), "Failed to find health context value");
}

void RepairProcess::ReadHealth() {
    if (mInitialHealth >= 1) mInitialHealth = mModule->GetValueOrElse(HEALTH, mInitialHealth);
}

void RepairProcess::UpdateProgress() {
    ProgressWithCostProcess::UpdateProgress();
    if (!IsDisposed()) mModule->SetItem(HEALTH, mInitialHealth + Progress() * (1 - mInitialHealth));
}

void RepairFleet::Reset(double duration, double completed, IfComplete ifComplete) {
    const std::vector<Ship> last = std::exchange(mShips, {});
    mNext = 0;
    const std::string repairs = mRepairYard->GetValueOrElse("repairs", "");
    const Context* slots = repairs.empty() ? nullptr : mRepairYard->Exists("repairing.slots");
    if (slots)
        for (std::string_view key : slots->Keys()) {
            size_t index = 0;
            Context* slot = slots->Exists(key);
            if (!FromText(key, index) || index >= FLEET_SLOTS_MAX || !slot) {
                log.Error("A fleet in repair has no ship in slot ", key);
                continue;
            }
            if (mShips.size() <= index) mShips.resize(index + 1);
            // The ship's "health" now shows the progress of the repair, so the health at the start is kept here.
            const bool isKnown = index < last.size() && last[index].Slot.Get() == slot;
            mShips[index] = {0, isKnown ? last[index].Health : slot->GetValueOrElse(HEALTH, 0.f), slot};
        }
    const float scale = mRepairYard->GetValueOrElse("repairmod", 1.f);
    float end = 0;
    size_t ship = 0;
    for (std::string_view part : Split(repairs, ':')) {
        float seconds = 0;
        if (ship == mShips.size()) break;
        if (FromText(part, seconds)) end += scale * std::max(seconds, 0.f);
        mShips[ship].EndTime = end;
        ++ship;
    }
    ProgressWithCostProcess::Reset(duration, completed, ifComplete);
}

void RepairFleet::UpdateProgress() {
    ProgressWithCostProcess::UpdateProgress();
    const float now = Elapsed();
    while (!IsDisposed() && mNext < mShips.size()) {
        const Ship ship = mShips[mNext];
        const float begin = mNext > 0 ? mShips[mNext - 1].EndTime : 0;
        const bool isWell = now >= ship.EndTime;
        if (isWell) ++mNext;
        if (ship.Slot)
            ship.Slot->SetItem(
                HEALTH, isWell ? 1.f : ship.Health + (now - begin) / (ship.EndTime - begin) * (1 - ship.Health));
        if (!isWell) break;
    }
}

// ---- Production ----

ProductionProcess::ProductionProcess(Ref<Context> module, std::string_view modulePath) : mModule(std::move(module)) {
    mProduces = mModule->GetValueOrElse("type.produces", "");
    if (mProduces.empty()) return;
    for (const char* path : {"prodRefund", "prod.prodRefund"}) {
        mRefund = mModule->Exists(path);
        if (mRefund) return;
    }
    mRefund = mModule->Get("prod.prodRefund");
    mRefund->SetItem(mProduces, 0);
    mRefund->SetItem("_inherits", ">/" + std::string(modulePath) + ".type.refund");
}

void ProductionProcess::UpdateProgress() {
    ProgressProcess::UpdateProgress();
    const float amount = Progress() * mModule->GetValueOrElse(CAPACITY, 0.f);
    if (const Ref<Context> context = GetContext()) context->SetItem(AMOUNT, amount);
    if (mRefund && !IsDisposed())
        mRefund->SetItem(mProduces, ToInt(amount) + mModule->GetValueOrElse("type.refund." + mProduces, 0));
}

void GoldProductionProcess::UpdateProgress() {
    ProgressProcess::UpdateProgress();
    if (const Ref<Context> context = GetContext())
        context->SetItem(AMOUNT, ToInt(std::floor(Progress() * mModule->GetValueOrElse(CAPACITY, 0.f))));
}

void GoldProductionProcess::WriteDefaultData(Context& context) {
    ProgressProcess::WriteDefaultData(context);
    context.SetItem(AMOUNT, 0);
}

void AsteroidProcess::UpdateProgress() {
    ProgressProcess::UpdateProgress();
    if (const Ref<Context> context = GetContext()) context->SetItem("curPow", ToInt((1 - Progress()) * mPower));
}

}  // namespace qd
