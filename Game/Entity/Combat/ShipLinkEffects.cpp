#include "Game/Entity/Combat/ShipLinkEffects.h"
#include "Game/Entity/Combat/IBattleForEntities.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/Random.h"

namespace qd {

static constexpr struct {
    std::string_view Beam, End;
} LOOKS[] = {{"damage_allocation_beam/descriptor.txt", "t7_fx/t8_damage_allocation_beam_end_01"},
    {"ablative_armour_beam/descriptor.txt", "t7_fx/t7.5_ablative_armour_beam_end_01"}};

ShipLinkEffects::ShipLinkEffects(ShipVitals& vitals, const ICombatEntity& ship) : mShip(ship) {
    vitals.OnDamageAllocationOccurred.Add<&ShipLinkEffects::OnDamageAllocationOccurred>(this);
    vitals.OnArmorHealTargetReceived.Add<&ShipLinkEffects::OnArmorHeal>(this);
}

void ShipLinkEffects::Dispose() {
    for (Link& link : mLinks) End(link);
    mLinks.clear();
    Disposable::Dispose();
}

void ShipLinkEffects::End(Link& link) {
    SafeDispose(link.Beam);
    link.Here.End();
    link.There.End();
    for (Plate& plate : link.Plates) plate.Fx.End();
}

const ICombatEntity* ShipLinkEffects::Find(int target) const {
    const IBattleForEntities* view = target < 0 ? nullptr : IBattleForEntities::Current();
    const ICombatEntity* found = view ? view->FindEntity(static_cast<uint32_t>(target)) : nullptr;
    return found && !found->IsDead() && !found->HasEscaped() ? found : nullptr;
}

// ---- Beginning a link ----

void ShipLinkEffects::Begin(Link link) {
    const auto& look = LOOKS[static_cast<size_t>(link.What)];
    if (const auto beam = GameFactory::Inst().CreateBeamWeapon(look.Beam))
        link.Beam = GameFactory::Inst().CreateBeamShapes(beam);
    link.There = FxManager::Inst().CreateFxObject(look.End, link.Place, FxObject::UseViewport1);
    if (link.What == Link::Kind::DAMAGE)
        link.Here = FxManager::Inst().CreateFxObject(look.End, Vector2(mShip.DrawnPlace()), FxObject::UseViewport1);
    mLinks.push_back(std::move(link));
}

// Shows a beam to a ship that takes over damage from this one. If there is such a beam already, it stays for another
// second.
void ShipLinkEffects::OnDamageAllocationOccurred(uint32_t target, float) {
    constexpr float SECONDS = 1;
    const auto number = static_cast<int>(target);
    const ICombatEntity* other = Find(number);
    if (!other || mShip.IsDead() || mShip.HasEscaped()) return;
    const auto known = std::ranges::find_if(
        mLinks, [&](const Link& link) { return link.What == Link::Kind::DAMAGE && link.Target == number; });
    if (known != mLinks.end()) known->Time = 0;
    else
        Begin(
            {.What = Link::Kind::DAMAGE, .Target = number, .Place = Vector2(other->DrawnPlace()), .Duration = SECONDS});
}

void ShipLinkEffects::OnArmorHeal(const ShipVitals::ArmorHeal& heal) {
    constexpr float SECONDS = 4;
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    const bool isKnown = heal.Target >= 0 && std::ranges::any_of(mLinks, [&](const Link& link) {
        return link.What == Link::Kind::ARMOUR && link.Target == heal.Target;
    });
    if (!iso || isKnown || mShip.IsDead() || mShip.HasEscaped()) return;
    Begin({.What = Link::Kind::ARMOUR,
        .Target = heal.Target,
        .Place = iso->serverToIsoCoords(heal.From),
        .Duration = SECONDS});
}

// ---- Once a frame ----

void ShipLinkEffects::Update(float dt) {
    std::erase_if(mLinks, [&](Link& link) { return !Show(link, dt) && (End(link), true); });
}

bool ShipLinkEffects::Show(Link& link, float dt) const {
    constexpr float FADES_FROM = 0.8f;
    const bool isDamage = link.What == Link::Kind::DAMAGE;
    link.Time += dt;
    if (isDamage) {
        const ICombatEntity* other = Find(link.Target);
        if (!other) return false;
        link.Place = Vector2(other->DrawnPlace());
    }
    const Vector2 here(mShip.DrawnPlace());
    const float part = link.Time / link.Duration,
                left = isDamage ? 1 - part * part : std::min((1 - part) / (1 - FADES_FROM), 1.f);
    if (part >= 1) return false;
    for (const Ref<GfxShape>& stroke : link.Beam) {
        stroke->SetLine(here, link.Place);
        stroke->SetAlpha(static_cast<uint8_t>(static_cast<float>(stroke->Descr()->Color.a) * left));
        stroke->Update(dt);
    }
    for (const auto& [fx, place] : {std::pair(link.Here.Get(), here), {link.There.Get(), link.Place}})
        if (fx) {
            fx->SetPosition(place);
            fx->AlphaMultiplier = left;
        }
    if (!isDamage) ShowPlates(link, here);
    return true;
}

// Shows armour plates that fly from the enemy's ship to this one. Another plate starts each second, and all of them
// arrive at the same time.
void ShipLinkEffects::ShowPlates(Link& link, const Vector2& here) const {
    constexpr float SPREAD = 60, ABSORBED = 0.8f;
    constexpr std::string_view PLATE = "t7_fx/t7.5_ablative_armour_debri_01",
                               ABSORPTION = "t7_fx/t7.5_ablative_armour_absorb_01";
    const float part = link.Time / link.Duration;
    if (link.Plates.size() <= static_cast<size_t>(link.Time)) {
        const Vector2 from = link.Place
            + Vector2(Random::Shared().Range(-SPREAD, SPREAD), Random::Shared().Range(-SPREAD, SPREAD));
        const FxHandle made = FxManager::Inst().CreateFxObject(PLATE, from, FxObject::UseViewport1);
        if (FxObject* fx = made.Get()) fx->SetLiveTime(link.Duration - link.Time);
        link.Plates.push_back({made, from});
    }
    for (const Plate& plate : link.Plates)
        if (FxObject* fx = plate.Fx.Get()) fx->SetPosition(mix(plate.From, here, part));
    if (part >= ABSORBED && !link.Here.IsSet())
        link.Here = FxManager::Inst().CreateFxObject(ABSORPTION, here, FxObject::UseViewport1);
}

}  // namespace qd
