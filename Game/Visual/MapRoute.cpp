#include "Game/Visual/MapRoute.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

void MapRoute::Dispose() {
    for (Ref<GfxShape>& piece : mPieces) SafeDispose(piece);
    Disposable::Dispose();
}

void MapRoute::Hide() {
    for (const Ref<GfxShape>& piece : mPieces) piece->SetVisible(false);
}

// Draws each piece of the route from its end to its start, so that its dashes move towards the fleet's goal.
void MapRoute::Show(std::span<const Vector2> places, float unit) {
    constexpr float WIDTH = 13;
    while (mPieces.size() + 1 < places.size()) {
        const Ref<GfxShape> piece = GameFactory::Inst().CreateShape("fleetmovement/moving", mLayer);
        if (!piece) return;
        mPieces.push_back(piece);
    }
    Hide();
    const double now = TimeManager::GetTimeSeconds();
    // where in the texture the next piece begins, so that its dashes continue those of the last piece
    float behind = 0;
    for (size_t i = places.size() - 1; i > 0; --i) {
        GfxShape& piece = *mPieces[i - 1];
        piece.SetVisible(true);
        piece.SetColor(mColor);
        piece.SetWidth(WIDTH * unit);
        piece.UVScaleOffset(1 / unit, 1, 0, 0);  // keeps the dashes equally long at each zoom
        piece.SetLine(places[i], places[i - 1]);
        const float speed = piece.Descr()->ScrollSpeedU;
        piece.SetTimeAccum(static_cast<float>(std::fmod(now, 1000)) + (speed > 0 ? behind / speed : 0));
        piece.Update(0);
        behind += piece.Descr()->ScaleU / unit * distance(places[i], places[i - 1]) / 100;
    }
}

}  // namespace qd
