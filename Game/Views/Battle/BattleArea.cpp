#include "Game/Views/Battle/BattleArea.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

BattleArea::BattleArea(const IsoCartXForms& iso, const Vector2& middle, float radius, Edge edge)
    : mMiddle(iso.serverToIsoCoords(middle)),
      mHalf(iso.serverToIsoLength({1, 0}, radius), iso.serverToIsoLength({0, 1}, radius)) {
    constexpr int QUADS = 200;
    constexpr float DASHES = 72;
    mEdge = GameFactory::Inst().CreateShape(
        edge == Edge::LETS_ESCAPE ? "shipcombatui/arccap_escaperange" : "shipcombatui/arccap_combatrange", "shipsbot");
    mBeyond = GameFactory::Inst().CreateShape("battlearea/beyond", "shipsbot");
    for (const Ref<GfxShape>& ring : {mEdge, mBeyond})
        if (ring) {
            ring->SetArcPosition(mMiddle.x, mMiddle.y);
            ring->SetNumQuads(QUADS);
            ring->SetTexCoordRepeat({DASHES, 1});
        }
}

void BattleArea::Dispose() {
    SafeDispose(mEdge);
    SafeDispose(mBeyond);
    Disposable::Dispose();
}

void BattleArea::ShowEdge(bool isShown) {
    for (const Ref<GfxShape>& ring : {mEdge, mBeyond})
        if (ring) ring->SetVisible(isShown);
}

void BattleArea::Update(float dt) {
    constexpr float LINE = 8, BAND = 26;  // widths of the edge's line and of the band beyond it, in pixels
    const ScrollCamera* camera = ISceneView::Current() ? ISceneView::Current()->GetScrollCamera() : nullptr;
    const float pixel = camera ? camera->CurrentZoomSizeMultiplier() : 1;
    const auto place = [&](GfxShape& ring, float from, float to) {
        ring.SetArcRadiuses(mHalf.x + from, mHalf.y + from, mHalf.x + to, mHalf.y + to);
    };
    if (mEdge) {
        place(*mEdge, -LINE / 2 * pixel, LINE / 2 * pixel);
        mEdge->Update(dt);
    }
    if (mBeyond) place(*mBeyond, 0, BAND * pixel);
}

bool BattleArea::Contains(const Vector2& place) const {
    return mHalf.x < 1 || mHalf.y < 1 || length((place - mMiddle) / mHalf) <= 1;
}

Vector2 BattleArea::ClampPosition(const Vector2& from, const Vector2& to) const {
    constexpr float INSIDE_BELOW = 0.9999f;
    if (mHalf.x < 1 || mHalf.y < 1) return to;
    // The server may send a position that is very far away. The numbers below are squared and must not overflow.
    constexpr float FARTHEST = 1e4f;
    // in these units, the edge is a circle of radius 1
    const Vector2 begin = (from - mMiddle) / mHalf, end = clamp((to - mMiddle) / mHalf, -FARTHEST, FARTHEST);
    const Vector2 way = end - begin;
    if (length(end) <= INSIDE_BELOW) return to;
    const float square = dot(way, way), along = -dot(begin, way);
    const float rest = along * along - square * (dot(begin, begin) - INSIDE_BELOW * INSIDE_BELOW);
    const float root = rest > 0 ? std::sqrt(rest) : 0;
    const float part = square > 0 ? (along + root) / square : 0;
    const Vector2 found = begin + way * std::clamp(part, 0.f, 1.f);
    return mMiddle + (length(found) > INSIDE_BELOW ? Normalized(found) * INSIDE_BELOW : found) * mHalf;
}

}  // namespace qd
