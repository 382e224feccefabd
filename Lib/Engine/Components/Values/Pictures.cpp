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
    // There is no value at the new path, and the picture from the old path would be wrong. So the template's own
    // picture is shown.
    if (isMissing) {
        if (mShownAt.empty() || mShownAt == FullContextPath()) return;
        name = mTemplateSprite;
    }
    mShownAt = FullContextPath();
    sprite->SetName(name);
    sprite->SetEnabled(name != "BLANK");
}

}  // namespace qd
