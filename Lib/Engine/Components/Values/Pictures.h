// Components that give widgets pictures and colours of the data tree. Each drives the widget on its own object unless
// it names others.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// The name of a sprite: "icon_[type]". "BLANK" hides it.
class ContextSpriteComponent : public ContextBindComponent {
    DESCRIBED(ContextSpriteComponent, ContextBindComponent)
public:
    FIELD(std::string, ContextValue);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return ContextValue; }
    void UpdateValue(Context& context) override;
};

// A colour that a text says, "#FF8000". White counts as none unless it may be shown.
class ContextHexColourComponent : public ContextBindComponent {
    DESCRIBED(ContextHexColourComponent, ContextBindComponent)
public:
    FIELD(std::string, m_SourceColour);
    FIELD(ThemeColor, m_DefaultColour) = Color::WHITE;
    FIELD(bool, m_ShowIfWhite) = false;
    FIELD(float, m_Alpha) = 1;
    DESCRIBED_END
    void SetBindString(std::string_view text);
    void CopyDefaultColourFromWidget();
protected:
    std::string_view GetBindString() override { return m_SourceColour; }
    void UpdateValue(Context& context) override;
    virtual void SetColour(const Color& colour);
};

// The same times a base colour, for several widgets.
class ContextHexColourMultiplyComponent : public ContextHexColourComponent {
    DESCRIBED(ContextHexColourMultiplyComponent, ContextHexColourComponent)
public:
    FIELD(ThemeColor, m_BaseColor) = Color::WHITE;
    FIELD(std::vector<WeakRef<Widget>>, m_Widgets);
    DESCRIBED_END
    void SetBaseColor(const Color& colour);
protected:
    void SetColour(const Color& colour) override;
private:
    Color mContextColor = Color::WHITE;
};

}  // namespace qd
