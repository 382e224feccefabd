#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

const LineTable<MetaMarketController> MetaMarketController::LINES{
    // where the market is, and how long it stays
    {decltype(LINES)::On<&MetaMarketController::OnBlackMarketInit>("bm")},
};

void MetaMarketController::Init() {
    MetaObjectController::Init();
    SetTimer(0);
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 0);
    AttachWhoElseIsHere(nullptr);  // the server may have sent a docked fleet before this market
}

void MetaMarketController::AttachWhoElseIsHere(const MetaFleetController* leaving) {
    const Ref<MetaController> map = Controller();
    if (!map) return;
    for (const auto& fleet : map->FindAllObjectsOf<MetaFleetController>())
        if (fleet.Get() != leaving && !fleet->IsDisposed() && fleet->GetAttachedBlackedMarket() == this)
            AttachPlayerFleet(*fleet);
}

void MetaMarketController::OnBlackMarketInit(LineSubject, int x, int y, int /*speed*/, float remaining, float start) {
    SetPos({x, y});
    SetTimer(remaining / 1000);
    if (remaining == start) OnBlackMarketSpawn.Raise();
    SetConstVarsLoaded();
    TriggerContextMenuStateChange();  // an open menu shows the market's remaining time
}

void MetaMarketController::AttachPlayerFleet(MetaFleetController& fleet) {
    if (!fleet.IsOwnedByLocalPlayer()) return;
    if (const Ref<MetaFleetController> old = AttachedPlayerFleet()) DetachFleet(*old);
    log.Info("Attaching player fleet: ", fleet.Id());
    mAttachedPlayerFleet = &fleet;
    fleet.OnDisposed.Add<&MetaMarketController::OnAttachedPlayerFleetDisposed>(this);
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 1);
    SetActivityState(ACTIVITY_PLAYER_DOCKED);
}

void MetaMarketController::DetachPlayerFleet(MetaFleetController& fleet) {
    if (AttachedPlayerFleet() != &fleet) return;
    DetachFleet(fleet);
    ShowNoDockedFleet();
    AttachWhoElseIsHere(&fleet);
}

void MetaMarketController::DetachFleet(MetaFleetController& fleet) {
    log.Info("Detaching player fleet: ", fleet.Id());
    fleet.OnDisposed.Remove<&MetaMarketController::OnAttachedPlayerFleetDisposed>(this);
    mAttachedPlayerFleet = nullptr;
}

void MetaMarketController::OnAttachedPlayerFleetDisposed() {
    mAttachedPlayerFleet = nullptr;
    ShowNoDockedFleet();
    AttachWhoElseIsHere(nullptr);
}

void MetaMarketController::ShowNoDockedFleet() {
    if (!CurrentContext()) return;
    Node().SetItem(CONTEXT_HAS_DOCKED_PLAYER_FLEET, 0);
    SetActivityState(ACTIVITY_IDLE);
}

}  // namespace qd
