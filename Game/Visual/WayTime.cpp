#include "Game/Visual/WayTime.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

WayTime::WayTime(MapLabels& labels, std::string_view text, Context* node)
    : mText(New<MapLabel>(labels)), mPlate(GameFactory::Inst().CreateShape("map/chip", "fxst5lerp")) {
    mText->SetTexts(std::string(text), {}, node);
    mText->SetImportance(MapLabel::CHOSEN);
    mText->SetColors({189, 238, 255}, {});
}

void WayTime::Dispose() {
    SafeDispose(mText);
    SafeDispose(mPlate);
    Disposable::Dispose();
}

void WayTime::Show(const Vector2& middle, float unit) {
    constexpr float ABOVE = 10, ROOM = 1.3f;
    mText->SetVisible(true);
    mText->SetPlace(middle + Vector2(0, ABOVE * unit), unit);
    if (!mPlate) return;
    mPlate->SetVisible(mText->IsSeen());
    const Rect time = mText->NameArea();
    mPlate->SetWidth(time.height * ROOM);
    mPlate->SetLine({time.x, time.Center().y}, {time.Max().x, time.Center().y});
}

void WayTime::Hide() {
    mText->SetVisible(false);
    if (mPlate) mPlate->SetVisible(false);
}

}  // namespace qd
