#include "Game/Entity/Combat/StatusIcons.h"
#include "Game/Data/StatusFxParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ICommonView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

static constexpr float SECONDS_OF_RING = 5;  // so long its picture's frames run

StatusIcons::StatusIcons(StatusModifiers& status, std::string_view looks) : mLooks(looks) {
    status.OnStatusModifiersUpdate.Add<&StatusIcons::OnModifier>(this);
    status.OnProcessStatusCommand.Add<&StatusIcons::OnCommand>(this);
}

void StatusIcons::FollowTriggers(ShipTriggers& triggers) {
    triggers.OnConditionalTriggerEffectUpdated.Add<&StatusIcons::OnTrigger>(this);
}

void StatusIcons::Dispose() {
    SafeDispose(mRow);
    Disposable::Dispose();
}

void StatusIcons::OnModifier(std::string_view modifier, float left) {
    if (!mRow && left <= 0) return;
    if (!mRow) {
        const RealtimeParameters<IconStatusParam> looks(mLooks);
        mRow = New<StatusEffects>(
            looks.Data() ? looks.Data()->StatusFxPlacements : std::vector<FxPlacementStatusParam>());
    }
    mRow->EffectsUpdate(modifier, left, SECONDS_OF_RING);
}

void StatusIcons::OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command) {
    if (mRow) mRow->ProcessCommand(modifier, command);
}

// The ring fills while it builds up, and runs out while it works.
void StatusIcons::OnTrigger(const ShipTriggers::ConditionalTriggerEffect& effect) {
    if (!effect.EffectActionState.empty())
        OnModifier(
            effect.EffectActionState, effect.IsBuildingUp() ? std::max(effect.BuildUp, 0.01f) : effect.Progress());
}

void StatusIcons::Update(const Vector2& beside) {
    const ScrollCamera* camera = mRow && ICommonView::Current() ? ICommonView::Current()->GetScrollCamera() : nullptr;
    if (!camera) return;
    constexpr float HEIGHT = 30, WIDTH = 31, FIRST = 18;  // of an icon; the middle of the first one, in pixels
    const float pixel = camera->CurrentZoomSizeMultiplier(), half = WIDTH / 2 * static_cast<float>(mRow->Count());
    mRow->RenderFX(beside + Vector2((FIRST + half) * pixel, HEIGHT), -1, pixel);
}

}  // namespace qd
