// Components that show pictures and colours given by the data tree. They change the widget on their own object, unless
// a field refers to another one.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Shows the sprite whose name is `ContextValue`. Placeholders in the name are replaced by values of the data tree. The
// name "BLANK" hides the sprite.
class ContextSpriteComponent : public ContextBindComponent {
    DESCRIBED(ContextSpriteComponent, ContextBindComponent)
public:
    FIELD(std::string, ContextValue);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return ContextValue; }
    void UpdateValue(Context& context) override;
private:
    // `mTemplateSprite` is the sprite's name in the template. `mShownAt` is the path in the data tree from which the
    // present picture comes.
    std::string mTemplateSprite, mShownAt;
};

}  // namespace qd
