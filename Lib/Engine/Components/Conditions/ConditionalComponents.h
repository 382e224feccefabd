// What the interface switches by conditions. Each drives the widget on its own object unless it names others; where a result is a
// text with places, these are filled and followed.
#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"
#include "Platform/Scene/Animator.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

#define CONDITIONS(ResultType) \
    FIELD(std::vector<ContextConditionWith<ResultType>>, Conditions)

// ---- On and off ----

// Shows or enables some things and hides or disables others.
class ContextConditionalEnabledComponent : public ConditionalFor<ContextConditionalEnabledComponent> {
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

// Of all things that its conditions name, shows those of the one that holds.
class ContextConditionalMultiTargetEnabledComponent : public ConditionalFor<ContextConditionalMultiTargetEnabledComponent> {
    DESCRIBED(ContextConditionalMultiTargetEnabledComponent, ContextConditionalComponent)
public:
    using Targets = std::vector<WeakRef<ZelObject>>;
    CONDITIONS(Targets);
    FIELD(Targets, Default);
    DESCRIBED_END
    void SetResult(Context& context, const Targets& shown);
};

class ContextConditionalDispatchComponent : public ConditionalFor<ContextConditionalDispatchComponent> {
    DESCRIBED(ContextConditionalDispatchComponent, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = true;
    DESCRIBED_END
    void SetResult(Context&, bool result) { OnResultUpdate.Raise(result); }
    Event<bool> OnResultUpdate;
};

// ---- Buttons ----

class ContextConditionalMultistateSwitch : public ConditionalFor<ContextConditionalMultistateSwitch> {
    DESCRIBED(ContextConditionalMultistateSwitch, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = true;
    FIELD(std::vector<WeakRef<MultiStateButton>>, Targets);
    FIELD(std::vector<WeakRef<MultiStateButton>>, TargetsOpposite);
    DESCRIBED_END
    void SetResult(Context& context, bool enabled);
};
class ContextEnabledMultistateSwitch : public ConditionalFor<ContextEnabledMultistateSwitch> {
    DESCRIBED(ContextEnabledMultistateSwitch, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = true;
    DESCRIBED_END
    void SetResult(Context& context, bool enabled);
};
class ContextSelectedMultistateSwitch : public ConditionalFor<ContextSelectedMultistateSwitch> {
    DESCRIBED(ContextSelectedMultistateSwitch, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = true;
    DESCRIBED_END
    void SetResult(Context& context, bool selected);
};
// The look of the button on its own object, or of another one.
class ContextMultiStateSwitchComponent : public ConditionalFor<ContextMultiStateSwitchComponent> {
    DESCRIBED(ContextMultiStateSwitchComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& look);
};
class ContextConditionalButtonState : public ConditionalFor<ContextConditionalButtonState> {
    DESCRIBED(ContextConditionalButtonState, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default) = "normal";
    FIELD(WeakRef<MultiStateButton>, Target);
    DESCRIBED_END
    void SetResult(Context&, const std::string& look) { if (Target) Target->SetState(look); }
};
struct ButtonAndState {
    DESCRIBED_RECORD(ButtonAndState)
    FIELD(std::string, ButtonState);
    FIELD(WeakRef<MultiStateButton>, Button);
    DESCRIBED_END
};
// Several buttons as one selector: one gets a look of its own, all others the default.
class ContextConditionalMultiButtonState : public ContextConditionalComponent {
    DESCRIBED(ContextConditionalMultiButtonState, ContextConditionalComponent)
public:
    CONDITIONS(ButtonAndState);
    FIELD(std::string, Default) = "normal";
    DESCRIBED_END
protected:
    const ContextCondition* ConditionAt(size_t index) const override { return index < Conditions.size() ? &Conditions[index] : nullptr; }
    void UpdateValue(Context& context) override;
};

// ---- Colours, pictures and texts ----

class ContextConditionalColorComponent : public ConditionalFor<ContextConditionalColorComponent> {
    DESCRIBED(ContextConditionalColorComponent, ContextConditionalComponent)
public:
    CONDITIONS(ThemeColor);
    FIELD(ThemeColor, Default) = Color::WHITE;
    FIELD(bool, UseAlphaFromWidget) = false;
    DESCRIBED_END
    void SetResult(Context& context, const ThemeColor& colour);
};
class ContextConditionalMultiTargetColorComponent : public ConditionalFor<ContextConditionalMultiTargetColorComponent> {
    DESCRIBED(ContextConditionalMultiTargetColorComponent, ContextConditionalComponent)
public:
    CONDITIONS(ThemeColor);
    FIELD(ThemeColor, Default) = Color::WHITE;
    FIELD(std::vector<WeakRef<Widget>>, Targets);
    DESCRIBED_END
    void SetResult(Context& context, const ThemeColor& colour);
};
class ContextConditionalSpriteComponent : public ConditionalFor<ContextConditionalSpriteComponent> {
    DESCRIBED(ContextConditionalSpriteComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& name);          // "BLANK" hides it
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};
struct SpriteAndString {
    DESCRIBED_RECORD(SpriteAndString)
    FIELD(std::string, SpriteName);
    FIELD(WeakRef<Sprite>, SpriteWidget);
    DESCRIBED_END
};
class ContextConditionalMultiSpriteComponent : public ConditionalFor<ContextConditionalMultiSpriteComponent> {
    DESCRIBED(ContextConditionalMultiSpriteComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::vector<SpriteAndString>);
    FIELD(std::vector<SpriteAndString>, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::vector<SpriteAndString>& names);
};
class ContextConditionalStringComponent : public ConditionalFor<ContextConditionalStringComponent> {
    DESCRIBED(ContextConditionalStringComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& text);
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};
class ContextConditionalSplitStringComponent : public ConditionalFor<ContextConditionalSplitStringComponent> {
    DESCRIBED(ContextConditionalSplitStringComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& text);
protected:
    void SetupAdditionalBinds(std::string& binds) override;
};
// All texts whose expressions hold, one after the other.
class ContextConditionalLabel : public ContextConditionalComponent {
    DESCRIBED(ContextConditionalLabel, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(WeakRef<Label>, label);
    DESCRIBED_END
protected:
    const ContextCondition* ConditionAt(size_t index) const override { return index < Conditions.size() ? &Conditions[index] : nullptr; }
    void SetupAdditionalBinds(std::string& binds) override;
    void UpdateValue(Context& context) override;
};
// Puts texts into the scratch values "s0", "s1" … and shows a template that uses them.
class ContextConditionalScratchStringComponent : public ConditionalFor<ContextConditionalScratchStringComponent> {
    DESCRIBED(ContextConditionalScratchStringComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::vector<std::string>);
    FIELD(std::vector<std::string>, Default);
    FIELD(std::string, ScratchString);                  // the template, or a path to one
    FIELD(std::vector<WeakRef<ContextConditionalScratchStringComponent>>, additionalConditionComponents);     // fill others first
    FIELD(int, indexOffset) = 0;
    DESCRIBED_END
    void SetResult(Context& context, const std::vector<std::string>& texts);
protected:
    void SetupAdditionalBinds(std::string& binds) override;
    void UpdateValue(Context& context) override;
private:
    bool IsContextScratch() const;
};

// ---- Places, sizes and motion ----

class ContextConditionalPositionComponent : public ConditionalFor<ContextConditionalPositionComponent> {
    DESCRIBED(ContextConditionalPositionComponent, ContextConditionalComponent)
public:
    CONDITIONS(Vector3);
    FIELD(Vector3, Default);
    DESCRIBED_END
    void SetResult(Context&, const Vector3& place) { Object().SetLocalPosition(glm::trunc(place)); }
};
class ContextConditionalCopyTransformComponent : public ConditionalFor<ContextConditionalCopyTransformComponent> {
    DESCRIBED(ContextConditionalCopyTransformComponent, ContextConditionalComponent)
public:
    CONDITIONS(WeakRef<SceneObject>);
    FIELD(WeakRef<SceneObject>, Default);
    DESCRIBED_END
    void SetResult(Context& context, const WeakRef<SceneObject>& other);
};
// The offsets of another widget's side anchors.
class ContextConditionalCopyAnchorValuesComponent : public ConditionalFor<ContextConditionalCopyAnchorValuesComponent> {
    DESCRIBED(ContextConditionalCopyAnchorValuesComponent, ContextConditionalComponent)
public:
    CONDITIONS(WeakRef<Widget>);
    FIELD(WeakRef<Widget>, Default);
    DESCRIBED_END
    void SetResult(Context& context, const WeakRef<Widget>& other);
};
class ContextConditionalWidgetSize : public ConditionalFor<ContextConditionalWidgetSize> {
    DESCRIBED(ContextConditionalWidgetSize, ContextConditionalComponent)
public:
    CONDITIONS(Vector2);
    FIELD(Vector2, Default);
    DESCRIBED_END
    void SetResult(Context& context, const Vector2& size);
};
class ContextConditionalTween : public ConditionalFor<ContextConditionalTween> {
    DESCRIBED(ContextConditionalTween, ContextConditionalComponent)
public:
    using Tweens = std::vector<WeakRef<Tween>>;
    CONDITIONS(Tweens);
    FIELD(Tweens, Default);
    FIELD(bool, ResetInactiveTweenersOnChange) = true;
    FIELD(bool, ResetActiveTweenersOnChange) = true;
    DESCRIBED_END
    void SetResult(Context& context, const Tweens& chosen);
};
struct PairIntInt {
    DESCRIBED_RECORD(PairIntInt)
    FIELD(int, Value1) = 0;
    FIELD(int, Value2) = 0;
    DESCRIBED_END
};
// Where a height tween begins and ends.
class ContextConditionalTweenHeight : public ConditionalFor<ContextConditionalTweenHeight> {
    DESCRIBED(ContextConditionalTweenHeight, ContextConditionalComponent)
public:
    CONDITIONS(PairIntInt);
    FIELD(PairIntInt, Default);
    DESCRIBED_END
    void SetResult(Context& context, const PairIntInt& heights);
};
// Plays an animation whenever its number changes; -1 stands for "unknown".
class ContextChangeAnimationComponent : public ConditionalFor<ContextChangeAnimationComponent> {
    DESCRIBED(ContextChangeAnimationComponent, ContextConditionalComponent)
public:
    CONDITIONS(int);
    FIELD(int, Default) = -1;
    FIELD(bool, m_IsTrigger) = false;
    FIELD(WeakRef<Animator>, m_Animator);
    FIELD(std::string, AnimationName) = "SinglePulseAnimation";
    DESCRIBED_END
    void SetResult(Context& context, int result);
private:
    int mLastValue = -1;
};
class ContextEnableAnimationComponent : public ConditionalFor<ContextEnableAnimationComponent> {
    DESCRIBED(ContextEnableAnimationComponent, ContextConditionalComponent)
public:
    CONDITIONS(bool);
    FIELD(bool, Default) = false;
    FIELD(WeakRef<Animator>, m_Animator);
    DESCRIBED_END
    void SetResult(Context&, bool isOn) { if (m_Animator) m_Animator->SetEnabled(isOn); }
};

// ---- Other places of the data tree ----

// Points path components, which must not lie on its own way, at the path of the condition that holds.
class ContextConditionalPathFromContextComponent : public ConditionalFor<ContextConditionalPathFromContextComponent> {
    DESCRIBED(ContextConditionalPathFromContextComponent, ContextConditionalComponent)
public:
    CONDITIONS(std::string);
    FIELD(std::string, Default);
    FIELD(std::vector<WeakRef<ContextPathComponent>>, m_TargetPaths);
    DESCRIBED_END
    void SetResult(Context& context, const std::string& path);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextConditionalPathFromContextComponent>();
    bool mCurrentlyUpdating = false;
};

#undef CONDITIONS

}  // namespace qd
