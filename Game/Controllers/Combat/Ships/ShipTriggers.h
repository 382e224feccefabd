#pragma once
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

// Effects of components that come when something happens: they build up, then run for some seconds. The ship's bar
// shows the one that ends next, from "conditionalTriggerStatus" of its node.
class ShipTriggers {
public:
    explicit ShipTriggers(ObjectController& ship)
        : mIcon(ship, "conditionalTriggerStatus.icon"), mIsShown(ship, "conditionalTriggerStatus.enabled"),
          mProgress(ship, "conditionalTriggerStatus.progress"), mStacks(ship, "conditionalTriggerStatus.stacks") {}
    struct ConditionalTriggerEffect {
        bool IsBuildingUp() const { return BuildUp >= 0; }
        float Progress() const { return Duration > 0 ? Timer / Duration : 0; }  // what is left, from 1 to 0
        std::string ComponentID, EffectActionState, ConditionalIcon;
        float Duration = 0, Timer = 0;  // seconds
        bool BeginCountdown = false;
        float BuildUp = -1, NextBuildUp = -1;  // below 0: none
        int Stacks = 0;
    };
    void Execute(const comms::CombatEntityState& entity);
    void Update(uint32_t step);
    void Clear();  // called when the ship is dead

    // raised for each effect once a frame, and when it ends
    Event<const ConditionalTriggerEffect&> OnConditionalTriggerEffectUpdated;
private:
    void SetupConditionalTriggerEffect(const comms::ConditionalTrigger& trigger);
    static ConditionalTriggerEffect Make(const comms::ConditionalTrigger& trigger);
    void ShowNext();
    std::vector<ConditionalTriggerEffect> mEffects;  // in the order in which they came
    Mirrored<std::string> mIcon;
    Mirrored<bool> mIsShown;
    Mirrored<float> mProgress;
    Mirrored<int> mStacks;
};

}  // namespace qd
