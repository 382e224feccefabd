#include "Game/Entity/Combat/ShipRing.h"
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

static constexpr std::string_view GROUND = "shipsbot";
static constexpr int QUADS = 40;

ShipRing::ShipRing(CombatEntityType type) : mType(type) {
    mShadow = GameFactory::Inst().CreateShape("shipring/shadow", GROUND);
    mDisc = GameFactory::Inst().CreateShape("shipring/disc", GROUND);
    mEdge = GameFactory::Inst().CreateShape("shipring/edge", GROUND);
    if (mEdge) mEdge->SetNumQuads(QUADS);
}

void ShipRing::Dispose() {
    SafeDispose(mShadow);
    SafeDispose(mDisc);
    SafeDispose(mEdge);
    SafeDispose(mArcs);
    Disposable::Dispose();
}

void ShipRing::SetVisible(bool value) {
    for (const Ref<GfxShape>& shape : {mShadow, mDisc, mEdge})
        if (shape) shape->SetVisible(value);
    for (const Ref<GfxShape>& arc : mArcs) arc->SetVisible(value && mIsTargeted);
}

void ShipRing::SetTargeted(bool value) {
    if (std::exchange(mIsTargeted, value) == value) return;
    while (value && mArcs.size() < ARCS) {
        const Ref<GfxShape> arc = GameFactory::Inst().CreateShape("shipring/target", GROUND);
        if (!arc) break;
        mArcs.push_back(arc);
    }
    for (const Ref<GfxShape>& arc : mArcs) arc->SetVisible(value);
}

static void Place(GfxShape& ring, const Vector2& middle, const Vector2& radius, float width) {
    ring.SetArcPosition(middle.x, middle.y);
    ring.SetArcRadiuses(radius.x - width / 2, radius.y - width / 2, radius.x + width / 2, radius.y + width / 2);
}

void ShipRing::Update(const Vector2& middle, float radius, float dt) {
    const ScrollCamera* camera = ISceneView::Current() ? ISceneView::Current()->GetScrollCamera() : nullptr;
    if (!camera || !mDisc || !mEdge) return;
    constexpr float TURN = MathUtils::PI / 2 / 3, BREATH = 0.015f, BREATHS = MathUtils::TWO_PI / 1.6f;
    constexpr float NEAR_DISC = 0.1f, FAR_DISC = 0.16f, LINE = 0.85f;
    mTime += dt;
    const float zoom = std::clamp(camera->GetZoom(), 0.f, 1.f), pixel = camera->CurrentZoomSizeMultiplier();
    const Vector2 half = Vector2(radius, radius * MathUtils::SQRT1_2)
        * (mIsSelected ? 1 + BREATH * (1 + std::sin(mTime * BREATHS)) : 1);
    Color32 color = ColorOf(mType);
    const auto opaque = [](float part) { return static_cast<uint8_t>(255 * part); };
    mDisc->SetColor({color.r, color.g, color.b, opaque(std::lerp(NEAR_DISC, FAR_DISC, zoom))});
    mDisc->SetArcPosition(middle.x, middle.y);
    mDisc->SetArcRadiuses(0, 0, half.x, half.y);
    if (mShadow) {
        mShadow->SetArcPosition(middle.x, middle.y);
        mShadow->SetArcRadiuses(0, 0, half.x, half.y);
    }
    mEdge->SetColor({color.r, color.g, color.b, opaque(mIsSelected ? 1 : LINE)});
    Place(*mEdge, middle, half, (mIsSelected ? 16.f : 10.f) * pixel);
    if (!mIsTargeted) return;
    for (size_t i = 0; i < mArcs.size(); ++i) {
        mArcs[i]->SetArcAngles(mTime * TURN + MathUtils::TWO_PI / ARCS * static_cast<float>(i), MathUtils::PI / 5);
        Place(*mArcs[i], middle, half * 1.1f, 16 * pixel);
    }
}

}  // namespace qd
