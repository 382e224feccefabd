// Bars that follow values of the data tree. A bar is a sprite over a background; one too narrow for its picture isn't seen.
#pragma once
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Eases to each new value. What is gained or lost is highlighted meanwhile. The first value is there at once.
class ContextProgressComponent : public ContextBindComponent {
    DESCRIBED(ContextProgressComponent, ContextBindComponent)
public:
    FIELD(WeakRef<Label>, mLabel);
    FIELD(WeakRef<Sprite>, mBarForegroundSprite);
    FIELD(WeakRef<Widget>, mBarBackgroundSprite);
    FIELD(WeakRef<Sprite>, mNegativeSprite);
    FIELD(WeakRef<Sprite>, mPositiveSprite);
    FIELD(NumberSource, mDefaultCurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, mDefaultMaxValueContext) = NumberSource("[max]", 1);
    FIELD(Easing::EaseFuncType, mEaseType) = Easing::EaseFuncType::EaseInOutQuad;
    FIELD(float, mSpeed) = 2;                           // seconds
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
    void OnFrame() override;
    virtual void SetDisplayText(float value);
    virtual void SetBarPosition(float value);           // while it moves, and at the end
    float Target() const { return mTarget; }
    float Maximum() const { return mMaximum; }
    int WidthOf(float value) const;                     // its part of the background
    static void SetBarWidth(const WeakRef<Sprite>& bar, int width);
private:
    void ShowHighlights(bool isShown);
    std::string mBindString;
    float mStart = 0, mTarget = 0, mMaximum = 0, mElapsed = 0;
    bool mHasValue = false, mIsMoving = false;
};
// The same for whole numbers.
class ContextIntProgressComponent : public ContextProgressComponent {
    DESCRIBED(ContextIntProgressComponent, ContextProgressComponent)
    DESCRIBED_END
protected:
    void SetDisplayText(float value) override { ContextProgressComponent::SetDisplayText(std::nearbyint(value)); }
};

// The mass of a ship that is being designed, beside the mass that it began with.
class ContextMassProgressBar : public ContextProgressComponent {
    DESCRIBED(ContextMassProgressBar, ContextProgressComponent)
public:
    FIELD(WeakRef<Widget>, mInitialPointer);
    DESCRIBED_END
    void InitMassBar();                                 // the present mass is where it begins
protected:
    void SetDisplayText(float value) override;
    void SetBarPosition(float value) override;
private:
    float mInitialMass = 0;
};

// A value and how much of it something would take away.
class ContextProgressReductionComponent : public ContextBindComponent {
    DESCRIBED(ContextProgressReductionComponent, ContextBindComponent)
public:
    FIELD(WeakRef<Sprite>, m_ProgressSprite);
    FIELD(WeakRef<Sprite>, m_ReductionSprite);          // below the other one
    FIELD(WeakRef<Widget>, m_BackgroundSprite);
    FIELD(NumberSource, m_DefaultCurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, m_DefaultMaxValueContext) = NumberSource("[max]", 1);
    FIELD(NumberSource, m_DefaultReductionValueContext);
    FIELD(float, m_AnimationDuration) = 1;              // seconds in which what was taken away vanishes
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
    void OnFrame() override;
private:
    std::string mBindString;
    float mLost = 0, mElapsed = 0;                      // in parts of the background
    float mCurrent = 0;
    bool mHasValue = false;
};

// Fills the sprite on its own object.
class ContextFilledSpriteProgressComponent : public ContextBindComponent {
    DESCRIBED(ContextFilledSpriteProgressComponent, ContextBindComponent)
public:
    FIELD(NumberSource, MinValueContext);
    FIELD(NumberSource, CurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, MaxValueContext) = NumberSource(1);
    FIELD(bool, invert) = false;
    DESCRIBED_END
    void SetValues(std::string_view min, std::string_view cur, std::string_view max);
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// Makes a widget as wide as its value's part of another one, and keeps a neighbour at its end.
class ContextConditionalWidth : public ContextBindComponent {
public:
    enum class Direction { Left, Right };
    DESCRIBED(ContextConditionalWidth, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<Widget>, m_BaseWidget);
    REQUIRED_FIELD(WeakRef<Widget>, m_BarWidget);
    FIELD(WeakRef<Widget>, m_NeighbourWidget);
    FIELD(Direction, m_Direction) = Direction::Right;
    FIELD(NumberSource, m_CurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, m_MaxValueContext) = NumberSource(1);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
    float mVisibleAlpha = 0;                            // of the bar, as content made it
};

}  // namespace qd
