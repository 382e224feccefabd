/*
 * Creates a part of a ship or building, follows its state on the server, and derives what the
 * views show, such as fire messages and the visibility of the fire arc. `Make` links the part to
 * its owner before `SetSlot`, which needs the owner's slot rules; `ProcessState` then takes each
 * message, with the fire status last. `Update` advances the time since the last change of status
 * or shot, and works out the arc's alpha from the ability and the activation. Handlers may dispose
 * the part, so events are followed by checks of `IsDisposed` where more work depends on it.
 */
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Lib/Core/Math/MathUtils.h"

namespace qd {

// ---- Creation ----

CombatComponentController* CombatComponentController::Make(
    CombatObjectController& owner, const comms::ComponentState& state) {
    const Ref<CombatController> battle = owner.Controller();
    // An index of `MOST` or more would run into the ids of the next owner.
    if (!battle || state.componentid->empty() || state.index >= MOST) return nullptr;
    // Owner 12 and index 3 give 120003. The product is made with 64 bits, as a large server index
    // times `MOST` wouldn't fit into 32.
    const std::string id = ToText(uint64_t{owner.ServerIndex()} * MOST + state.index);
    const Ref<CombatComponentController> made = dynamic_cast<CombatComponentController*>(
        battle->CreateInstance({.Id = id, .Type = state.componentid, .Kind = KIND}));
    if (!made) return nullptr;
    made->mOwner = &owner;
    made->SetServerIndex(state.index);
    made->SetSide(owner.Side());
    made->Node().SetItem(
        dynamic_cast<CombatShipController*>(&owner) ? "ship" : "module", ">/" + owner.FullContextStr());
    if (state.slotid.Specified()) made->SetSlot(state);
    battle->OnNewObject.Raise(*made);
    // A handler of `OnNewObject` may already have disposed the part.
    return made->IsDisposed() ? nullptr : made.Get();
}

void CombatComponentController::Init() {
    CombatObjectController::Init();
    const std::string tag = Node().GetValueOrElse("type.tag", ""), type = Node().GetValueOrElse("type.type", ""),
                      weapon = Node().GetValueOrElse("type.weaponType", "");
    mIsShield = (tag == "Component" || tag == "PersistentComponent") && type.starts_with("SHI_");
    // A hangar with this tag also counts as a weapon in the next line.
    mIsHangar = tag == "Weapon" && type.find("_HAN_") != type.npos;
    mIsWeapon = tag == "Weapon" || tag == "PersistentWeapon";
    mIsModuleSkin = tag == "ModuleSkin";
    mLaunchesCraft = weapon == "drones" || weapon == "strikers";
    // A weapon with a conditional trigger starts as not activated, until the server's
    // `isWeaponActivated` changes that.
    if (mIsWeapon) mIsWeaponActivated = Node().GetValueOrElse("type.conditionalTrigger", "").empty();
    // These ranges are starting values from the definition; `TakeRange` takes the server's
    // modified ones.
    mRangeMin = Node().GetValueOrElse("type.rangeMin", 0.f);
    mRangeMax = Node().GetValueOrElse("type.rangeMax", 0.f);
}

// Returns the slot's name on this hull. A hull may rename its slots: the rule "LB:HB" changes "LB_01" to "HB_01".
static std::string FinalSlotId(const CombatObjectController* owner, std::string_view slotId) {
    const std::string overrides = owner ? owner->Node().GetValueOrElse("type.weaponSlotOverrides", "") : "";
    // The first rule that fits wins, and a rule without a colon is skipped. The colon's index is
    // also the length of the old prefix, so for "LB:HB" the rest of "LB_01" from index 2, "_01",
    // is appended to "HB".
    for (const std::string_view rule : Split(overrides, ','))
        if (const size_t colon = rule.find(':'); colon != rule.npos && slotId.starts_with(rule.substr(0, colon)))
            return std::string(rule.substr(colon + 1)) += slotId.substr(colon);
    return std::string(slotId);
}

// Works out the slot's names and arc group, and writes them to the part's node. `Init` must have
// run before, as `mLaunchesCraft` is read here.
void CombatComponentController::SetSlot(const comms::ComponentState& state) {
    constexpr size_t PREFIX = 2;
    static constexpr Logger log = Log::GetLoggerForClass<CombatComponentController>();
    // `mSlotName` stays empty here, so `ProcessState` tries again with the next message that has a
    // slot.
    if (state.slotid->size() < PREFIX) return log.Error("\"", std::string_view(state.slotid), "\" can't be a slot");
    mSlotName = state.slotid;
    const std::string final = FinalSlotId(Owner(), mSlotName).substr(0, PREFIX);
    const bool isSkill = Node().GetValueOrElse("type.weaponType", "") == "beam"
        && Node().GetValueOrElse("type.targetted", "") == "skill";
    // The order decides when several conditions hold: a skill beam in slot "XX" gets `INVALID`,
    // not `CONDITIONAL_WEAPON`.
    if (isSkill) mArcGroup = FireArcGroup::INVALID;
    else if (mLaunchesCraft) mArcGroup = FireArcGroup::DRONE;
    else if (state.isSpanwerComponent) mArcGroup = FireArcGroup::SPAWNER;
    else if (final == "XX") mArcGroup = FireArcGroup::CONDITIONAL_WEAPON;
    else if (final == "CW") mArcGroup = FireArcGroup::ABILITY;
    else mArcGroup = FireArcGroup::WEAPON;
    // For "LB_01" with the rule "LB:HB", `slotId` is "LB", `fullSlotId` is "LB_01" and
    // `finalSlotId` is "HB".
    Write({{"slotId", mSlotName.substr(0, PREFIX)}, {"fullSlotId", mSlotName}, {"finalSlotId", final},
        {"fireArcId", static_cast<int>(state.firearcid)}, {"isSpawner", state.isSpanwerComponent ? 1 : 0}});
    // An existing slot type is kept. In that case the node doesn't get `fireArcGroup` either,
    // though `mArcGroup` is set.
    if (Node().Item("slotType") || Context::Root().GetValueOrElse("objects." + final + ".tag", "") != "TurretInfo")
        return;
    Write({{"slotType", ">!/objects." + final}, {"fireArcGroup", static_cast<int>(mArcGroup)}});
}

// ---- Values from the server ----

void CombatComponentController::ProcessState(const comms::ComponentState& state) {
    const Ref<CombatController> battle = Controller();
    if (mSlotName.empty() && state.slotid.Specified()) SetSlot(state);
    if (state.direction.Specified()) {
        const float direction = MathUtils::Heading(state.direction);
        // The new direction is stored before the event, which is raised only if the value differs.
        if (std::exchange(mDirection, direction) != direction) OnDirectionChanged.Raise(direction);
    }
    state.beforeFireMaxTime.CopyTo(mBeforeFireMaxTime);
    TakeRange(state);
    // Comes last, so that handlers of the shot already see the new direction, ranges and warm-up
    // time.
    if (state.fire.Specified() && !IsDisposed()) SetFireState(state.fire);
}

void CombatComponentController::TakeRange(const comms::ComponentState& state) {
    state.modminrange.CopyTo(mRangeMin);
    state.modmaxrange.CopyTo(mRangeMax);
    state.isWeaponActivated.CopyTo(mIsWeaponActivated);
    state.isExplosionWeapon.CopyTo(mIsExplosiveWeapon);
}

// Each "fire" from the server is a new shot, even if the status was already "fire".
void CombatComponentController::SetFireState(FireStatus status) {
    static constexpr std::pair<FireStatus, MessageForView> MESSAGES[] = {
        {FireStatus::FS_BEFORE, MessageForView::WeaponWarmup}, {FireStatus::FS_FIRE, MessageForView::WeaponFire},
        {FireStatus::FS_AFTER, MessageForView::WeaponAfter}};
    const bool isNew = std::exchange(mFireState, status) != status;
    // A repeated status other than "fire" must not restart `mStateTime`, or the warm-up would
    // begin again with each message.
    if (!isNew && status != FireStatus::FS_FIRE) return;
    mStateTime = 0;
    for (const auto& [told, message] : MESSAGES) {
        // Parts that launch drones or strikers send no messages to the views, but still raise
        // `OnFireStatusChanged`.
        if (told != status || mLaunchesCraft) continue;
        OnMessageForViewRecieved(message);
        if (const Ref<CombatObjectController> owner = mOwner.Hold()) owner->OnMessageForView.Raise(message, *this);
    }
    // A second shot in a row sends its messages again, but doesn't raise this event.
    if (isNew && !IsDisposed()) OnFireStatusChanged.Raise(status);
    if (status == FireStatus::FS_FIRE && !IsDisposed()) TellConditionalWeapon();
}

void CombatComponentController::TellConditionalWeapon() {
    // This compares the slot's own prefix, not the renamed one that chose the arc group. Only
    // ships show the effect, not buildings.
    if (Node().GetValueOrElse("slotId", "") != "XX" || !dynamic_cast<CombatShipController*>(Owner())) return;
    const Context* trigger = Node().Exists("type.conditionalTriggerRedirect");
    if (!trigger || trigger->GetValueOrElse("useForConditionalWeapon", 0) != 1) return;
    const std::string effect = trigger->GetValueOrElse("conditionalTriggerActiveEffect", "");
    const float duration = trigger->GetValueOrElse("duration", 0.f);
    if (duration > 0 && !effect.empty() && effect != "none")
        OnConditionalWeaponFiringStateChanged.Raise(effect, duration);
}

// ---- Update of each frame ----

void CombatComponentController::Update(const BattleFrame& frame) {
    if (mFireState != FireStatus::FS_NONE) mStateTime += static_cast<float>(frame.Step) / 1000;
    UpdateAbility();
    mFireArcAlpha = mIsWeaponActivated ? 1 : 0;
    // The ability's alpha replaces the one from the activation, so `UpdateAbility` has to run
    // first.
    if (mHasAbilityChargeDisplay) mFireArcAlpha = mAbilityChargeAlpha;
}

void CombatComponentController::UpdateAbility() {
    if (mAbility.IsCharging) {
        mHasAbilityChargeDisplay = true;
        mAbilityChargeAlpha = mAbility.Progress;
        return;
    }
    // Once set, this stays true even if the charges drop to 0 before the shot, so the display
    // lasts until the weapon fires.
    mIsWaitingAbilityShot |= mAbility.IsActive || mAbility.NumCharges > 0;
    const Ref<CombatController> battle = Controller();
    mHasAbilityChargeDisplay = mIsWaitingAbilityShot && battle && battle->IsInSkillMode;
    mAbilityChargeAlpha = mIsWaitingAbilityShot ? 1 : 0;
    // Cleared after the display values are set, so they still count the shot as awaited in this
    // frame. The comparison relies on the order of the statuses in the enum.
    if (mFireState >= FireStatus::FS_FIRE && mFireState <= FireStatus::FS_AFTER) mIsWaitingAbilityShot = false;
}

std::string CombatComponentController::AbilityTriggerEffect() const {
    return mAbility.IsActive ? Node().GetValueOrElse("type.activeAbility_triggerEffect", "") : "";
}

float CombatComponentController::GetBeforeFireProgress() const {
    // 1.5 of 2 seconds gives 0.75. The cap holds the value at 1 if the next status comes late.
    return mFireState == FireStatus::FS_BEFORE && mBeforeFireMaxTime > 0
        ? std::min(mStateTime / mBeforeFireMaxTime, 1.f)
        : 0;
}

bool CombatComponentController::HasAudioProperty(Text key, Text value) const {
    if (key == "category") return HasSoundCategory(value);
    // For "first", `value` is ignored and only the flag counts.
    return key == "first" ? FirstPlay : CombatObjectController::HasAudioProperty(key, value);
}

}  // namespace qd
