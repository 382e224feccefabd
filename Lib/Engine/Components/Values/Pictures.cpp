#include "Lib/Engine/Components/Values/Pictures.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextSpriteComponent)

void ContextSpriteComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    bool isMissing = false;
    const std::string name = context.Process(ContextValue, isMissing);
    if (isMissing) return;  // until the value comes, it shows what it was made with
    sprite->SetName(name);
    sprite->SetEnabled(name != "BLANK");
}

}  // namespace qd
