// Components that show pictures and colours given by the data tree. They change the widget on their own object, unless
// a field refers to another one.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Shows the sprite with a name such as "icon_[type]". The name "BLANK" hides it.
class ContextSpriteComponent : public ContextBindComponent {
    DESCRIBED(ContextSpriteComponent, ContextBindComponent)
public:
    FIELD(std::string, ContextValue);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return ContextValue; }
    void UpdateValue(Context& context) override;
private:
    // The sprite that the template gives, and the path in the data tree that has decided about the last sprite.
    std::string mTemplateSprite, mShownAt;
};

}  // namespace qd
