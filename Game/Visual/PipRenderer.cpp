#include "Game/Visual/PipRenderer.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

PipRenderer::PipRenderer(PipType type, bool isFlagship, std::string_view faction)
    : mPipType(type), mIsFlagship(isFlagship), mFaction(faction),
      mIsWanted(ClientSettingsManager::Inst().GetSettingOrElse("meta.showcombatpips", true)) {}

void PipRenderer::Dispose() {
    DeletePipEffect();
    Disposable::Dispose();
}

void PipRenderer::DeletePipEffect() {
    mPip.End();
    mFlag.End();
}

void PipRenderer::UpdatePipStatus(PipType type, bool isFlagship, std::string_view faction) {
    DeletePipEffect();
    mPipType = type;
    mIsFlagship = isFlagship;
    mFaction = faction;
}

std::string_view PipRenderer::GetPipString() const {
    const bool isAlien = mFaction == "Alien";
    switch (mPipType) {
        case PipType::ENEMY: return isAlien ? "fxsystem/pips/enemy_alien" : "fxsystem/pips/enemy_pip";
        case PipType::ENEMY_FLAGSHIP:
            return isAlien ? "fxsystem/pips/enemy_flagship_alien" : "fxsystem/pips/enemy_flagship_pip";
        case PipType::PLAYER_FLAGSHIP: return "fxsystem/pips/player_flagship_pip";
        case PipType::INACTIVE: return "fxsystem/pips/disabled_pip";
        case PipType::INACTIVE_FLAGSHIP: return "fxsystem/pips/disabled_flagship_pip";
        default: return "fxsystem/pips/player_pip";
    }
}

std::string_view PipRenderer::GetFlagString() const {
    if (mPipType == PipType::ENEMY_FLAGSHIP)
        return mFaction == "Alien" ? "fxsystem/pips/flag_alien" : "fxsystem/pips/flag_red";
    return mPipType == PipType::INACTIVE_FLAGSHIP ? "fxsystem/pips/flag_grey" : "fxsystem/pips/flag_blue";
}

void PipRenderer::RenderPips(const Vector2& position) {
    constexpr float MARGIN = 25, MARGIN_ON_PHONES = 45, MARGIN_BY_ZOOM = 60;
    const Camera* camera = Camera::Main();
    const ISceneView* view = ISceneView::Current();
    if (!camera || !view) return;
    const Vector2 half = camera->Size() * Vector2(camera->Aspect(), 1),
                  way = position - Vector2(camera->Object().Position());
    const bool isSeen = glm::all(glm::lessThan(abs(way), half));
    if (isSeen || !mIsWanted || doors::RootView::TutorialState() == TutorialStateType::Active) return DeletePipEffect();
    if (!mPip) mPip = FxManager::Inst().CreateFxObject(GetPipString(), {});
    if (mIsFlagship && !mFlag) mFlag = FxManager::Inst().CreateFxObject(GetFlagString(), {});

    const ScrollCamera* scroll = view->GetScrollCamera();
    const float margin = (GfxQualitySettings::Inst().CurrentDevice == proto::DeviceTypes::Mobile ? MARGIN_ON_PHONES
                                                                                                 : MARGIN)
        + MARGIN_BY_ZOOM * (scroll ? scroll->GetZoom() : 0);
    // how much of the screen the HUD covers at the top, at the bottom and on the left
    constexpr float ABOVE = 70, BELOW = 150, LEFT = 35;  // units of the interface
    constexpr Vector2 MAP(195, 250);
    const float unit = UIEffectsPass::InterfaceUnit(*camera);
    const Vector2 covered = Vector2(way.x < 0 ? LEFT : 0, way.y < 0 ? ABOVE : BELOW) * unit;
    const Vector2 inner = max(half - margin - covered, Vector2(1)), parts = inner / max(abs(way), Vector2(0.001f));
    Vector2 place = way * std::min(parts.x, parts.y);
    // the radar lies in this corner
    const Vector2 corner(half.x - MAP.x * unit, MAP.y * unit - half.y);
    if (corner.x > 0 && corner.y < 0 && place.x > corner.x && place.y < corner.y)
        place *= std::max(corner.x / place.x, corner.y / place.y);
    const Vector2 edge = Vector2(camera->Object().Position()) + place;
    for (const FxHandle& mark : {mPip, mFlag}) {
        FxObject* fx = mark.Get();
        if (!fx) continue;
        fx->SetVisible(mIsVisible);
        fx->SetPosition(UIEffectsPass::FromGame(edge, *camera));
    }
    // Turns the mark outwards. `Dir` is also the mark's speed, so a tiny value keeps it in its place.
    if (FxObject* pip = mPip.Get()) pip->Dir = Normalized(way) * 0.001f;
}

}  // namespace qd
