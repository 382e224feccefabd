/*
 * Keeps a list of the effects that the server has triggered on a ship, with one entry for each
 * component. Execute adds or changes entries, and Update counts their time down, tells the
 * listeners, removes what has ended and chooses the effect to show.
 */
#include "Game/Controllers/Combat/Ships/ShipTriggeredEffects.h"
#include "QDProto/BattleState.h"

namespace qd {

void ShipTriggeredEffects::Execute(const comms::CombatEntityState& entity) {
    for (const comms::ConditionalTrigger& trigger : entity.conditionalTriggers)
        if (trigger.componentId.Specified() && trigger.triggerId.Specified()) SetupConditionalTriggerEffect(trigger);
}

// If the definitions don't contain the trigger, its duration is 0, and it ends at once.
ShipTriggeredEffects::ConditionalTriggerEffect ShipTriggeredEffects::Make(const comms::ConditionalTrigger& trigger) {
    const Context& root = Context::Root();
    const std::string component(trigger.componentId),
        path = "objects." + component, definition = "conditionalTriggers." + std::string(trigger.triggerId);
    return {.ComponentID = component,
        .EffectActionState = root.GetValueOrElse(path + ".conditionalFx", ""),
        .ConditionalIcon = root.GetValueOrElse(path + ".conditionalIcon", ""),
        .Duration = root.GetValueOrElse(definition + ".duration", 0.f),
        .Timer = trigger.duration,
        .BeginCountdown = trigger.countdown,
        .BuildUp = trigger.buildup.Specified() ? float{trigger.buildup} : -1};
}

void ShipTriggeredEffects::SetupConditionalTriggerEffect(const comms::ConditionalTrigger& trigger) {
    // The search uses the component alone, so another trigger of the same component changes the
    // existing entry.
    const auto found = std::ranges::find(
        mEffects, std::string_view(trigger.componentId), &ConditionalTriggerEffect::ComponentID);
    if (found == mEffects.end()) {
        mEffects.push_back(Make(trigger));
        mEffects.back().Stacks = trigger.stacks;
        return;
    }
    // Progress() divides by this duration: 3 seconds left of 6 give 0.5.
    if (trigger.dynamicDuration > 0) found->Duration = trigger.dynamicDuration;
    if (trigger.countdown.Specified()) {
        found->BeginCountdown = trigger.countdown;
        found->Timer = trigger.duration;
        // Ends the building up. Otherwise Update would neither count the timer down nor remove the
        // effect.
        found->BuildUp = -1;
    } else trigger.buildup.CopyTo(found->BuildUp);
    trigger.nextBuildup.CopyTo(found->NextBuildUp);
    found->Stacks = trigger.stacks;
}

void ShipTriggeredEffects::Update(uint32_t step) {
    if (mEffects.empty()) return;
    for (ConditionalTriggerEffect& effect : mEffects)
        if (!effect.IsBuildingUp() && effect.BeginCountdown) effect.Timer -= static_cast<float>(step) / 1000;
    // Comes before the removal, so that listeners also get an effect whose progress has just
    // reached 0 or less.
    for (size_t i = 0; i < mEffects.size(); ++i) OnConditionalTriggerEffectUpdated.Raise(mEffects[i]);
    std::erase_if(mEffects,
        [](const ConditionalTriggerEffect& effect) { return !effect.IsBuildingUp() && effect.Progress() <= 0; });
    ShowNext();
}

// Compares the shares that are left, not the seconds: 3 of 10 seconds (0.3) goes before 2 of 4
// (0.5). If two are equal, the earlier entry stays. Effects without an icon are never shown.
void ShipTriggeredEffects::ShowNext() {
    const ConditionalTriggerEffect* next = nullptr;
    for (const ConditionalTriggerEffect& effect : mEffects)
        if (effect.Progress() > 0 && !effect.ConditionalIcon.empty() && (!next || effect.Progress() < next->Progress()))
            next = &effect;
    mIsShown.Set(next != nullptr);
    if (!next) return;
    mIcon.Set(next->ConditionalIcon);
    mProgress.Set(next->Progress());
    mStacks.Set(next->Stacks);
}

// Has to hide the status itself, because Update returns early when the list is empty.
void ShipTriggeredEffects::Clear() {
    mEffects.clear();
    mIcon.Set({});
    mIsShown.Set(false);
    mProgress.Set(0);
    mStacks.Set(0);
}

}  // namespace qd
