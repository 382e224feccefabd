#include "Game/Views/Maps/WarpEffects.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"

namespace qd {

WarpEffects::WarpEffects(MetaController& map) : mMap(map) {
    map.Warps().OnWarp.Add<&WarpEffects::OnWarp>(this);
    map.Warps().OnWarpCancel.Add<&WarpEffects::OnWarpCancel>(this);
    for (const auto& [id, warp] : map.Warps().All())
        if (!warp->Displayed) OnWarp(*warp);
}

void WarpEffects::Dispose() {
    mSounds->Dispose();
    Disposable::Dispose();
}

void WarpEffects::OnWarp(MetaWarpController& warp) {
    warp.Displayed = true;
    if (warp.IsWarpAlive()) mWaiting.push_back({&warp});
}

void WarpEffects::OnWarpCancel(std::string_view fleetId) {
    std::erase_if(mWaiting, [&](const Waiting& waiting) {
        const bool isOver = !waiting.Warp || waiting.Warp->MetaFleetId() == fleetId;
        if (isOver && waiting.Warp) mSounds->CancelWarpSound(ToText(waiting.Warp->Id()));
        return isOver;
    });
}

// Where the effect is shown. A fleet that leaves the map may be drawn a little beside its position.
Vector2 WarpEffects::PlaceOf(const MetaWarpController& warp) const {
    const ControllerEntities* entities = ControllerEntities::Current();
    const auto* fleet = warp.Type() == MetaWarpController::WarpType::Out
        ? mMap.FindObj<MetaFleetController>(warp.MetaFleetId())
        : nullptr;
    const Entity* shown = fleet && entities ? entities->GetEntityFromController(*fleet) : nullptr;
    return shown ? shown->Pos() : warp.Pos();
}

bool WarpEffects::Show(Waiting& waiting) const {
    constexpr float UNTIL_FLASH = 0.9f;  // seconds from the beginning of the effect to the flash
    const Ref<const MetaWarpController> warp = waiting.Warp.Hold();
    if (!warp || warp->IsDisposed() || !warp->IsWarpAlive()) return true;
    const Vector2 seen = ISceneView::Current()->ToDisplayPos(PlaceOf(*warp));
    const MetaWarp::WarpDetails& look = warp->WarpURL();
    const WarpSounds sounds{.Id = ToText(warp->Id()),
        .Position = {seen, 0},
        .Progress = warp->Progress(),
        .Duration = warp->Duration(),
        .StartBank = std::string(look.StartBank),
        .WarpBank = std::string(look.WarpBank),
        .EndBank = std::string(look.EndBank)};
    if (look.Dynamic && !std::exchange(waiting.IsHeard, true)) mSounds->PlayDynamicWarpSound(sounds);
    if ((1 - warp->Progress()) * warp->Duration() > UNTIL_FLASH) return false;
    if (FxObject* shown = FxManager::Inst().CreateFxObject("warps/" + look.WarpURL, seen).Get())
        shown->Intensity = Gfx::Inst().CurrentWorldToScreenVerticalMultiplier;
    if (!look.Dynamic) mSounds->PlayStaticWarpSound(sounds);
    return true;
}

void WarpEffects::Update(float /*dt*/) {
    std::erase_if(mWaiting, [this](Waiting& waiting) { return Show(waiting); });
}

}  // namespace qd
