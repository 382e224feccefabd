// Components that give widgets pictures and colours of the data tree. Each sets the widget on its own object, unless
// its fields name others.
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
private:
    std::string mPlayerNameChange, mShownAt;  // the template's own sprite, and the path whose sprite was shown last
};

}  // namespace qd
