#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

const LineTable<MetaMarketController> MetaMarketController::LINES{
    {decltype(LINES)::On<&MetaMarketController::OnBlackMarketInit>("bm")}};

void MetaMarketController::Init() {
    MetaObjectController::Init();
    SetTimer(0);
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 0);
    for (const auto& fleet : Controller()->FindAllObjectsOf<MetaFleetController>())
        if (fleet->GetAttachedBlackedMarket() == this) AttachPlayerFleet(*fleet);  // it was told of earlier
}

void MetaMarketController::OnBlackMarketInit(LineSubject, int x, int y, int /*speed*/, float remaining, float start) {
    SetPos({x, y});
    SetTimer(remaining / 1000);
    if (remaining == start) OnBlackMarketSpawn.Raise();
    SetConstVarsLoaded();
}

void MetaMarketController::AttachPlayerFleet(MetaFleetController& fleet) {
    if (!fleet.IsOwnedByLocalPlayer()) return;
    if (const Ref<MetaFleetController> old = AttachedPlayerFleet()) DetachPlayerFleet(*old);
    log.Info("Attaching player fleet: ", fleet.Id());
    mAttachedPlayerFleet = &fleet;
    fleet.OnDisposed.Add<&MetaMarketController::OnAttachedPlayerFleetDisposed>(this);
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 1);
    SetActivityState(ACTIVITY_PLAYER_DOCKED);
}

void MetaMarketController::DetachPlayerFleet(MetaFleetController& fleet) {
    if (AttachedPlayerFleet() != &fleet) return;
    log.Info("Detaching player fleet: ", fleet.Id());
    fleet.OnDisposed.Remove<&MetaMarketController::OnAttachedPlayerFleetDisposed>(this);
    OnAttachedPlayerFleetDisposed();
}

void MetaMarketController::OnAttachedPlayerFleetDisposed() {
    mAttachedPlayerFleet = nullptr;
    if (!CurrentContext()) return;
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 0);
    SetActivityState(ACTIVITY_IDLE);
}

}  // namespace qd
