#include "LocalServer/Battle/Battle.h"

namespace qd::battle {

// ---- Who takes part ----

size_t Battle::Join(Fleet fleet, const std::vector<Design>& designs) {
    const size_t number = Fleets.size();
    Fleets.push_back(std::move(fleet));
    const bool hadBase = mHasBase;
    Living ships = Build(number, designs);
    if (mHasBase && !hadBase) BuildWalls(number);
    // Battles at a base take place in a larger circle, so earlier fleets are placed again.
    for (size_t before = 0; mHasBase && !hadBase && before < number; ++before) {
        Living others;
        for (const auto& ship : Ships)
            if (ship->Fleet == before) others.push_back(ship.get());
        LineUp(others, Fleets[before]);
    }
    LineUp(ships, Fleets[number]);
    if (IsDue(Fleets[number].ComesAt)) Enter(number);
    return number;
}

void Battle::Reinforce(size_t fleet, const std::vector<Design>& designs) {
    Living ships = Build(fleet, designs);
    LineUp(ships, Fleets[fleet]);
    if (Fleets[fleet].ComesAt <= 0) std::ranges::copy(ships, std::back_inserter(mLiving[Fleets[fleet].Side]));
}

Battle::Living Battle::Build(size_t fleet, const std::vector<Design>& designs) {
    constexpr float AROUND_BASE = 1000;
    Living ships;
    for (auto& ship : mBattleDefinitions.Fit(designs)) {
        if (!ship->IsBuilding()) ships.push_back(ship.get());
        else {
            mHasBase = true;
            mRadius = std::max(mRadius, glm::length(ship->Place) + AROUND_BASE);
        }
        Add(std::move(ship), fleet);
    }
    return ships;
}

void Battle::Add(std::unique_ptr<Ship> made, size_t fleet) {
    Ship& ship = *Ships.emplace_back(std::move(made));
    ship.Id = mNextId++;
    ship.Fleet = fleet;
    ship.Side = Fleets[fleet].Side;
    ship.DecidesAt = Time() + mRandom.Unit();
    for (Weapon& weapon : ship.Weapons) {
        weapon.At = Time() + mRandom.Range(0.f, 0.4f);
        if (weapon.IsBeam) weapon.BeamId = mNextBeam++;
        if (weapon.IsHangar) mHangars.emplace_back(&ship, &weapon);
    }
}

// Each building that can hold walls gets a wall to the next one in its row and to the next one in its column.
void Battle::BuildWalls(size_t fleet) {
    for (const auto& from : Ships) {
        if (from->Fleet != fleet || from->WallReach == 0) continue;
        const Ship* nearest[2] = {};
        int least[2] = {from->WallReach + 1, from->WallReach + 1};
        for (const auto& to : Ships) {
            const int x = to->GridPlace.X - from->GridPlace.X, y = to->GridPlace.Y - from->GridPlace.Y;
            if (to->Fleet != fleet || to->WallReach == 0 || to == from || (x != 0 && y != 0)) continue;
            if (const int way = x + y; way > 0 && way < least[x == 0]) least[x == 0] = way, nearest[x == 0] = to.get();
        }
        for (const Ship* to : nearest)
            if (to) Walls.push_back({from.get(), to});
    }
}

bool Battle::IsBehindWall(const Ship& by, const Ship& target) const {
    const auto side = [](const Vector2& a, const Vector2& b, const Vector2& c) {
        return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    };
    const auto crosses = [&](const Wall& wall) {
        const Vector2 &a = by.Place, &b = target.Place, &c = wall.From->Place, &d = wall.To->Place;
        return wall.IsUp() && wall.From->Side != by.Side && side(a, b, c) * side(a, b, d) < 0
            && side(c, d, a) * side(c, d, b) < 0;
    };
    return std::ranges::any_of(Walls, crosses);
}

void Battle::Enter(size_t fleet) {
    for (const auto& ship : Ships)
        if (ship->Fleet == fleet) mLiving[ship->Side].push_back(ship.get());
    Fleets[fleet].ComesAt = 0;
}

// Places ships opposite the enemy. Ships that defend a base start at its bridge.
void Battle::LineUp(Living& ships, const Fleet& fleet) {
    const size_t side = fleet.Side;
    // In a wedge, each ship is a little behind the one before it: `DEEP` times the distance between two ships. With a
    // larger value, the first ships would fight alone for too long.
    constexpr float FROM_BRIDGE = 200, DEEP = 0.25f;
    constexpr Vector2 ACROSS{0.70710678f, 0.70710678f};  // from left to right, as players see it
    const float start = mHasBase ? mRadius - 500 : 650;
    float widest = 0;
    for (const Ship* ship : ships) widest = std::max(widest, ship->Radius);
    const float gap = std::max(2.6f * widest + 20, 105.f), ahead = side == 0 ? 1 : -1;
    const auto bridge = std::ranges::find_if(
        Ships, [&](const auto& ship) { return ship->IsBridge && ship->Side == side; });
    const bool isWedge = fleet.Flies == Fleet::Formation::WEDGE;
    // How much a ship's place is changed at random. In a wedge this is little, so the first ship stays in front.
    const Vector2 chance = isWedge ? Vector2(20, 40) : Vector2(0, 60);
    if (isWedge) {  // puts the first ship in the middle, and the others to its left and right in turns
        Living sides;
        for (size_t n = 0; n < ships.size(); ++n) sides.insert(n % 2 ? sides.end() : sides.begin(), ships[n]);
        ships = std::move(sides);
    }
    constexpr size_t LONGEST_ROW = 8;  // larger fleets form several rows, one behind the other
    const size_t rows = (ships.size() + LONGEST_ROW - 1) / LONGEST_ROW;
    for (size_t n = 0; n < ships.size(); ++n) {
        Ship& ship = *ships[n];
        ship.Place.x = -ahead * (start + static_cast<float>(n % rows) * gap + mRandom.Range(chance.x, chance.y));
        ship.Place.y = (static_cast<float>(n) - static_cast<float>(ships.size() - 1) / 2) / static_cast<float>(rows)
                * gap
            + mRandom.Range(-20.f, 20.f);
        ship.Turning = ship.Place.y > 0 ? 1 : -1;
        if (isWedge)
            ship.Place.x += ahead * DEEP
                * (1.5f - std::abs(static_cast<float>(n) - static_cast<float>((ships.size() - 1) / 2))) * gap;
        if (fleet.Flies == Fleet::Formation::COLUMN)
            ship.Place = {
                ship.Place.x + ahead * DEEP * (1 - static_cast<float>(n / 2)) * gap, (n % 2 ? 0.5f : -0.5f) * gap};
        ship.Heading = (mHasBase ? Vector2(1, 0) : ACROSS) * ahead;
        if (!mHasBase) ship.Place = Turned(ship.Place, ACROSS);
        else if (bridge != Ships.end())
            ship.Place = {(*bridge)->Place.x - FROM_BRIDGE, (*bridge)->Place.y + ship.Place.y};
        else {  // forms an arc, in which all ships are equally far from the base
            ship.Place = Turned(Vector2(ship.Place.x, 0), -ahead * ship.Place.y / start);
            ship.Heading = -glm::normalize(ship.Place);
        }
    }
}

Ship* Battle::Find(int id) const {
    const auto found = std::ranges::find(Ships, id, &Ship::Id);
    return found == Ships.end() ? nullptr : found->get();
}

void Battle::Remove(Ship& ship) {
    ship.IsAlive = false;
    std::erase(mLiving[ship.Side], &ship);
}

// ---- Orders ----

Ship* Battle::FindShipOf(size_t fleet, int id) const {
    Ship* ship = mHasEnded ? nullptr : Find(id);
    return ship && ship->IsAlive && ship->Fleet == fleet ? ship : nullptr;
}

const char* Battle::GiveOrder(size_t fleet, int id, const Order& order, int targetId) {
    Ship* ship = FindShipOf(fleet, id);
    if (!ship) return "it isn't there";
    if (order.Does == Order::What::NONE) {
        ship->Ordered = {};
        ship->Primary = ship->Target = nullptr;
        return nullptr;
    }
    if (order.Does == Order::What::ATTACK) {
        Ship* target = Find(targetId);
        if (!target || !target->IsAlive || target->Side == ship->Side) return "there is no such enemy";
        ship->Target = target;
        ship->Primary = nullptr;
    } else if (ship->IsBuilding()) {
        return "it can't move";
    }
    if (order.Does == Order::What::TURN && ship->Ordered.Does == Order::What::MOVE) {
        // The ship turns once it has arrived.
        ship->Ordered.HasHeading = true;
        ship->Ordered.Heading = order.Heading;
        return nullptr;
    }
    ship->Ordered = order;
    ship->IsFleeing = false;
    return nullptr;
}

const char* Battle::Aim(size_t fleet, int id, int targetId) {
    Ship* ship = FindShipOf(fleet, id);
    Ship* target = Find(targetId);
    if (!ship) return "it isn't there";
    if (targetId && (!target || !target->IsAlive || target->Side == ship->Side)) return "there is no such enemy";
    ship->Primary = target;
    if (!target && ship->Ordered.Does == Order::What::ATTACK) {
        ship->Ordered = {};
        ship->Target = nullptr;
    }
    return nullptr;
}

const char* Battle::UseFoam(size_t fleet, int id, std::string_view slot) {
    constexpr double FOAMS = 5;
    Ship* ship = FindShipOf(fleet, id);
    if (!ship) return "it isn't there";
    if (!ship->Foam || ship->Parts[ship->Foam->Part].Slot != slot) return "it can't do that";
    if (ship->Foam->Charges <= 0 || !IsDue(ship->Foam->ReadyAt)) return "it isn't ready";
    --ship->Foam->Charges;
    ship->Foam->UntilEnd = Time() + FOAMS;
    ship->Foam->ReadyAt = Time() + std::max<double>(ship->Foam->Pause, FOAMS);
    return nullptr;
}

// ---- A step ----

void Battle::Step() {
    if (mHasEnded) return StopShipsAndWeapons();
    mTime += SECONDS_A_STEP;
    Landed.clear();
    if (mTime < HoldsUntil) return;
    for (size_t fleet = 0; fleet < Fleets.size(); ++fleet) {
        if (Fleets[fleet].ComesAt > 0 && IsDue(Fleets[fleet].ComesAt)) Enter(fleet);
        Fleets[fleet].Ai.Update(*this, fleet);
    }
    // Calls `use` for all ships. Everything in a step happens at the same time, so ships that are destroyed meanwhile
    // still act.
    const auto forAll = [&](auto use) {
        mActing.clear();
        for (const Living& living : mLiving) mActing.insert(mActing.end(), living.begin(), living.end());
        for (Ship* ship : mActing) use(*ship);
    };
    forAll([&](Ship& ship) {
        if (!ship.IsBuilding()) Move(ship);
        if (ship.IsAlive) Recover(ship);
    });
    SeparateOverlappingShips();
    forAll([&](Ship& ship) {
        for (Weapon& weapon : ship.Weapons) {
            weapon.HasFired = false;
            if (!IsDue(weapon.At)) continue;
            if (weapon.IsHangar) UpdateHangar(ship, weapon);
            else UpdateWeapon(ship, weapon);
        }
    });
    for (const auto& [owner, hangar] : mHangars)
        if (hangar->Wing.Now != Squadron::Way::HANGAR) UpdateSquadron(*owner, *hangar);
    const auto flying = std::ranges::stable_partition(Shots, [&](const Shot& shot) { return !IsDue(shot.Arrives); });
    Landed.assign(flying.begin(), flying.end());
    Shots.erase(flying.begin(), flying.end());
    std::ranges::stable_sort(Landed, {}, &Shot::Arrives);
    for (Shot& shot : Landed) ResolveShot(shot);
    LookForEnd();
}

void Battle::StopShipsAndWeapons() {
    Shots.clear();
    Landed.clear();
    for (const auto& ship : Ships) {
        ship->Velocity = {};
        for (Weapon& weapon : ship->Weapons) {
            weapon.Now = Weapon::Phase::IDLE;
            weapon.HasFired = false;
            weapon.Wing.Now = Squadron::Way::HANGAR;
        }
    }
}

bool Battle::IsDisarmed() const {
    return mHasBase && std::ranges::none_of(mLiving[1], [](const Ship* ship) { return ship->Dps > 0; });
}

void Battle::LookForEnd() {
    const auto isGone = [&](size_t side) {
        return mLiving[side].empty() && std::ranges::none_of(Fleets, [&](const Fleet& fleet) {
            return fleet.Side == side && fleet.ComesAt > 0;
        });
    };
    const bool isDisarmed = IsDisarmed();
    if (!isDisarmed) mDisarmedAt = mTime;
    // Once the base has no working guns, the attacking player has this many more seconds to destroy the bridge. Raiders
    // don't attack the bridge of a player's base.
    constexpr double FOR_THE_BRIDGE = 30;
    const bool goesOn = Fleets.front().Side == 0 && !IsDue(mDisarmedAt + FOR_THE_BRIDGE)
        && std::ranges::any_of(mLiving[1], &Ship::IsBridge);
    mHasEnded = isGone(0) || isGone(1) || (isDisarmed && !goesOn) || IsDue(SECONDS);
}

float Battle::WholenessOf(size_t side) const {
    float health = 0, full = 0;
    for (const auto& ship : Ships) {
        if (ship->Side != side) continue;
        if (ship->IsAlive) health += ship->Health;
        if (!ship->Parent) full += ship->Full;
    }
    return full > 0 ? health / full : 0;
}

// Whether all attackers have escaped after they destroyed at least one building. This doesn't count as a defeat.
bool Battle::HasGotAway() const {
    const auto isOut = [](const auto& ship) { return ship->Side != 0 || ship->Parent || ship->HasEscaped; };
    const auto isRuin = [](const auto& ship) { return ship->Side == 1 && ship->IsBuilding() && !ship->IsAlive; };
    return mHasBase && Fleets.front().Side == 0 && std::ranges::all_of(Ships, isOut)
        && std::ranges::any_of(Ships, isRuin);
}

int Battle::Winner() const {
    constexpr float EQUAL = 0.03f;
    if (mLiving[0].empty()) return mLiving[1].empty() || HasGotAway() ? -1 : 1;
    if (mLiving[1].empty() || IsDisarmed()) return 0;
    const float ahead = WholenessOf(0) - WholenessOf(1);
    if (std::abs(ahead) < EQUAL) return -1;
    return ahead > 0 ? 0 : 1;
}

std::vector<int> Battle::Stars() const {
    std::vector<int> stars;
    if (!mHasBase) {  // without a base, stars depend on how much of the enemy is left
        const float left = WholenessOf(1);
        if (left <= 0.75f) stars.push_back(1);
        if (left <= 0.5f) stars.push_back(2);
        if (left <= 0) stars.push_back(3);
        return stars;
    }
    float health = 0, full = 0;
    bool hasBridge = false, isArmed = false;
    for (const auto& ship : Ships) {
        if (ship->Side != 1 || !ship->IsBuilding()) continue;
        health += ship->Health;
        full += ship->Full;
        hasBridge = hasBridge || (ship->IsBridge && ship->IsAlive);
        isArmed = isArmed || (ship->Dps > 0 && ship->IsAlive);
    }
    if (health <= 0.75f * full) stars.push_back(1);
    if (!hasBridge) stars.push_back(2);
    if (!isArmed) stars.push_back(3);
    return stars;
}

// ---- Movement ----

static constexpr float PATCHED = 0.75f;  // ships are repaired up to this share of their health during a battle

// Whether a ship was ordered away from the enemy's ships, which may follow it. Such a ship is repaired sooner and
// faster. In battles at a base this isn't needed, since buildings can't follow a ship.
bool Battle::IsCalledBack(const Ship& ship) const { return !mHasBase && ship.Ordered.Does == Order::What::MOVE; }

bool Battle::IsOutOfFight(const Ship& ship) const {
    const double quiet = IsCalledBack(ship) ? 2 : 3;
    return Time() - std::max(ship.LastHit, ship.LastShot) > quiet;
}

Battle::Course Battle::PlotOrder(Ship& ship) const {
    constexpr float ARRIVED_WITHIN = 15, SHORT_WAY = 250;
    Order& order = ship.Ordered;
    const Vector2 way = order.To - ship.Place;
    const float distance = glm::length(way);
    if (order.Does == Order::What::TURN || distance < ARRIVED_WITHIN) {
        const bool hasTurned = !order.HasHeading || glm::dot(ship.Heading, order.Heading) > 0.99f;
        if (order.ArrivedAt == 0 && hasTurned) order.ArrivedAt = Time();
        return {{}, order.HasHeading ? order.Heading : BroadsideTo(ship)};
    }
    const float most = order.Speed > 0 ? std::min(order.Speed, ship.Speed) : ship.Speed;
    // The ship slows down in time to stop at its goal.
    const float fast = std::min(std::sqrt(2 * ship.Acceleration * distance), most) / ship.Speed;
    if (order.KeepsHeading) return {way / distance * fast, ship.Heading};
    // On a short way, the ship keeps its guns turned to the enemy.
    const bool isShort = distance < SHORT_WAY && ship.Target && ship.Target->IsAlive;
    return {way / distance * fast, isShort ? BroadsideTo(ship) : way / distance};
}

// Whether the ship has carried out its order, so that the computer leads it again. A damaged ship outside of the fight
// is repaired first.
bool Battle::IsFreeAgain(const Ship& ship) const {
    constexpr double WAITS = 1;
    if (IsOutOfFight(ship) && ship.Health < ship.Full * PATCHED) return false;
    return Fleets[ship.Fleet].IsAiOn && ship.Ordered.ArrivedAt > 0 && Time() - ship.Ordered.ArrivedAt > WAITS;
}

// The direction in which the ship must point so that most of its guns reach its target. There are two such directions;
// this function returns the nearer one.
Vector2 Battle::BroadsideTo(const Ship& ship) {
    if (!ship.Target || !ship.Target->IsAlive) return ship.Heading;
    const Vector2 to = ship.Target->Place - ship.Place;
    const Vector2 toTarget = to / std::max(glm::length(to), 0.001f);
    if (ship.Flank <= 0) return toTarget;
    const bool isLeft = toTarget.x * ship.Heading.y - toTarget.y * ship.Heading.x > 0;
    return Turned(toTarget, isLeft ? ship.Flank : -ship.Flank);
}

// Pushes ships that attack a base away from each other, since they fly to the same building and would gather in one
// point.
Vector2 Battle::PushFromOthers(const Ship& ship) const {
    constexpr float MIN_DISTANCE = 180, PUSH = 1.5f;
    Vector2 way;
    for (const Ship* other : mLiving[ship.Side]) {
        const Vector2 apart = ship.Place - other->Place;
        const float square = glm::dot(apart, apart);
        if (other->IsBuilding() || square >= MIN_DISTANCE * MIN_DISTANCE || square < 1) continue;
        const float distance = std::sqrt(square);
        way += apart * (PUSH * (1 - distance / MIN_DISTANCE) / distance);
    }
    return way;
}

// Chooses where a ship flies next. Near its target it flies in a circle, since rockets miss fast ships.
Battle::Course Battle::Plot(Ship& ship) {
    constexpr float FAR = 250, EDGE = 0.9f;
    const float out = glm::length(ship.Place);
    if (ship.IsFleeing) {
        const Vector2 back(ship.Side == 0 ? -1 : 1, 0);
        const Vector2 way = out < 400 ? back : ship.Place / out;
        return {way, way};
    }
    if (ship.Ordered.Does == Order::What::ATTACK && (!ship.Target || !ship.Target->IsAlive)) ship.Ordered = {};
    if (IsFreeAgain(ship)) ship.Ordered = {};
    if (ship.Ordered.Does == Order::What::MOVE || ship.Ordered.Does == Order::What::TURN) return PlotOrder(ship);
    if (!ship.Target || (!Fleets[ship.Fleet].IsAiOn && ship.Ordered.Does == Order::What::NONE))
        return {{}, ship.Heading};

    const Vector2 to = ship.Target->Place - ship.Place;
    const float distance = std::max(glm::length(to), 0.001f),
                tooFar = distance - ship.Radius - (ship.WantedDistance > 0 ? ship.WantedDistance : ship.Distance);
    const Vector2 toTarget = to / distance;
    Course course{toTarget, toTarget};
    if (tooFar <= FAR) {
        const float ahead = std::clamp(tooFar / 80, -1.f, 1.f),
                    across = ship.Turning * std::min(0.9f, ship.Speed / 130);
        course.Way = toTarget * ahead + Vector2(-toTarget.y, toTarget.x) * across;
        if (mHasBase) course.Way += PushFromOthers(ship);
        if (const float length = glm::length(course.Way); length > 1) course.Way /= length;
        course.Face = BroadsideTo(ship);
    }
    if (out > mRadius * EDGE && glm::dot(course.Way, ship.Place) > 0) {
        ship.Turning = -ship.Turning;
        course.Way = -ship.Place / mRadius;
    }
    return course;
}

void Battle::Move(Ship& ship) {
    constexpr float SIDEWAYS = 0.5f;  // the speed sideways and backwards, as a share of the speed forwards
    const auto [way, face] = Plot(ship);
    const bool wantsOut = ship.IsFleeing
        || (ship.Ordered.Does == Order::What::MOVE && glm::length(ship.Ordered.To) >= mRadius);
    if (wantsOut && glm::length(ship.Place) > mRadius) {
        ship.HasEscaped = true;
        return Remove(ship);
    }
    const float cross = ship.Heading.x * face.y - ship.Heading.y * face.x, most = ship.TurnSpeed * STEP;
    if (glm::dot(ship.Heading, face) > 0 && std::abs(cross) <= std::sin(most)) ship.Heading = face;
    else ship.Heading = glm::normalize(Turned(ship.Heading, cross > 0 ? most : -most));
    float top = ship.Speed * (Time() < ship.SlowUntil ? 1 - ship.Slow : 1);
    if (ship.Stand && ship.Stand->IsOn(Time())) top *= 1 + ship.Stand->Faster;
    top *= SIDEWAYS + (1 - SIDEWAYS) * std::max(0.f, glm::dot(ship.Heading, way));
    Vector2 change = way * top - ship.Velocity;
    if (const float size = glm::length(change), limit = ship.Acceleration * STEP; size > limit) change *= limit / size;
    ship.Velocity += change;
    ship.Place += ship.Velocity * STEP;
}

void Battle::Recover(Ship& ship) {
    constexpr float FOAM = 0.12f / 5;  // the share of a ship's health that repair foam restores per second
    if (Time() - ship.LastHit > ship.RechargeDelay)
        ship.Shield = std::min(ship.ShieldFull, ship.Shield + ship.Recharge * STEP);
    if (Time() < ship.BurnUntil) ApplyDamage(ship.BurnKind, *ship.BurntBy, ship, ship.Burn * STEP);
    if (!ship.IsAlive) return;
    // The share of its health that a ship outside of the fight regains per second.
    const float patches = IsCalledBack(ship) ? 0.16f : 0.08f;
    if (IsOutOfFight(ship) && ship.Health < ship.Full * PATCHED) ship.Health += ship.Full * patches * STEP;
    if (ship.Foam && Time() < ship.Foam->UntilEnd)
        ship.Health = std::min(ship.Full, ship.Health + ship.Full * FOAM * STEP);
    if (ship.Bay && Fleets[ship.Fleet].LaunchesCraft && IsDue(ship.Bay->At)) Launch(ship);
}

void Battle::SeparateOverlappingShips() {
    mActing.clear();
    for (const Living& living : mLiving)
        for (Ship* ship : living)
            if (!ship->IsBuilding()) mActing.push_back(ship);
    for (size_t i = 0; i < mActing.size(); ++i)
        for (size_t k = i + 1; k < mActing.size(); ++k) {
            Ship &a = *mActing[i], &b = *mActing[k];
            const Vector2 apart = b.Place - a.Place;
            const float least = a.Radius + b.Radius;
            if (std::abs(apart.x) > least || std::abs(apart.y) > least) continue;
            const float distance = std::max(glm::length(apart), 0.001f);
            if (distance >= least) continue;
            const Vector2 push = apart * ((least - distance) * 0.25f / distance);
            a.Place -= push;
            b.Place += push;
        }
}

void Battle::Launch(Ship& ship) {
    DroneBay& bay = *ship.Bay;
    bay.At = Time() + bay.Pause;
    const auto alive = static_cast<int>(
        std::ranges::count_if(mLiving[ship.Side], [&](const Ship* other) { return other->Parent == &ship; }));
    for (int more = std::min(bay.AtOnce, bay.Most - alive); more > 0; --more) {
        auto drone = mBattleDefinitions.FitDrone(bay.Makes);
        drone->Parent = &ship;
        drone->Place = ship.Place + Vector2(0, ship.Radius);
        drone->Heading = ship.Heading;
        Add(std::move(drone), ship.Fleet);
        mLiving[ship.Side].push_back(Ships.back().get());
    }
}

}  // namespace qd::battle
