#include "Lib/Engine/Components/Values/Pictures.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextSpriteComponent)

void ContextSpriteComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    bool isMissing = false;
    std::string name = context.Process(ContextValue, isMissing);
    if (mShownAt.empty()) mTemplateSprite = sprite->Name();
    if (isMissing) {  // if there is no value at a new path, the template's own sprite is shown again
        if (mShownAt.empty() || mShownAt == FullContextPath()) return;
        name = mTemplateSprite;
    }
    mShownAt = FullContextPath();
    sprite->SetName(name);
    sprite->SetEnabled(name != "BLANK");
}

}  // namespace qd
