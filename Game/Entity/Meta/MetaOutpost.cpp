#include "Game/Entity/Meta/MetaOutpost.h"
#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

void MetaOutpost::Dispose() {
    mCollapse.Shown.End();
    mRecapture.Shown.End();
    MetaObject::Dispose();
}

void MetaOutpost::SetController(ObjectController* controller) {
    MetaObject::SetController(controller);
    mOutpost = dynamic_cast<MiningOutpostController*>(controller);
}

void MetaOutpost::RegisterForControllerEvents() {
    MetaObject::RegisterForControllerEvents();
    if (!mOutpost) return;
    mOutpost->OnMiningOutpostStateChanged.Add<&MetaOutpost::RefreshLabel>(this);
    mOutpost->OnMiningOutpostBanked.Add<&MetaOutpost::OnBanked>(this);
}

Stance MetaOutpost::GetStance() const {
    if (!mOutpost || mOutpost->AllianceId() == AllianceInfo::NONE) return Stance::NONE;
    return mOutpost->IsAlliedWithLocalPlayer() ? Stance::ALLIED : Stance::WAR;
}

std::string MetaOutpost::SecondLine() const {
    if (!mOutpost) return {};
    if (mOutpost->IsInBattle()) return "[/s.map_in_battle]";
    if (mOutpost->CurrentState() == MiningOutpostController::COLLAPSED) return "[/s.map_collapsed]";
    return mOutpost->CollapsingTimer().IsRunning() ? "[/s.map_collapses]" : "";
}

// `what` is "collapse" or "recapture". For "recapture", the result is empty if the outpost can't be recaptured.
std::string MetaOutpost::EffectNameOf(std::string_view what) const {
    const Stance stance = GetStance();
    const bool hasCollapsed = mOutpost->CurrentState() == MiningOutpostController::COLLAPSED;
    if ((stance == Stance::NONE || hasCollapsed) && what == "recapture") return {};
    std::string_view owner = stance == Stance::ALLIED ? "player" : "enemy";
    if (stance == Stance::NONE) owner = "unowned";
    std::string name = "solar_meta/outpost/solar_meta_outpost_";
    ((name += owner) += '_') += what;
    return name + (mOutpost->IsInBattle() ? "_attack_01" : "_01");
}

void MetaOutpost::Sign::Show(std::string name, const Vector2& seen, float unit) {
    if (name != Name) {
        Shown.End();
        Name = std::move(name);
        if (!Name.empty()) Shown = FxManager::Inst().CreateFxObject(Name, seen);
    }
    if (FxObject* shown = Shown.Get()) {
        shown->SetPosition(seen);
        shown->Intensity = unit;
    }
}

void MetaOutpost::Render(const Vector2& place) {
    MetaObject::Render(place);
    if (!mOutpost) return;
    mSeen = ISceneView::Current()->ToDisplayPos(place);
    const float unit = View().InterfaceUnit();
    mCollapse.Show(mOutpost->CollapsingTimer().IsRunning() ? EffectNameOf("collapse") : "", mSeen, unit);
    mRecapture.Show(mOutpost->IsRecaptureOpen() ? EffectNameOf("recapture") : "", mSeen, unit);
    if (std::string line = SecondLine(); line != mShownLine) {
        mShownLine = std::move(line);
        RefreshLabel();
    }
}

void MetaOutpost::OnBanked() {
    for (const char* effect : {"solar_fx/solar_bank_01", "solar_fx/solar_bank_02"})
        if (FxObject* shown = FxManager::Inst().CreateFxObject(effect, mSeen).Get())
            shown->Intensity = View().InterfaceUnit();
}

}  // namespace qd
