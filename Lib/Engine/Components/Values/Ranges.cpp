/*
 * Builds the bind string and the number to compare for components that pick a result by range, and
 * applies the picked text, sprite name or colour to the widget on the same object. The base joins
 * the bind strings of its number sources, and the label variant adds its own texts that contain a
 * placeholder. On an update, the template in the header takes the number from Current, searches
 * the ranges and passes the result to SetRangeResult.
 */
#include "Lib/Engine/Components/Values/Ranges.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

template <> DESCRIBE_RECORD(RangeString)
template <> DESCRIBE_RECORD(RangeColor)
template <> DESCRIBE_RECORD(ContextRangeComponent<std::string>)
template <> DESCRIBE_RECORD(ContextRangeComponent<ThemeColor>)
DESCRIBE(ContextRangeBase)
DESCRIBE(ContextLabelFromRangeComponent)
DESCRIBE(ContextSpriteFromRangeComponent)
DESCRIBE(ContextWidgitColorRangeComponent)

std::string_view ContextRangeBase::GetBindString() {
    // Built on the first call and then reused, so a source or range that changes later doesn't
    // alter it.
    if (mBindString.empty()) {
        mBindString = CurValueContext.BindString();
        // The limits matter only for a normalized value, so otherwise a change to them needs no
        // update.
        if (NormalizeValue) mBindString += MinValueContext.BindString() + MaxValueContext.BindString();
        GenerateBindString(mBindString);
    }
    return mBindString;
}
float ContextRangeBase::Current(const Context& context) const {
    const float value = CurValueContext.Get(context);
    // With limits of 20 and 60, a normalized 30 is compared as 0.25, so the ranges must then be
    // written as fractions.
    return NormalizeValue ? Fraction(value, MinValueContext.Get(context), MaxValueContext.Get(context)) : value;
}

void ContextLabelFromRangeComponent::GenerateBindString(std::string& binds) {
    for (const RangeString& range : Ranges)
        if (range.Value.find('[') != std::string::npos) binds += range.Value;
    if (DefaultText.find('[') != std::string::npos) binds += DefaultText;
}
void ContextLabelFromRangeComponent::SetRangeResult(Context& context, const std::string& text) {
    if (auto* label = Object().Get<Label>()) label->SetText(context.Process(text));
}
void ContextSpriteFromRangeComponent::SetRangeResult(Context&, const std::string& name) {
    if (auto* sprite = Object().Get<Sprite>()) sprite->SetName(name);
}
void ContextWidgitColorRangeComponent::SetRangeResult(Context&, const ThemeColor& color) {
    if (auto* widget = Object().Get<Widget>()) widget->SetColor(color);
}

}  // namespace qd
