#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Data/StatusFxParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ICommonView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

static constexpr float SECONDS_OF_RING = 5;             // so long its picture's frames run

StatusIcons::StatusIcons(StatusModifiers& status, std::string_view looks) : mLooks(looks) {
    status.OnStatusModifiersUpdate.Add<&StatusIcons::OnModifier>(this);
    status.OnProcessStatusCommand.Add<&StatusIcons::OnCommand>(this);
}
void StatusIcons::FollowTriggers(ShipTriggers& triggers) { triggers.OnConditionalTriggerEffectUpdated.Add<&StatusIcons::OnTrigger>(this); }
void StatusIcons::Dispose() {
    SafeDispose(mRow);
    Disposable::Dispose();
}

void StatusIcons::OnModifier(std::string_view modifier, float left) {
    if (!mRow && left <= 0) return;
    if (!mRow) {
        const RealtimeParameters<IconStatusParam> looks(mLooks);
        mRow = New<StatusEffects>(looks.Data() ? looks.Data()->StatusFxPlacements : std::vector<FxPlacementStatusParam>());
    }
    mRow->EffectsUpdate(modifier, left, SECONDS_OF_RING);
}
void StatusIcons::OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command) {
    if (mRow) mRow->ProcessCommand(modifier, command);
}
// The ring fills while it builds up, and runs out while it works.
void StatusIcons::OnTrigger(const ShipTriggers::ConditionalTriggerEffect& effect) {
    if (!effect.EffectActionState.empty()) OnModifier(effect.EffectActionState, effect.IsBuildingUp() ? std::max(effect.BuildUp, 0.01f) : effect.Progress());
}

void StatusIcons::Update(const Vector2& above) {
    const ScrollCamera* camera = mRow && ICommonView::Current() ? ICommonView::Current()->GetScrollCamera() : nullptr;
    if (!camera) return;
    constexpr float HEIGHT = 30, MIDDLE = 18;           // of an icon, in pixels; the row itself counts in units of the game
    const float pixel = camera->CurrentZoomSizeMultiplier();
    mRow->RenderFX(above + Vector2(0, HEIGHT - MIDDLE * pixel), -1, pixel);
}

}  // namespace qd
