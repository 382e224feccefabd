#pragma once
#include "Game/Visual/StatusEffects.h"
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

class Label;
class Sprite;
class Widget;

// The icon of damage that hits a ship repeatedly. Its colour shows the kind of damage, a ring fills until the next hit,
// and a number says how many hits are left. The icon grows for a moment at each hit.
class DotStatusEffectDisplay : public ZelBehaviour {
    DESCRIBED(DotStatusEffectDisplay, ZelBehaviour)
public:
    FIELD(WeakRef<Widget>, rootWidget);
    FIELD(WeakRef<Label>, tickLabel);
    FIELD(WeakRef<Sprite>, iconSprite);
    FIELD(WeakRef<Sprite>, intervalSprite);
    DESCRIBED_END

    void ProcessCommand(const std::vector<std::string>& command);
    void Render(const Vector2& position, float scale);  // `position` is in world coordinates
    void SetVisible(bool value);
    bool IsActive() const { return mIsActive; }
protected:
    void OnFrame() override;
private:
    enum class State { IDLE, RUN, TICK };
    void Start(float interval, std::string_view damageType);
    void Tick(float ratio, int ticks);
    void SetNumTicks(int value);
    void SetTickTimer(float value);  // seconds since the last hit
    State mState = State::IDLE;
    bool mIsActive = false;
    int mNumTicks = 0;
    float mInterval = 0, mIntervalTimer = 0, mTickTimer = 0;  // seconds
};

// Shows a `DotStatusEffectDisplay` in the row of icons above a ship.
class DotStatusEffect : public StatusEffects::FxInstance {
public:
    explicit DotStatusEffect(std::string_view modifier);
    bool IsActive() const override { return mDisplay && mDisplay->IsActive(); }
    void ProcessCommand(const std::vector<std::string>& command) override;
    void Clear() override;
private:
    void Show(const Vector2& position, float depth, float intensity) override;
    void OnVisibleChanged() override;
    void OnTemplateLoaded(Ref<ZelObject> content);
    WeakRef<DotStatusEffectDisplay> mDisplay;  // null until its template is loaded
    std::vector<std::vector<std::string>> mPendingCommands;
    bool mIsCleared = false;
};

}  // namespace qd
