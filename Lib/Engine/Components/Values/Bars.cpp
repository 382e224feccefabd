#include "Lib/Engine/Components/Values/Bars.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextProgressComponent)
DESCRIBE(ContextIntProgressComponent)
DESCRIBE(ContextMassProgressBar)
DESCRIBE(ContextProgressReductionComponent)
DESCRIBE(ContextFilledSpriteProgressComponent)
DESCRIBE(ContextConditionalWidth)

static float PartOf(float value, float maximum) { return std::clamp(Fraction(value, 0, maximum), 0.0f, 1.0f); }

// ---- A value that moves ----

std::string_view ContextProgressComponent::GetBindString() {
    if (mBindString.empty()) mBindString = mDefaultCurValueContext.BindString() + mDefaultMaxValueContext.BindString();
    return mBindString;
}
int ContextProgressComponent::WidthOf(float value) const {
    return mBarBackgroundSprite ? static_cast<int>(PartOf(value, mMaximum) * static_cast<float>(mBarBackgroundSprite->Width())) : 0;
}
void ContextProgressComponent::SetBarWidth(const WeakRef<Sprite>& bar, int width) {
    if (!bar) return;
    bar->SetWidth(width);
    bar->SetAlpha(width > bar->MinimumWidth() ? 1 : 0);
}
void ContextProgressComponent::ShowHighlights(bool isShown) {
    const bool isLoss = mTarget < mStart;
    if (mNegativeSprite) mNegativeSprite->SetEnabled(isShown && isLoss);
    if (mPositiveSprite) mPositiveSprite->SetEnabled(isShown && !isLoss);
}

void ContextProgressComponent::UpdateValue(Context& context) {
    const float maximum = mDefaultMaxValueContext.Get(context), target = mDefaultCurValueContext.Get(context);
    if (mHasValue && target == mTarget && maximum == mMaximum) return;
    mStart = mTarget;
    mTarget = target;
    mMaximum = maximum;
    mElapsed = 0;
    mIsMoving = std::exchange(mHasValue, true) && mSpeed > 0;
    ShowHighlights(mIsMoving);
    if (mIsMoving) return SetBarPosition(mStart);
    SetDisplayText(mTarget);
    SetBarPosition(mTarget);
}
void ContextProgressComponent::OnFrame() {
    if (!mIsMoving) return;
    mElapsed += TimeManager::GetDt();
    mIsMoving = mElapsed < mSpeed;
    const float part = mIsMoving ? std::clamp(Easing::GetEaseFunc(mEaseType)(mElapsed, 0, 1, mSpeed), 0.0f, 1.0f) : 1;
    const float value = mIsMoving ? glm::mix(mStart, mTarget, part) : mTarget;
    SetDisplayText(value);
    SetBarPosition(value);
    if (!mIsMoving) ShowHighlights(false);
}
void ContextProgressComponent::SetDisplayText(float value) {
    if (mLabel) mLabel->SetText(StringUtil::FormatNumberPlacesStr(ToText(static_cast<int64_t>(std::nearbyint(value)))));
}
// A gain is shown in full while the bar grows into it; a loss is taken off the bar at once and shrinks.
void ContextProgressComponent::SetBarPosition(float value) {
    const bool isLoss = mTarget < mStart;
    SetBarWidth(mBarForegroundSprite, WidthOf(isLoss ? mTarget : value));
    if (isLoss) SetBarWidth(mNegativeSprite, WidthOf(value));
    else SetBarWidth(mPositiveSprite, WidthOf(mTarget));
}

void ContextMassProgressBar::InitMassBar() {
    const Context* context = Context::Root().Exists(FullContextPath());
    mInitialMass = context ? mDefaultCurValueContext.Get(*context) : 0;
    ForceFullRebind();
}
void ContextMassProgressBar::SetDisplayText(float value) {
    if (!mLabel) return;
    Context& scratch = Context::Scratch();
    scratch.SetItem("i0", static_cast<int>(value));
    scratch.SetItem("i1", static_cast<int>(Maximum()));
    mLabel->SetText(scratch.Process("[/s.dynamic_tons_display]"));
}
void ContextMassProgressBar::SetBarPosition(float value) {
    SetBarWidth(mBarForegroundSprite, WidthOf(value));
    SetBarWidth(mNegativeSprite, WidthOf(mInitialMass));
    if (mNegativeSprite) mNegativeSprite->SetEnabled(value <= mInitialMass);
    if (!mInitialPointer) return;
    Vector3 place = mInitialPointer->Object().LocalPosition();
    place.x = static_cast<float>(WidthOf(mInitialMass));
    mInitialPointer->Object().SetLocalPosition(place);
}

// ---- What would be taken away ----

std::string_view ContextProgressReductionComponent::GetBindString() {
    if (mBindString.empty()) mBindString = m_DefaultCurValueContext.BindString() + m_DefaultMaxValueContext.BindString() + m_DefaultReductionValueContext.BindString();
    return mBindString;
}
void ContextProgressReductionComponent::UpdateValue(Context& context) {
    const float maximum = m_DefaultMaxValueContext.Get(context), current = m_DefaultCurValueContext.Get(context);
    const float part = PartOf(current, maximum), left = PartOf(current - m_DefaultReductionValueContext.Get(context), maximum);
    if (std::exchange(mHasValue, true) && part < mCurrent) {            // it was really taken: that vanishes slowly
        mLost = mCurrent - part;
        mElapsed = 0;
    }
    mCurrent = part;
    const auto setWidth = [&](const WeakRef<Sprite>& bar, float of) {
        if (bar && m_BackgroundSprite) bar->SetWidth(static_cast<int>(of * static_cast<float>(m_BackgroundSprite->Width())));
    };
    setWidth(m_ProgressSprite, left);
    setWidth(m_ReductionSprite, mCurrent + mLost);
}
void ContextProgressReductionComponent::OnFrame() {
    if (mLost <= 0 || !m_ReductionSprite || !m_BackgroundSprite) return;
    mElapsed += TimeManager::GetDt();
    const float left = m_AnimationDuration > 0 ? std::max(1 - mElapsed / m_AnimationDuration, 0.0f) : 0;
    m_ReductionSprite->SetWidth(static_cast<int>((mCurrent + mLost * left) * static_cast<float>(m_BackgroundSprite->Width())));
    if (left == 0) mLost = 0;
}

// ---- Plain ones ----

void ContextFilledSpriteProgressComponent::SetValues(std::string_view min, std::string_view cur, std::string_view max) {
    MinValueContext = NumberSource(min);
    CurValueContext = NumberSource(cur);
    MaxValueContext = NumberSource(max, 1);
    mBindString.clear();
    ForceFullRebind();
}
std::string_view ContextFilledSpriteProgressComponent::GetBindString() {
    if (mBindString.empty()) mBindString = MinValueContext.BindString() + CurValueContext.BindString() + MaxValueContext.BindString();
    return mBindString;
}
void ContextFilledSpriteProgressComponent::UpdateValue(Context& context) {
    auto* sprite = Object().Get<Sprite>();
    if (!sprite) return;
    const float min = MinValueContext.Get(context), max = MaxValueContext.Get(context);
    const float part = min == max ? 1 : std::clamp(Fraction(CurValueContext.Get(context), min, max), 0.0f, 1.0f);
    sprite->SetFillAmount(invert ? 1 - part : part);
}

std::string_view ContextConditionalWidth::GetBindString() {
    if (mBindString.empty()) mBindString = m_CurValueContext.BindString() + m_MaxValueContext.BindString();
    return mBindString;
}
void ContextConditionalWidth::UpdateValue(Context& context) {
    if (!m_BaseWidget || !m_BarWidget) return;
    if (m_BarWidget->Alpha() > 0) mVisibleAlpha = m_BarWidget->Alpha();
    int width = static_cast<int>(PartOf(m_CurValueContext.Get(context), m_MaxValueContext.Get(context)) * static_cast<float>(m_BaseWidget->Width()));
    if (width < std::max(m_BarWidget->MinimumWidth(), 1)) width = 0;
    m_BarWidget->SetWidth(width);
    m_BarWidget->SetAlpha(width > 0 ? mVisibleAlpha : 0);
    if (!m_NeighbourWidget) return;
    Vector3 place = m_NeighbourWidget->Object().LocalPosition();
    place.x = std::nearbyint(Object().LocalPosition().x + (m_Direction == Direction::Right ? 1.0f : -1.0f) * static_cast<float>(width));
    m_NeighbourWidget->Object().SetLocalPosition(place);
}

}  // namespace qd
