/*
 * Passes values of the data tree on to a slider, an input field, tweens or a widget's anchor. Each
 * component names the text it depends on in `GetBindString` and applies the present values in
 * `UpdateValue`. If the widget it needs isn't on its object, the update does nothing.
 */
#include "Lib/Engine/Components/Values/Controls.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Slider.h"

namespace qd {

DESCRIBE(ContextSliderComponent)
DESCRIBE(ContextUIInputComponent)
DESCRIBE(ContextTweenOnChange)
DESCRIBE(ContextAnchorValueComponent)

std::string_view ContextSliderComponent::GetBindString() {
    // Joined at first use and then kept, so the three sources must be set before that.
    if (mBindString.empty()) mBindString = MinValueContext.BindString() + CurValueContext.BindString() + MaxValueContext.BindString();
    return mBindString;
}
void ContextSliderComponent::UpdateValue(Context& context) {
    if (auto* slider = Object().Get<Slider>())
        slider->SetValue(Fraction(CurValueContext.Get(context), MinValueContext.Get(context), MaxValueContext.Get(context)));
}

void ContextUIInputComponent::SetText(std::string_view value) {
    SourceText = value;
    ForceFullRebind();
}
void ContextUIInputComponent::UpdateValue(Context& context) {
    if (auto* input = Object().Get<InputField>()) input->SetValue(context.Process(SourceText));
}

void ContextTweenOnChange::UpdateValue(Context& context) {
    std::string value = context.Process(m_BindString);
    // `mLastValue` has no value at first, so the first update plays the tweens too, even for an
    // empty text.
    if (mLastValue == value) return;
    mLastValue = std::move(value);
    for (const WeakRef<Tween>& tween : m_Tweens) {
        if (!tween) continue;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}

void ContextAnchorValueComponent::UpdateValue(Context& context) {
    auto* widget = Object().Get<Widget>();
    if (!widget) return;
    SideAnchors& anchors = widget->Anchors();
    SideAnchor& side = anchorType == AnchorType::LEFT ? anchors.Left : anchorType == AnchorType::RIGHT ? anchors.Right
        : anchorType == AnchorType::BOTTOM ? anchors.Bottom : anchors.Top;
    // The scale is applied before the offset: a value of 50 with scale 2 and offset 10 gives 110.
    side.Absolute = ToInt(CurValueContext.Get(context) * valueScale + valueOffset);
}

}  // namespace qd
