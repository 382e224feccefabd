#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/GameData/NamedCondition.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"

namespace qd {

// The icons of effects that help or harm ships or buildings in a battle.
class IconStatusParam : public ZelBehaviour {
    DESCRIBED(IconStatusParam, ZelBehaviour)
public:
    FIELD(std::vector<FxPlacementStatusParam>, StatusFxPlacements);
    DESCRIBED_END
};

// For each visible effect of objects on the maps: how long it runs, and the name of the state that follows it.
class MetaStatusFxParams : public ZelBehaviour {
    DESCRIBED(MetaStatusFxParams, ZelBehaviour)
public:
    struct ProgressFx {
        DESCRIBED_RECORD(ProgressFx)
        FIELD(std::string, FxName);
        FIELD(float, AnimationTime) = 0;  // seconds
        DESCRIBED_END
    };
    struct OnCompleteState {
        DESCRIBED_RECORD(OnCompleteState)
        FIELD(std::string, FxName);
        FIELD(std::string, OnCompleteStateName);
        DESCRIBED_END
    };
    FIELD(std::vector<ProgressFx>, m_ProgressFxTimes);
    FIELD(std::vector<OnCompleteState>, m_OnCompleteState);
    DESCRIBED_END

    float GetAnimationTime(std::string_view name) const;          // -1 when it isn't listed
    std::string_view GetOnComplete(std::string_view name) const;  // empty when nothing follows
};

// The icons and effects of a building, which depend on its current work.
class ModuleStatusFxParams : public ZelBehaviour {
    DESCRIBED(ModuleStatusFxParams, ZelBehaviour)
public:
    struct StateIcons {
        DESCRIBED_RECORD(StateIcons)
        FIELD(std::string, State);
        FIELD(std::string, SpriteName);  // the name of the effect that shows the icon
        FIELD(int, Priority) = 0;
        DESCRIBED_END
    };
    struct ProgressFx {
        DESCRIBED_RECORD(ProgressFx)
        FIELD(NamedCondition, Condition);
        FIELD(std::string, FxName);
        FIELD(float, AnimationTime) = 0;
        DESCRIBED_END
    };
    struct ProgressAdditionalFx {
        DESCRIBED_RECORD(ProgressAdditionalFx)
        FIELD(NamedCondition, Condition);
        FIELD(std::string, FxName);
        DESCRIBED_END
    };
    struct ProcessCompleteCondFx {
        DESCRIBED_RECORD(ProcessCompleteCondFx)
        FIELD(NamedCondition, Condition);  // without a condition the effect is always shown
        FIELD(std::string, FxName);
        FIELD(float, FxTime) = 0;  // how many seconds the effect stays
        DESCRIBED_END
    };
    struct ProcessCompleteStateFx {
        DESCRIBED_RECORD(ProcessCompleteStateFx)
        FIELD(std::string, State);
        FIELD(std::vector<ProcessCompleteCondFx>, Conditions);
        DESCRIBED_END
    };
    FIELD(std::vector<StateIcons>, m_Icons);
    FIELD(std::vector<ProgressFx>, m_ProgressFxConditions);
    FIELD(std::vector<ProgressAdditionalFx>, m_AdditionalProgressFx);
    FIELD(std::vector<ProcessCompleteStateFx>, m_ProcessCompleteFx);
    DESCRIBED_END

    const std::vector<StateIcons>& Icons() const { return m_Icons; }
    // The visual effects for work that is going on, each with a condition. The building shows the first effect whose
    // condition is true.
    const std::vector<ProgressFx>& ProgressFxConditions() const { return m_ProgressFxConditions; }
    std::string ProgressFxBindString() const;  // the paths of the values on which these conditions depend
    std::string_view GetAdditionalProgressFx(const Context& context) const;  // empty: none
    // The effect that is shown when a building has finished the work `stateName`; null if there is none.
    const ProcessCompleteCondFx* GetProcessCompleteFx(std::string_view stateName, const Context& context) const;
};

}  // namespace qd
