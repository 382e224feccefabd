#include "Game/Visual/MapChip.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

MapChip::MapChip(MapLabels& labels, std::string_view text, Context* node, MapLabel::Importance importance)
    : mText(New<MapLabel>(labels)), mPlate(GameFactory::Inst().CreateShape("map/chip", "routes")) {
    mText->SetTexts(std::string(text), {}, node);
    mText->SetImportance(importance);
    mText->SetColors({189, 238, 255}, {});
}

void MapChip::Dispose() {
    SafeDispose(mText);
    SafeDispose(mPlate);
    Disposable::Dispose();
}

Rect MapChip::AreaAt(const Vector2& place, float unit, Side side) const {
    constexpr float GAP = 10;
    const Vector2 size = mText->NameArea().Size(), away = size / 2.f + GAP * unit;
    Vector2 middle = place;
    switch (side) {
        case Side::BELOW: middle.y += away.y; break;
        case Side::ABOVE: middle.y -= away.y; break;
        case Side::LEFT: middle.x -= away.x; break;
        case Side::RIGHT: middle.x += away.x; break;
    }
    return Rect::Between(middle - size / 2.f, middle + size / 2.f);
}

void MapChip::Show(const Vector2& place, float unit, Side side) {
    // `ROOM` is the height of the plate, and `MIDDLE` the place of the digits' middle. Both are multiples of the text's
    // height.
    constexpr float ROOM = 1.3f, MIDDLE = 0.42f;
    mText->SetVisible(true);
    const Rect area = AreaAt(place, unit, side);
    mText->SetPlace({area.Center().x, area.y}, unit);
    if (!mPlate) return;
    mPlate->SetVisible(mText->IsSeen());
    const Rect time = mText->NameArea();
    mPlate->SetWidth(time.height * ROOM);
    const float digits = time.y + time.height * MIDDLE;
    mPlate->SetLine({time.x, digits}, {time.Max().x, digits});
}

void MapChip::Hide() {
    mText->SetVisible(false);
    if (mPlate) mPlate->SetVisible(false);
}

}  // namespace qd
