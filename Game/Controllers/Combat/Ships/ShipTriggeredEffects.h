#pragma once
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

// Some parts of a ship become active for some seconds when something in the battle triggers them. This is called an
// effect here. Some effects must build up first. The ship's bar shows the effect that ends next. Its values are below
// "conditionalTriggerStatus" of the ship.
class ShipTriggeredEffects {
public:
    explicit ShipTriggeredEffects(ObjectController& ship)
        : mIcon(ship, "conditionalTriggerStatus.icon"), mIsShown(ship, "conditionalTriggerStatus.enabled"),
          mProgress(ship, "conditionalTriggerStatus.progress"), mStacks(ship, "conditionalTriggerStatus.stacks") {}
    struct ConditionalTriggerEffect {
        bool IsBuildingUp() const { return BuildUp >= 0; }
        // The part of the time that is left: 1 at the start, 0 at the end.
        float Progress() const { return Duration > 0 ? Timer / Duration : 0; }
        std::string ComponentID, EffectActionState, ConditionalIcon;
        float Duration = 0, Timer = 0;  // seconds
        bool BeginCountdown = false;
        float BuildUp = -1, NextBuildUp = -1;  // less than 0: the effect doesn't build up
        int Stacks = 0;
    };
    void Execute(const comms::CombatEntityState& entity);
    void Update(uint32_t step);
    void Clear();

    // Raised once a frame for each effect, and when the effect ends.
    Event<const ConditionalTriggerEffect&> OnConditionalTriggerEffectUpdated;
private:
    void SetupConditionalTriggerEffect(const comms::ConditionalTrigger& trigger);
    static ConditionalTriggerEffect Make(const comms::ConditionalTrigger& trigger);
    void ShowNext();
    std::vector<ConditionalTriggerEffect> mEffects;
    Mirrored<std::string> mIcon;
    Mirrored<bool> mIsShown;
    Mirrored<float> mProgress;
    Mirrored<int> mStacks;
};

}  // namespace qd
