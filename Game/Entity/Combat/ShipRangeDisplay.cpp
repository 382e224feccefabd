#include "Game/Entity/Combat/ShipRangeDisplay.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Core/Utils/FireArc.h"

namespace qd {

void ShipRangeDisplay::Dispose() {
    for (Sector& sector : mSectors) {
        SafeDispose(sector.Fill);
        SafeDispose(sector.Edge);
    }
    mSectors.clear();
    SafeDispose(mBoost);
    Disposable::Dispose();
}

static constexpr int ROUND = 120;

ShipRangeDisplay::Sector& ShipRangeDisplay::Find(
    std::string_view slot, float arc, float direction, std::string_view fill, std::string_view edge) {
    const auto known = std::ranges::find(mSectors, slot, &Sector::Slot);
    if (known != mSectors.end()) return *known;
    Sector& made = mSectors.emplace_back(Sector{std::string(slot), arc, direction});
    if (!fill.empty()) made.Fill = GameFactory::Inst().CreateShape(fill, "shipsbot");
    made.Edge = GameFactory::Inst().CreateShape(edge, "shipsbot");
    for (const Ref<GfxShape>& shape : {made.Fill, made.Edge})
        if (shape) shape->SetNumQuads(ROUND);
    return made;
}

// Weapons in slots of one kind share a sector of the circle around the ship. The longest range among them counts.
void ShipRangeDisplay::FindSectors(CombatShipController& ship) {
    const bool isFriend = ship.IsFriendlySide();
    const std::string side = isFriend ? "Friend" : "Enemy", look = isFriend ? "shipcombatui" : "shipenemycombatui";
    constexpr float ALL_AROUND = MathUtils::TWO_PI;
    for (Sector& sector : mSectors) {
        sector.From = std::numeric_limits<float>::max();
        sector.To = 0;
    }
    const auto add = [](Sector& sector, float from, float to) {
        sector.From = std::min(sector.From, from);
        sector.To = std::max(sector.To, to);
    };
    if (ship.IsShipIdle())
        return add(Find("sleeps", ALL_AROUND, 0, "shipinactivecombatui/circle", "shipinactivecombatui/arccap"), 0,
            ship.AggroRadius());
    if (const int range = ship.PartStats.SpawnerRange(); range > 0)
        add(Find("makes ships", ALL_AROUND, 0, "", "SpawnerRange" + side), 0, static_cast<float>(range));
    for (const Ref<CombatComponentController>& part : ship.Fitted()->Components()) {
        const FireArcGroup group = part->ArcGroup();
        if (!part->IsWeapon() || !part->IsWeaponActivated() || part->RangeMax() <= 0) continue;
        if (group == FireArcGroup::DRONE)
            add(Find("squadrons", ALL_AROUND, 0, "", "CarrierRange" + side), 0, part->RangeMax());
        if (group != FireArcGroup::WEAPON && group != FireArcGroup::CONDITIONAL_WEAPON) continue;
        const Context& node = part->Node();
        const int arc = node.GetValueOrElse("fireArcId", 0);
        const std::string number = arc < 1 ? "" : ToText(arc + 1), kind = group == FireArcGroup::WEAPON ? "" : "_cond";
        const float wide = node.GetValueOrElse("slotType.arc" + number, 0.f),
                    direction = node.GetValueOrElse("slotType.direction" + number, 0.f);
        if (wide <= 0) continue;
        add(Find(node.GetValueOrElse("finalSlotId", "") + number + kind, MathUtils::ToRadians(wide),
                MathUtils::ToRadians(direction), look + kind + "/circle", look + kind + "/arccap"),
            part->RangeMin(), part->RangeMax());
    }
}

float ShipRangeDisplay::BrightnessOf(
    const Sector& sector, const CombatShipController& ship, float base, const ICombatEntity& target) {
    constexpr float REACHES = 1.7f, DOES_NOT = 0.4f;
    // Measures the distance from the ship's middle, as the drawn sectors begin there.
    const FireArc arc = FireArc::Of(
        {.Position = ship.Position(), .Rotation = std::atan2(ship.Rotation().y, ship.Rotation().x), .Radius = 0},
        {.Arc = MathUtils::ToDegrees(sector.Arc),
            .Direction = MathUtils::ToDegrees(sector.Direction),
            .RangeMin = sector.From,
            .RangeMax = sector.To + base});
    return target.CheckInFireArc(arc) ? REACHES : DOES_NOT;
}

// Half the width and half the height of a ring with radius 1 on the ground.
static Vector2 UnitRing(const IsoCartXForms& iso) {
    return {iso.serverToIsoLength({1, 0}, 1), iso.serverToIsoLength({0, 1}, 1)};
}

static void SetLine(GfxShape& ring, const Vector2& radius) {
    constexpr float EDGE = 5;
    ring.SetArcRadiuses(radius.x - EDGE, radius.y - EDGE, radius.x + EDGE, radius.y + EDGE);
}

void ShipRangeDisplay::UpdateBoost(
    const Vector2& place, const CombatShipController& ship, const IsoCartXForms& iso, bool isHere) {
    const float range = isHere ? ship.CarrierBoostRange() : 0;
    if (range > 0 && !mBoost) {
        mBoost = GameFactory::Inst().CreateShape(
            ship.IsFriendlySide() ? "CarrierBoostRangeFriend" : "CarrierBoostRangeEnemy", "shipsbot");
        if (mBoost) mBoost->SetNumQuads(ROUND);
    }
    if (!mBoost) return;
    mBoost->SetVisible(range > 0);
    mBoost->SetArcPosition(place.x, place.y);
    SetLine(*mBoost, UnitRing(iso) * range);
}

void ShipRangeDisplay::Update(const Vector2& place, CombatShipController& ship, const IsoCartXForms& iso,
    float strength, const ICombatEntity* target) {
    // `MIDDLE` is the angle of the server's x axis on the display, where this axis points to the upper right.
    constexpr float MIDDLE = MathUtils::PI / 4, FILL_ALPHA = 42;
    if (strength <= 0 && std::exchange(mStrength, strength) <= 0) return;
    mStrength = strength;
    constexpr int FRAMES = 10;  // weapons seldom change, so the sectors are only renewed in every tenth frame
    if (strength > 0 && --mFramesLeft < 0) {
        mFramesLeft = FRAMES;
        FindSectors(ship);
    }
    const float told = ship.Vitals.FireArcBaseRadius(),
                base = told >= 0 ? told : ship.Node().GetValueOrElse("type.collisionRadius", 0.f);
    const Vector2 unit = UnitRing(iso);
    for (const Sector& sector : mSectors) {
        const bool isSeen = strength > 0 && sector.To > 0;
        const Vector2 from = unit * sector.From, to = unit * (sector.To + base);
        // a whole ring is an ellipse on the display, which must not turn with the ship
        const float start = sector.Arc < MathUtils::TWO_PI
            ? MathUtils::ToRadians(ship.Direction()) + sector.Direction - sector.Arc / 2 - MIDDLE
            : 0;
        for (GfxShape* shape : {sector.Fill.Get(), sector.Edge.Get()}) {
            if (!shape) continue;
            shape->SetVisible(isSeen);
            if (!isSeen) continue;
            shape->SetArcPosition(place.x, place.y);
            shape->SetArcAngles(start, sector.Arc);
        }
        if (!isSeen) continue;
        const float brightness = strength * (target ? BrightnessOf(sector, ship, base, *target) : 1);
        if (sector.Fill) {
            sector.Fill->SetArcRadiuses(from.x, from.y, to.x, to.y);
            sector.Fill->SetAlpha(static_cast<uint8_t>(FILL_ALPHA * brightness));
        }
        if (!sector.Edge) continue;
        SetLine(*sector.Edge, to);
        const float edge = static_cast<float>(sector.Edge->Descr()->Color.a) * brightness;
        sector.Edge->SetAlpha(static_cast<uint8_t>(std::min(edge, 255.f)));
    }
}

}  // namespace qd
