#pragma once
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Base class of bars that show a change. The bar waits a moment, and then moves from the old amount to the new one.
class TallyBar : public ZelBehaviour {
    DESCRIBED(TallyBar, ZelBehaviour)
public:
    FIELD(Easing::EaseFuncType, mEaseType) = Easing::EaseFuncType::EaseInOutQuad;
    FIELD(float, mSpeed) = 2;  // seconds for the whole movement
    FIELD(float, m_StartDelay) = 0.5f;
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, PathComponent);  // leads to the amounts
    DESCRIBED_END
    // Reads the amounts and starts the movement. Without amounts, the bar is hidden and `OnFinished` isn't raised.
    void ResetAnimation();
    Event<> OnFinished;
protected:
    enum class Way { UP, DOWN, NONE };
    virtual std::optional<Way> Read(Context& context) = 0;  // empty if there is nothing to show
    virtual void Show(double part) = 0;                     // how much of the change is shown, from 0 to 1
    virtual void OnEnd(Way) {}
    void OnFrame() override;
    void OnDisabled() override { StopSound(); }
    static int SetBar(Sprite& bar, const Widget& back, double part);  // returns the bar's visible width
private:
    void StopSound();
    Way mWay = Way::NONE;
    float mDelayTime = 0, mLerpTimeCurrent = 0;
    bool mLerping = false;
    Ref<SoundInitParams> mSoundTally;
};

// Shows how the experience of a fleet's commander has grown. Reads "fleetCommanderId", "fleetComanderXPStart" and
// "fleetComanderXPEnd".
class ContextFleetCommanderXPBar : public TallyBar {
    DESCRIBED(ContextFleetCommanderXPBar, TallyBar)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, barSprite);
    FIELD(WeakRef<Label>, xpLabel);
    FIELD(WeakRef<Label>, levelLabel);
    FIELD(WeakRef<ContextPathComponent>, IconPathComponent);  // shows who the commander is
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
private:
    int64_t mXPStart = 0, mXPEnd = 0;
    int mMaxLevel = -1;
};

// Shows how the cargo of a fleet has changed, with a bar for each resource, end to end. Reads "start" and "amount" of
// "resources.Ore" and of the other resources.
class ContextMultiResourceBar : public TallyBar {
public:
    struct ResourceBar {
        DESCRIBED_RECORD(ResourceBar)
        FIELD(std::string, resourceType);
        FIELD(WeakRef<Sprite>, barSprite);
        DESCRIBED_END
    };
    DESCRIBED(ContextMultiResourceBar, TallyBar)
public:
    FIELD(std::vector<ResourceBar>, ResourceBars);
    REQUIRED_FIELD(WeakRef<Widget>, FullBackingBar);
    FIELD(WeakRef<Sprite>, NegativeBar);  // the cargo that was lost
    FIELD(WeakRef<Label>, ResourceLabel);
    // Marks the usual capacity, which is at a fifth of the bar if the fleet may carry five times as much.
    FIELD(WeakRef<SceneObject>, PercentOneHundredLabel);
    FIELD(WeakRef<SceneObject>, PercentFiveHundredLabel);
    FIELD(WeakRef<SceneObject>, m_FullCelebration);  // effects when the cargo reaches these marks
    FIELD(WeakRef<SceneObject>, m_FiveTimesCelebration);
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
    void OnEnd(Way way) override;
private:
    std::vector<std::pair<double, double>> mBarValues;  // each resource's amount before and after the change
    double mCapacity = 0, mPreviousMax = 0;
    float mCargoStart = 0, mCargoEnd = 0;
};

}  // namespace qd
