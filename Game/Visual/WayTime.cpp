#include "Game/Visual/WayTime.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

WayTime::WayTime(MapLabels& labels, std::string_view text, Context* node)
    : mText(New<MapLabel>(labels)), mPlate(GameFactory::Inst().CreateShape("map/chip", "ways")) {
    mText->SetTexts(std::string(text), {}, node);
    mText->SetImportance(MapLabel::CHOSEN);
    mText->SetColors({189, 238, 255}, {});
}

void WayTime::Dispose() {
    SafeDispose(mText);
    SafeDispose(mPlate);
    Disposable::Dispose();
}

Rect WayTime::AreaAt(const Vector2& place, float unit, Side side) const {
    constexpr float APART = 10;
    const Vector2 size = mText->NameArea().Size();
    return {
        place.x - size.x / 2, place.y + (side == Side::BELOW ? APART * unit : -APART * unit - size.y), size.x, size.y};
}

void WayTime::Show(const Vector2& place, float unit, Side side) {
    constexpr float ROOM = 1.3f, MIDDLE = 0.42f;  // of its line, where the digits are
    mText->SetVisible(true);
    mText->SetPlace({place.x, AreaAt(place, unit, side).y}, unit);
    if (!mPlate) return;
    mPlate->SetVisible(mText->IsSeen());
    const Rect time = mText->NameArea();
    mPlate->SetWidth(time.height * ROOM);
    const float digits = time.y + time.height * MIDDLE;
    mPlate->SetLine({time.x, digits}, {time.Max().x, digits});
}

void WayTime::Hide() {
    mText->SetVisible(false);
    if (mPlate) mPlate->SetVisible(false);
}

}  // namespace qd
