#pragma once
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Base of bars that show a change: waits a moment, then moves from the old amount to the new one.
class TallyBar : public ZelBehaviour {
    DESCRIBED(TallyBar, ZelBehaviour)
public:
    FIELD(Easing::EaseFuncType, mEaseType) = Easing::EaseFuncType::EaseInOutQuad;
    FIELD(float, mSpeed) = 2;  // seconds
    FIELD(float, m_StartDelay) = 0.5f;
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, PathComponent);  // where its numbers are
    DESCRIBED_END
    // Reads the amounts and begins; a bar without any is hidden, and never finishes.
    void ResetAnimation();
    Event<> OnFinished;
protected:
    enum class Way { UP, DOWN, NONE };
    virtual std::optional<Way> Read(Context& context) = 0;  // nothing: there is nothing to show
    virtual void Show(double part) = 0;                     // from 0 to 1
    virtual void OnEnd(Way) {}
    void OnFrame() override;
    void OnDisabled() override { StopSound(); }
    static int SetBar(Sprite& bar, const Widget& back, double part);  // answers the width that is seen of it
private:
    void StopSound();
    Way mWay = Way::NONE;
    float mDelayTime = 0, mLerpTimeCurrent = 0;
    bool mLerping = false;
    Ref<SoundInitParams> mSoundTally;
};

// The experience of a fleet's commander: "fleetCommanderId", "fleetComanderXPStart" and "fleetComanderXPEnd".
class ContextFleetCommanderXPBar : public TallyBar {
    DESCRIBED(ContextFleetCommanderXPBar, TallyBar)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, barSprite);
    FIELD(WeakRef<Label>, xpLabel);
    FIELD(WeakRef<Label>, levelLabel);
    FIELD(WeakRef<ContextPathComponent>, IconPathComponent);  // leads to the commander
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
private:
    int64_t mXPStart = 0, mXPEnd = 0;
    int mMaxLevel = -1;
};

// The cargo of a fleet, a bar for each resource, end to end: "resources" with "Ore" and so on, each with "start" and
// "amount".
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
    FIELD(WeakRef<Sprite>, NegativeBar);  // what was lost
    FIELD(WeakRef<Label>, ResourceLabel);
    // Marks the usual capacity, which is at a fifth of the bar if the cargo may hold five times as much.
    FIELD(WeakRef<SceneObject>, PercentOneHundredLabel);
    FIELD(WeakRef<SceneObject>, PercentFiveHundredLabel);
    FIELD(WeakRef<SceneObject>, m_FullCelebration);  // shown once that much has been reached
    FIELD(WeakRef<SceneObject>, m_FiveTimesCelebration);
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
    void OnEnd(Way way) override;
private:
    std::vector<std::pair<double, double>> mBarValues;  // start and end of each
    double mCapacity = 0, mPreviousMax = 0;
    float mCargoStart = 0, mCargoEnd = 0;
};

}  // namespace qd
