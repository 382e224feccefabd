// Components that change parts of the interface if conditions are met. Each changes the widget on its own object,
// unless its fields refer to other objects. Placeholders in texts, such as "[name]", are replaced by values from the
// data tree.
#pragma once
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

#define CONDITIONS(ResultType) FIELD(std::vector<ContextConditionWith<ResultType>>, Conditions)

// ---- Showing and enabling ----

// Enables or shows the objects in `Targets` while its condition is met, and those in `TargetsOpposite` while it isn't.
class ContextConditionalEnabledComponent : public ConditionalBase<ContextConditionalEnabledComponent> {
    DESCRIBED(ContextConditionalEnabledComponent, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = true;
    FIELD(std::vector<WeakRef<ZelObject>>, Targets);
    FIELD(std::vector<WeakRef<ZelObject>>, TargetsOpposite);
    DESCRIBED_END
    void SetResult(Context& context, bool isOn);
    void ResetToDefault() { Apply(Default); }
    void ToggleTargets() { Apply(!mCurrentTestState.value_or(Default)); }
    Event<bool> OnEnabledChanged;
private:
    void Apply(bool isOn);
    std::optional<bool> mCurrentTestState;
};

// ---- Colours, pictures and texts ----

class ContextConditionalColorComponent : public ConditionalBase<ContextConditionalColorComponent> {
    DESCRIBED(ContextConditionalColorComponent, ContextConditionalComponent)
public:
    CONDITIONS(ThemeColor);
    FIELD(ThemeColor, Default) = Color::WHITE;
    FIELD(bool, UseAlphaFromWidget) = false;
    DESCRIBED_END
    void SetResult(Context& context, const ThemeColor& colour);
};
class ContextConditionalSpriteComponent : public ConditionalBase<ContextConditionalSpriteComponent> {
    DESCRIBED(ContextConditionalSpriteComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& name);  // "BLANK" hides the sprite
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};
class ContextConditionalStringComponent : public ConditionalBase<ContextConditionalStringComponent> {
    DESCRIBED(ContextConditionalStringComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& text);
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};

#undef CONDITIONS

}  // namespace qd
