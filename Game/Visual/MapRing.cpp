#include "Game/Visual/MapRing.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"
#include <numbers>

namespace qd {

static constexpr float TURN = 2 * std::numbers::pi_v<float>;
static constexpr float FILL = 0.15f;  // the opacity of the ring's inside

MapRing::MapRing()
    : mFill(GameFactory::Inst().CreateShape("map/disc", "ground")),
      mEdge(GameFactory::Inst().CreateShape("map/ring", "ground")) {}

void MapRing::Dispose() {
    SafeDispose(mFill);
    SafeDispose(mEdge);
    for (Ref<GfxShape>& arc : mArcs) SafeDispose(arc);
    Disposable::Dispose();
}

void MapRing::SetColor(Color32 color) {
    if (!mFill || !mEdge) return;
    mEdge->SetColor(color);
    mFill->SetColor({color.r, color.g, color.b, static_cast<uint8_t>(static_cast<float>(color.a) * FILL)});
}

void MapRing::SetVisible(bool value) {
    for (GfxShape* shape : {mFill.Get(), mEdge.Get()})
        if (shape) shape->SetVisible(value);
}

void MapRing::SetChosen(bool value) {
    mIsChosen = value;
    for (Ref<GfxShape>& arc : mArcs) {
        if (!arc && value) arc = GameFactory::Inst().CreateShape("map/chosen", "ground");
        if (arc) {
            arc->SetVisible(value);
            arc->SetNumQuads(10);
        }
    }
}

void MapRing::SetLine(GfxShape& shape, const Vector2& place, float radius, float width) const {
    shape.SetArcPosition(place.x, place.y);
    shape.SetArcRadiuses(radius - width / 2, radius - width / 2, radius + width / 2, radius + width / 2);
}

void MapRing::Show(const Vector2& place, float radius, float unit) {
    // `EDGE` and `CHOSEN_EDGE` are widths of lines with their glow. The line itself is a third as wide.
    constexpr float EDGE = 11, CHOSEN_EDGE = 16, GAP = 1.2f, SECONDS_A_TURN = 12, LENGTH = 0.4f;
    if (!mFill || !mEdge) return;
    SetLine(*mFill, place, radius / 2, radius);
    SetLine(*mEdge, place, radius, (mIsChosen ? CHOSEN_EDGE : EDGE) * unit);
    if (!mIsChosen) return;
    const float turned = static_cast<float>(std::fmod(TimeManager::GetTimeSeconds() / SECONDS_A_TURN, 1)) * TURN;
    for (size_t i = 0; i < ARCS; ++i) {
        if (!mArcs[i]) continue;
        SetLine(*mArcs[i], place, radius * GAP, CHOSEN_EDGE * unit);
        mArcs[i]->SetArcAngles(turned + TURN * static_cast<float>(i) / ARCS, TURN / ARCS * LENGTH);
    }
}

}  // namespace qd
