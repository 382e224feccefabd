#include "Lib/Engine/Components/Values/Pictures.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextSpriteComponent)
DESCRIBE(ContextHexColourComponent)
DESCRIBE(ContextHexColourMultiplyComponent)

void ContextSpriteComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    bool isMissing = false;
    const std::string name = context.Process(ContextValue, isMissing);
    if (isMissing) return;  // until the value comes, it shows what it was made with
    sprite->SetName(name);
    sprite->SetEnabled(name != "BLANK");
}

void ContextHexColourComponent::SetBindString(std::string_view text) {
    m_SourceColour = text;
    ForceFullRebind();
}

void ContextHexColourComponent::CopyDefaultColourFromWidget() {
    if (auto* widget = Object().Get<Widget>()) m_DefaultColour = widget->GetColor();
}

void ContextHexColourComponent::UpdateValue(Context& context) {
    Color colour = m_DefaultColour, named;
    if (ColorUtils::TryHexToColor(context.Process(m_SourceColour), named) && (m_ShowIfWhite || named != Color::WHITE)) {
        colour = named;
        colour.a = m_Alpha;
    }
    SetColour(colour);
}

void ContextHexColourComponent::SetColour(const Color& colour) {
    if (auto* widget = Object().Get<Widget>()) widget->SetColor(colour);
}

void ContextHexColourMultiplyComponent::SetBaseColor(const Color& colour) {
    m_BaseColor = colour;
    SetColour(mContextColor);
}

void ContextHexColourMultiplyComponent::SetColour(const Color& colour) {
    mContextColor = colour;
    for (const WeakRef<Widget>& widget : m_Widgets)
        if (widget) widget->SetColor(mContextColor * m_BaseColor);
}

}  // namespace qd
