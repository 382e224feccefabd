#include "Game/Views/Maps/WarpEffects.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/ICommonView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"

namespace qd {

WarpEffects::WarpEffects(MetaController& map) {
    map.Warps().OnWarp.Add<&WarpEffects::OnWarp>(this);
    map.Warps().OnWarpCancel.Add<&WarpEffects::OnWarpCancel>(this);
    for (const auto& [id, warp] : map.Warps().All())
        if (!warp->Displayed) OnWarp(*warp);
}

void WarpEffects::OnWarp(MetaWarpController& warp) {
    warp.Displayed = true;
    if (!warp.IsWarpAlive()) return;
    mWaiting.emplace_back(&warp);
}

void WarpEffects::OnWarpCancel(std::string_view fleetId) {
    std::erase_if(
        mWaiting, [&](const WeakRef<MetaWarpController>& warp) { return !warp || warp->MetaFleetId() == fleetId; });
}

void WarpEffects::Update(float /*dt*/) {
    constexpr float UNTIL_FLASH = 0.9f;  // seconds from the beginning of the effect
    std::erase_if(mWaiting, [](const WeakRef<MetaWarpController>& warp) {
        if (!warp || warp->IsDisposed() || !warp->IsWarpAlive()) return true;
        if ((1 - warp->Progress()) * warp->Duration() > UNTIL_FLASH) return false;
        const Vector2 seen = ICommonView::Current()->ToDisplayPos(warp->Pos());
        if (FxObject* shown = FxManager::Inst().CreateFxObject("warps/" + warp->WarpURL().WarpURL, seen).Get())
            shown->Intensity = Gfx::Inst().CurrentWorldToScreenVerticalMultiplier;
        AudioEngine::PlayBank(warp->WarpURL().WarpBank, nullptr, {seen, 0});
        return true;
    });
}

}  // namespace qd
