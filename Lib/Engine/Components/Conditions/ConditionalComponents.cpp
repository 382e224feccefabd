#include "Lib/Engine/Components/Conditions/ConditionalComponents.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include <set>

namespace qd {

DESCRIBE(ContextConditionalEnabledComponent)
DESCRIBE(ContextConditionalMultiTargetEnabledComponent)
DESCRIBE(ContextConditionalDispatchComponent)
DESCRIBE(ContextConditionalMultistateSwitch)
DESCRIBE(ContextEnabledMultistateSwitch)
DESCRIBE(ContextSelectedMultistateSwitch)
DESCRIBE(ContextMultiStateSwitchComponent)
DESCRIBE(ContextConditionalButtonState)
DESCRIBE_RECORD(ButtonAndState)
DESCRIBE(ContextConditionalMultiButtonState)
DESCRIBE(ContextConditionalColorComponent)
DESCRIBE(ContextConditionalMultiTargetColorComponent)
DESCRIBE(ContextConditionalSpriteComponent)
DESCRIBE_RECORD(SpriteAndString)
DESCRIBE(ContextConditionalMultiSpriteComponent)
DESCRIBE(ContextConditionalStringComponent)
DESCRIBE(ContextConditionalSplitStringComponent)
DESCRIBE(ContextConditionalLabel)
DESCRIBE(ContextConditionalScratchStringComponent)
DESCRIBE(ContextConditionalPositionComponent)
DESCRIBE(ContextConditionalCopyTransformComponent)
DESCRIBE(ContextConditionalCopyAnchorValuesComponent)
DESCRIBE(ContextConditionalWidgetSize)
DESCRIBE(ContextConditionalTween)
DESCRIBE_RECORD(PairIntInt)
DESCRIBE(ContextConditionalTweenHeight)
DESCRIBE(ContextChangeAnimationComponent)
DESCRIBE(ContextEnableAnimationComponent)
DESCRIBE(ContextConditionalPathFromContextComponent)

// ---- On and off ----

void ContextConditionalEnabledComponent::SetResult(Context&, bool isOn) { Apply(isOn); }
void ContextConditionalEnabledComponent::Apply(bool isOn) {
    mCurrentTestState = isOn;
    UIUtils::SetEngineObjectArrayActive(Targets, isOn);
    UIUtils::SetEngineObjectArrayActive(TargetsOpposite, !isOn);
    OnEnabledChanged.Raise(isOn);
}

void ContextConditionalMultiTargetEnabledComponent::SetResult(Context&, const Targets& shown) {
    const auto contains = [](const Targets& targets, const ZelObject* object) {
        return std::ranges::any_of(targets, [&](const WeakRef<ZelObject>& target) { return target.Get() == object; });
    };
    UIUtils::SetEngineObjectArrayActive(shown, true);
    const auto hideOthers = [&](const Targets& targets) {
        for (const WeakRef<ZelObject>& target : targets)
            if (!contains(shown, target.Get())) UIUtils::EnableEngineObject(target.Get(), false);
    };
    for (const auto& condition : Conditions) hideOthers(condition.Value);
    hideOthers(Default);
}

// ---- Buttons ----

void ContextConditionalMultistateSwitch::SetResult(Context&, bool enabled) {
    for (const WeakRef<MultiStateButton>& target : Targets) if (target) target->SetButtonEnabled(enabled);
    for (const WeakRef<MultiStateButton>& target : TargetsOpposite) if (target) target->SetButtonEnabled(!enabled);
}
void ContextEnabledMultistateSwitch::SetResult(Context&, bool enabled) {
    if (auto* button = Object().Get<MultiStateButton>()) button->SetButtonEnabled(enabled);
}
void ContextSelectedMultistateSwitch::SetResult(Context&, bool selected) {
    if (auto* button = Object().Get<MultiStateButton>()) button->SetSelected(selected);
}
void ContextMultiStateSwitchComponent::SetResult(Context&, const std::string& look) {
    if (auto* button = Object().Get<MultiStateButton>()) button->SetState(look);
}
void ContextConditionalMultiButtonState::UpdateValue(Context& context) {
    const auto* chosen = static_cast<const ContextConditionWith<ButtonAndState>*>(Choose(context));
    if (!chosen || chosen->Value.ButtonState.empty() || !chosen->Value.Button) return;
    chosen->Value.Button->SetState(chosen->Value.ButtonState);
    for (const auto& condition : Conditions)
        if (condition.Value.Button && condition.Value.Button.Get() != chosen->Value.Button.Get()) condition.Value.Button->SetState(Default);
}

// ---- Colours, pictures and texts ----

void ContextConditionalColorComponent::SetResult(Context&, const ThemeColor& colour) {
    auto* widget = Object().Get<Widget>();
    if (!widget) return;
    Color shown = colour;
    if (UseAlphaFromWidget) shown.a = widget->GetColor().a;
    widget->SetColor(shown);
}
void ContextConditionalMultiTargetColorComponent::SetResult(Context&, const ThemeColor& colour) {
    for (const WeakRef<Widget>& widget : Targets) if (widget) widget->SetColor(colour);
}

// For the three whose results are texts with places.
static void AddResultBinds(std::string& binds, const std::vector<ContextConditionString>& conditions, const std::string& orElse, void (*add)(std::string&, std::string_view)) {
    for (const ContextConditionString& condition : conditions) add(binds, condition.Value);
    add(binds, orElse);
}
void ContextConditionalSpriteComponent::SetupAdditionalBinds(std::string& binds) { AddResultBinds(binds, Conditions, Default, AddPlaces); }
void ContextConditionalStringComponent::SetupAdditionalBinds(std::string& binds) { AddResultBinds(binds, Conditions, Default, AddPlaces); }
void ContextConditionalSplitStringComponent::SetupAdditionalBinds(std::string& binds) { AddResultBinds(binds, Conditions, Default, AddPlaces); }

void ContextConditionalSpriteComponent::SetResult(Context& context, const std::string& name) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    const std::string shown = context.Process(name);
    sprite->SetName(shown);
    sprite->SetEnabled(shown != "BLANK");
}
void ContextConditionalMultiSpriteComponent::SetResult(Context&, const std::vector<SpriteAndString>& names) {
    for (const SpriteAndString& pair : names)
        if (pair.SpriteWidget && !pair.SpriteName.empty()) pair.SpriteWidget->SetName(pair.SpriteName);
}
void ContextConditionalStringComponent::SetResult(Context& context, const std::string& text) {
    if (auto* shown = Object().Get<Label>()) shown->SetText(context.Process(text));
}
void ContextConditionalSplitStringComponent::SetResult(Context&, const std::string& text) {
    if (auto* split = Object().Get<ContextStringSplitComponent>()) split->SetText(text);
}

void ContextConditionalLabel::SetupAdditionalBinds(std::string& binds) { AddResultBinds(binds, Conditions, {}, AddPlaces); }
void ContextConditionalLabel::UpdateValue(Context& context) {
    Label* shown = label ? label.Get() : Object().Get<Label>();
    if (!shown) return;
    std::string text;
    for (const ContextConditionString& condition : Conditions)
        if (condition.Holds(context)) text += condition.Value;
    text = context.Process(text);
    for (size_t place = 0; (place = text.find("\\n", place)) != text.npos; ++place) text.replace(place, 2, "\n");
    std::erase(text, '\\');
    shown->SetText(text);
}

bool ContextConditionalScratchStringComponent::IsContextScratch() const {
    return ScratchString.find('[') != std::string::npos && ScratchString.find(']') != std::string::npos && !ScratchString.starts_with("[/s.");
}
void ContextConditionalScratchStringComponent::SetupAdditionalBinds(std::string& binds) {
    for (const auto& condition : Conditions)
        for (const std::string& text : condition.Value) AddPlaces(binds, text);
    for (const std::string& text : Default) AddPlaces(binds, text);
    if (IsContextScratch()) binds += ScratchString;
    for (const auto& other : additionalConditionComponents)
        if (other && other.Get() != this) binds += other->GetBindString();
}
void ContextConditionalScratchStringComponent::UpdateValue(Context& context) {
    for (const auto& other : additionalConditionComponents)
        if (other && other.Get() != this) other->UpdateValue(context);
    ConditionalFor::UpdateValue(context);
}
void ContextConditionalScratchStringComponent::SetResult(Context& context, const std::vector<std::string>& texts) {
    Context& scratch = Context::Scratch();
    for (size_t i = 0; i < texts.size(); ++i)
        scratch.SetPlainText("s" + std::to_string(static_cast<size_t>(indexOffset) + i), context.Process(texts[i]));
    auto* shown = Object().Get<Label>();
    if (!shown) return;
    const std::string text = IsContextScratch()
        ? context.GetValueOrElse(ContextUtils::RemoveContextStringBrackets(ScratchString), std::string_view()) : ScratchString;
    shown->SetText(scratch.Process(text));
}

// ---- Places, sizes and motion ----

void ContextConditionalCopyTransformComponent::SetResult(Context&, const WeakRef<SceneObject>& other) {
    if (!other) return;
    Object().SetLocalPosition(other->LocalPosition());
    Object().SetLocalRotation(other->LocalRotation());
    Object().SetLocalScale(other->LocalScale());
}
void ContextConditionalCopyAnchorValuesComponent::SetResult(Context&, const WeakRef<Widget>& other) {
    auto* widget = Object().Get<Widget>();
    if (!widget || !other) return;
    for (SideAnchor SideAnchors::* side : {&SideAnchors::Left, &SideAnchors::Right, &SideAnchors::Bottom, &SideAnchors::Top})
        (widget->Anchors().*side).Absolute = (other->Anchors().*side).Absolute;
}
void ContextConditionalWidgetSize::SetResult(Context&, const Vector2& size) {
    if (auto* widget = Object().Get<Widget>()) widget->SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
}

void ContextConditionalTween::SetResult(Context&, const Tweens& chosen) {
    const auto isChosen = [&](const Tween* tween) {
        return std::ranges::any_of(chosen, [&](const WeakRef<Tween>& other) { return other.Get() == tween; });
    };
    if (ResetInactiveTweenersOnChange) {
        for (const auto& condition : Conditions) {
            for (const WeakRef<Tween>& tween : condition.Value) {
                if (!tween) continue;
                if (tween->IsEnabled() && !isChosen(tween.Get())) tween->ResetToBeginning();
                tween->SetEnabled(false);
            }
        }
    }
    for (const WeakRef<Tween>& tween : chosen) {
        if (!tween || (tween->IsEnabled() && !ResetActiveTweenersOnChange)) continue;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}
void ContextConditionalTweenHeight::SetResult(Context&, const PairIntInt& heights) {
    auto* tween = Object().Get<HeightTween>();
    if (!tween || (tween->From() == heights.Value1 && tween->To() == heights.Value2)) return;
    tween->SetFrom(heights.Value1);
    tween->SetTo(heights.Value2);
    tween->SetEnabled(true);
}

void ContextChangeAnimationComponent::SetResult(Context&, int result) {
    const int last = std::exchange(mLastValue, result);
    if (last == -1 || result == -1 || last == result || !m_Animator) return;
    if (m_IsTrigger) return m_Animator->SetTrigger(AnimationName);
    m_Animator->SetEnabled(true);
    m_Animator->Play(AnimationName);
}

// ---- Other places of the data tree ----

void ContextConditionalPathFromContextComponent::SetResult(Context&, const std::string& path) {
    if (mCurrentlyUpdating) return log.Remote("CRITICAL.ContextConditionalPathFromContextComponent.UpdateValue", "Target path must not be in this items bind");
    struct Updating {
        explicit Updating(bool& flag) : Flag(flag) { Flag = true; }
        ~Updating() { Flag = false; }
        bool& Flag;
    } updating(mCurrentlyUpdating);
    for (const WeakRef<ContextPathComponent>& target : std::vector(m_TargetPaths))
        if (target) target->SetPath(path);
}

}  // namespace qd
