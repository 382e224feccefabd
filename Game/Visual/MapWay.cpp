#include "Game/Visual/MapWay.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

MapWay::MapWay() : mLine(GameFactory::Inst().CreateShape("fleetmovement/moving", "ground")) {}
void MapWay::Dispose() {
    SafeDispose(mLine);
    Disposable::Dispose();
}
void MapWay::Show(const Vector2& from, const Vector2& to, float unit) {
    constexpr float WIDTH = 13;
    if (!mLine) return;
    mLine->SetVisible(true);
    mLine->SetWidth(WIDTH * unit);
    mLine->UVScaleOffset(1 / unit, 1, 0, 0);            // dashes are as long at each zoom
    mLine->SetLine(to, from);                           // their picture runs back
    mLine->Update(TimeManager::GetDt());
}

}  // namespace qd
