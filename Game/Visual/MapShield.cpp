#include "Game/Visual/MapShield.h"
#include "Game/Visual/GameFactory.h"

namespace qd {

MapShield::MapShield()
    : mSkin(GameFactory::Inst().CreateShape("map/bubble", "fxst5lerp")),
      mEdge(GameFactory::Inst().CreateShape("map/bubbleedge", "fxst5lerp")) {
    for (GfxShape* shape : {mSkin.Get(), mEdge.Get()})
        if (shape) shape->SetNumQuads(48);
}

void MapShield::Dispose() {
    SafeDispose(mSkin);
    SafeDispose(mEdge);
    Disposable::Dispose();
}

void MapShield::SetVisible(bool value) {
    for (GfxShape* shape : {mSkin.Get(), mEdge.Get()})
        if (shape) shape->SetVisible(value);
}

void MapShield::Show(const Vector2& place, float radius, float unit) {
    // `INSIDE` is the part of the radius within which the bubble is transparent.
    constexpr float EDGE = 8, INSIDE = 0.35f;
    const auto lay = [&](GfxShape* shape, float from, float to) {
        if (!shape) return;
        shape->SetArcPosition(place.x, place.y);
        shape->SetArcRadiuses(from, from, to, to);
    };
    lay(mSkin.Get(), radius * INSIDE, radius);
    lay(mEdge.Get(), radius - EDGE * unit / 2, radius + EDGE * unit / 2);
}

}  // namespace qd
