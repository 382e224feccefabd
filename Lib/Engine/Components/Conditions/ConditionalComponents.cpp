#include "Lib/Engine/Components/Conditions/ConditionalComponents.h"
#include "Lib/Engine/Components/Binding/UIUtils.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

DESCRIBE(ContextConditionalEnabledComponent)
DESCRIBE(ContextConditionalColorComponent)
DESCRIBE(ContextConditionalSpriteComponent)
DESCRIBE(ContextConditionalStringComponent)

// ---- Showing and enabling ----

void ContextConditionalEnabledComponent::SetResult(Context&, bool isOn) { Apply(isOn); }

void ContextConditionalEnabledComponent::Apply(bool isOn) {
    mCurrentTestState = isOn;
    UIUtils::SetEngineObjectArrayActive(Targets, isOn);
    UIUtils::SetEngineObjectArrayActive(TargetsOpposite, !isOn);
    OnEnabledChanged.Raise(isOn);
}

// ---- Colours, pictures and texts ----

void ContextConditionalColorComponent::SetResult(Context&, const ThemeColor& colour) {
    auto* widget = Object().Get<Widget>();
    if (!widget) return;
    Color shown = colour;
    if (UseAlphaFromWidget) shown.a = widget->GetColor().a;
    widget->SetColor(shown);
}

void ContextConditionalSpriteComponent::SetupAdditionalBinds(std::string& binds) {
    AddPlaceholders(binds, Conditions, Default);
}

void ContextConditionalStringComponent::SetupAdditionalBinds(std::string& binds) {
    AddPlaceholders(binds, Conditions, Default);
}

void ContextConditionalSpriteComponent::SetResult(Context& context, const std::string& name) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    const std::string shown = context.Process(name);
    sprite->SetName(shown);
    sprite->SetEnabled(shown != "BLANK");
}

void ContextConditionalStringComponent::SetResult(Context& context, const std::string& text) {
    if (auto* shown = Object().Get<Label>()) shown->SetText(context.Process(text));
}

}  // namespace qd
