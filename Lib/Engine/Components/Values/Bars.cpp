/*
 * Turns a value and its limits into the fill amount of a sprite, using one bind string joined from
 * all three sources.
 */
#include "Lib/Engine/Components/Values/Bars.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

DESCRIBE(ContextFilledSpriteProgressComponent)

void ContextFilledSpriteProgressComponent::SetValues(std::string_view min, std::string_view cur, std::string_view max) {
    MinValueContext = NumberSource(min);
    CurValueContext = NumberSource(cur);
    MaxValueContext = NumberSource(max, 1);
    // Empties the stored text first, as `GetBindString` would otherwise go on returning that of
    // the old sources.
    mBindString.clear();
    ForceFullRebind();
}

std::string_view ContextFilledSpriteProgressComponent::GetBindString() {
    if (mBindString.empty())
        mBindString = MinValueContext.BindString() + CurValueContext.BindString() + MaxValueContext.BindString();
    return mBindString;
}

void ContextFilledSpriteProgressComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    const float min = MinValueContext.Get(context), max = MaxValueContext.Get(context);
    // An empty range counts as full, which also avoids a division by zero. For 50 between 0 and
    // 200 the part is 0.25, or 0.75 if inverted.
    const float part = min == max ? 1 : std::clamp(Fraction(CurValueContext.Get(context), min, max), 0.0f, 1.0f);
    sprite->SetFillAmount(invert ? 1 - part : part);
}

}  // namespace qd
