#include "Game/Controllers/Combat/CombatStatus.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include <set>

namespace qd {

// ---- Common code of ships and buildings ----

void CombatStatus::TakeBuffs(const comms::CombatEntityState& entity) {
    for (const comms::BuffSwitch& buff : entity.buffs) Show(buff.iconId, buff.on ? NO_TIME : SWITCH_OFF);
}

// Shows the icons of all effects on a ship or building. Each message of the server lists all effects that still
// last. An icon disappears soon after the last message that lists its effect. Only the icon for jammed weapons stays
// until the server says that the jamming is over.
void CombatStatus::TakeEffects(const comms::CombatEntityState& entity) {
    for (const comms::EffectMessage& icon : entity.effectIcons) {
        if (icon.iconId->empty() || TakeSpecial(icon, entity)) continue;
        if (icon.value.Specified()) Show(Graded(icon.iconId, icon.value), UNKNOWN_TIME);
        else if (entity.isWeaponJamming) mCurrentWeaponJammingIcon = icon.iconId;
        else Show(icon.iconId, UNKNOWN_TIME);
    }
    if (entity.isWeaponJamming.Specified() && !entity.isWeaponJamming)
        Remove(std::exchange(mCurrentWeaponJammingIcon, {}));
    for (const comms::DotStack& stack : entity.dotStacks) TakeStack(stack);
}

void CombatStatus::TakeStack(const comms::DotStack& stack) {
    constexpr uint32_t BEGIN = 0, TICKS = 1, PROGRESS = 2, END = 3, RESYNC = 10;
    if (!stack.command.Specified() || !stack.id.Specified()) return;
    const std::string name = "DEBUFF_DOT_" + std::string(stack.id);
    const uint32_t command = stack.command;
    if (command == END) return Show(name, SWITCH_OFF);
    if (command == BEGIN || (StartsDamage(command) && !Has(name))) {
        Show(name, NO_TIME);
        AddCommand(name, BEGIN, float{stack.interval}, std::string_view(stack.damageType));
    }
    if (command == TICKS) AddCommand(name, command, uint32_t{stack.numTicks});
    if (command == PROGRESS || command == RESYNC)
        AddCommand(name, command, float{stack.intervalRatio}, bool{stack.hasEnded}, uint32_t{stack.numTicks});
}

void CombatStatus::Update(uint32_t milliseconds) {
    if (!mCurrentWeaponJammingIcon.empty()) Set(mCurrentWeaponJammingIcon, UNKNOWN_TIME);
    StatusModifiers::Update(milliseconds);
}

// ---- Buildings ----

std::string ModuleStatus::Graded(std::string_view icon, uint32_t grade) const {
    return std::string(icon) + (grade > 10 ? "_MODULE" : "_" + ToText(grade));
}

bool ModuleStatus::StartsDamage(uint32_t command) const { return command == 10; }

// ---- Ships ----

std::string ShipStatus::Graded(std::string_view icon, uint32_t grade) const {
    return std::string(icon) + "_" + ToText(std::min(grade, 10u));
}

bool ShipStatus::StartsDamage(uint32_t command) const { return command == 1 || command == 2 || command == 10; }

void ShipStatus::Show(std::string_view icon, float seconds) {
    if (!icon.empty() && Set(icon, seconds) && icon == "DEBUFF_STASIS")
        mShip.OnMessageForViewRecieved(ObjectController::MessageForView::StasisDebuff);
}

bool ShipStatus::TakeSpecial(const comms::EffectMessage& icon, const comms::CombatEntityState& entity) {
    const auto seconds = static_cast<float>(icon.value);
    const std::string name(icon.iconId);
    if (entity.isInMindControlEffect
        || (!mCurrentMindControlIcon.empty() && FindIgnoringCase(name, "mind_control") != name.npos)) {
        const std::string shown = name + (mShip.IsFriendlySide() ? "_ENEMY" : "_FRIENDLY");
        if (!name.empty() && std::exchange(mCurrentMindControlIcon, shown) != shown)
            mMindControlDuration = mMindControlLeft = seconds;
        return true;
    }
    if (!entity.isEnraged && !entity.isBlinded) return false;
    Show(name, seconds);
    return true;
}

void ShipStatus::TakeEffects(const comms::CombatEntityState& entity) {
    CombatStatus::TakeEffects(entity);
    if (!entity.isInMindControlEffect.Specified() || mShip.IsDisposed()) return;
    mIsInMindControlEffect = entity.isInMindControlEffect;
    if (!mIsInMindControlEffect && !mCurrentMindControlIcon.empty())
        OnStatusModifiersUpdate.Raise(std::exchange(mCurrentMindControlIcon, {}), 0);
    OnMindControlUpdate.Raise(EntityType());
}

CombatEntityType ShipStatus::EntityType() const {
    using enum CombatEntityType;
    const bool isSpawned = mShip.Spawn.ShipWasSpawned();
    if (!mShip.IsFriendlySide()) {
        if (mIsInMindControlEffect) return Friend;
        return isSpawned ? Spawned : Enemy;
    }
    if (mIsInMindControlEffect) return Enemy;
    if (!mShip.Owner.IsPlayerOwnShip) return Friend;
    return isSpawned ? PlayerSpawned : Player;
}

void ShipStatus::ApplyCombatModifier(const std::vector<comms::CombatModifier>& modifiers) {
    std::set<std::string_view> known;
    for (const comms::CombatModifier& modifier : modifiers)
        if (known.insert(modifier.type).second)
            Show(Context::Root().GetValueOrElse("objects." + std::string(modifier.type) + ".effectIcon", ""),
                static_cast<float>(modifier.time) / 1000);
}

void ShipStatus::Update(uint32_t milliseconds) {
    CombatStatus::Update(milliseconds);
    if (mCurrentMindControlIcon.empty() || mShip.IsDisposed()) return;
    OnStatusModifiersUpdate.Raise(
        mCurrentMindControlIcon, mMindControlDuration > 0 ? mMindControlLeft / mMindControlDuration : 0);
    mMindControlLeft = std::max(mMindControlLeft - static_cast<float>(milliseconds) / 1000, 0.f);
}

}  // namespace qd
