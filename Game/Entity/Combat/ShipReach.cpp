#include "Game/Entity/Combat/ShipReach.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Core/Math/MathUtils.h"

namespace qd {

void ShipReach::Dispose() {
    for (Sector& sector : mSectors) SafeDispose(sector.Fill), SafeDispose(sector.Edge);
    mSectors.clear();
    Disposable::Dispose();
}

// Weapons in slots of one kind share their sector, as far as the farthest of them shoots.
void ShipReach::FindSectors(CombatShipController& ship) {
    constexpr uint8_t FAINT = 56;
    for (Sector& sector : mSectors) sector.Range = 0;
    for (const Ref<CombatComponentController>& part : ship.Fitted()->Components()) {
        if (!part->IsWeapon() || part->ArcGroup() != FireArcGroup::WEAPON || !part->IsWeaponActivated() || part->RangeMax() <= 0) continue;
        const Context& node = part->Node();
        const int arc = node.GetValueOrElse("fireArcId", 0);
        const std::string number = arc < 1 ? "" : ToText(arc + 1), slot = node.GetValueOrElse("finalSlotId", "") + number;
        auto sector = std::ranges::find(mSectors, slot, &Sector::Slot);
        if (sector == mSectors.end()) {
            const float wide = node.GetValueOrElse("slotType.arc" + number, 0.f), direction = node.GetValueOrElse("slotType.direction" + number, 0.f);
            if (wide <= 0) continue;
            sector = mSectors.insert(mSectors.end(), {slot, MathUtils::ToRadians(wide), MathUtils::ToRadians(direction)});
            sector->Fill = GameFactory::Inst().CreateShape("shipcombatui/circle", "shipsbot");
            if (sector->Fill) sector->Fill->SetAlpha(FAINT);
            sector->Edge = GameFactory::Inst().CreateShape("shipcombatui/arccap", "shipsbot");
        }
        sector->Range = std::max(sector->Range, part->RangeMax());
    }
}

void ShipReach::Update(const Vector2& place, CombatShipController& ship, const IsoCartXForms& iso, bool isShown) {
    constexpr float EDGE = 5, MIDDLE = MathUtils::PI / 4;           // the server's x axis runs up to the right
    if (!isShown && !std::exchange(mIsShown, isShown)) return;
    mIsShown = isShown;
    if (isShown) FindSectors(ship);
    for (const Sector& sector : mSectors) {
        if (!sector.Fill || !sector.Edge) continue;
        const bool isSeen = isShown && sector.Range > 0;
        sector.Fill->SetVisible(isSeen);
        sector.Edge->SetVisible(isSeen);
        if (!isSeen) continue;
        const float range = sector.Range + std::max(ship.Vitals.FireArcBaseRadius(), 0.f);
        const Vector2 radius(iso.serverToIsoLength({1, 0}, range), iso.serverToIsoLength({0, 1}, range));
        const float start = MathUtils::ToRadians(ship.Direction()) + sector.Direction - sector.Arc / 2 - MIDDLE;
        for (const Ref<GfxShape>& shape : {sector.Fill, sector.Edge}) shape->SetArcPosition(place.x, place.y), shape->SetArcAngles(start, sector.Arc);
        sector.Fill->SetArcRadiuses(0, 0, radius.x, radius.y);
        sector.Edge->SetArcRadiuses(radius.x - EDGE, radius.y - EDGE, radius.x + EDGE, radius.y + EDGE);
    }
}

}  // namespace qd
