#pragma once
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

// Base class of bars that show a change. The bar first shows the old amount, and after a moment moves to the new one.
class TallyBar : public ZelBehaviour {
    DESCRIBED(TallyBar, ZelBehaviour)
public:
    FIELD(Easing::EaseFuncType, mEaseType) = Easing::EaseFuncType::EaseInOutQuad;
    FIELD(float, mSpeed) = 2;  // seconds that the movement takes
    FIELD(float, m_StartDelay) = 0.5f;
    // leads to the node of the data tree that has the amounts
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, PathComponent);
    DESCRIBED_END
    // Reads the amounts and starts the movement. If there are none, hides the bar and doesn't raise `OnFinished`.
    void ResetAnimation();
    Event<> OnFinished;
protected:
    enum class Way { UP, DOWN, NONE };
    virtual std::optional<Way> Read(Context& context) = 0;  // empty if there is nothing to show
    virtual void Show(double part) = 0;                     // `part` goes from 0 (the old amount) to 1 (the new one)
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

// Shows how much XP the commander of a fleet has got. Reads "fleetCommanderId", "fleetComanderXPStart" and
// "fleetComanderXPEnd".
class ContextFleetCommanderXPBar : public TallyBar {
    DESCRIBED(ContextFleetCommanderXPBar, TallyBar)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, barSprite);
    FIELD(WeakRef<Label>, xpLabel);
    FIELD(WeakRef<Label>, levelLabel);
    FIELD(WeakRef<ContextPathComponent>, IconPathComponent);
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
private:
    int64_t mXPStart = 0, mXPEnd = 0;
    int mMaxLevel = -1;
};

// Shows how the cargo of a fleet has changed. There is a bar for each resource, one behind the other. For ore it reads
// "resources.Ore.start" and "resources.Ore.amount", and so on.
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
    FIELD(WeakRef<Sprite>, NegativeBar);
    FIELD(WeakRef<Label>, ResourceLabel);
    // Marks on the bar at the fleet's usual capacity, and at five times as much, which some fleets can carry.
    FIELD(WeakRef<SceneObject>, PercentOneHundredLabel);
    FIELD(WeakRef<SceneObject>, PercentFiveHundredLabel);
    // an animation that is shown when the cargo reaches the mark for 100 percent
    FIELD(WeakRef<SceneObject>, m_FullCelebration);
    FIELD(WeakRef<SceneObject>, m_FiveTimesCelebration);
    DESCRIBED_END
protected:
    std::optional<Way> Read(Context& context) override;
    void Show(double part) override;
    void OnEnd(Way way) override;
private:
    std::vector<std::pair<double, double>> mBarValues;  // for each resource, the amounts before and after the change
    double mCapacity = 0, mPreviousMax = 0;
    float mCargoStart = 0, mCargoEnd = 0;
};

}  // namespace qd
