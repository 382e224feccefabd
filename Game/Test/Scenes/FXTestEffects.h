// Components that each show one effect. The effect follows the component's object, and ends when the component is
// stopped.
#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Visual/DrawnBeam.h"
#include "Game/Visual/Striker.h"

namespace qd {

class SceneBackground;

class FXTestEffect : public FXTestComponent {
    DESCRIBED(FXTestEffect, FXTestComponent)
public:
    FIELD(std::string, path);  // the effect's name
    FIELD(bool, repeats) = true;
    DESCRIBED_END
    void Run(float dt) override;
    FxObject* Shown() const { return mFx.Get(); }
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override { return mFx.IsSet() ? Loaded::YES : Loaded::NEVER; }
    void Cleanup() override { mFx.End(); }
    void Place(FxObject& fx) const;
    FxHandle mFx;
};

enum class FXTestEndMode { HIT, HIT_OBSTACLE, MAX_DIST };
class FXTestProjectile : public FXTestEffect {
    DESCRIBED(FXTestProjectile, FXTestEffect)
public:
    FIELD(FXTestEndMode, endMode) = FXTestEndMode::HIT;
    FIELD(float, endsAfter) = 0;  // seconds after which the effect ends and starts again; 0: it never ends
    FIELD(std::string, hitObstacleEffectPath);
    FIELD(Vector2, hitObstacleNormal) = Vector2(1, 0);
    FIELD(bool, sourceIsShip) = true;
    FIELD(bool, targetIsShip) = true;
    FIELD(bool, targetShielded) = false;
    FIELD(float, aoeSize) = 0;
    DESCRIBED_END
    void Run(float dt) override;
protected:
    void BeginLoading() override;
private:
    float mTime = 0;
};

// A beam weapon that fires at a place again and again: it warms up, fires for a while and stops.
class FXTestBeam : public FXTestComponent {
    DESCRIBED(FXTestBeam, FXTestComponent)
public:
    FIELD(std::string, path);                  // the weapon's look, such as "beams/heavy/descriptor.txt"
    FIELD(Vector2, target) = Vector2(300, 0);  // relative to the component's own position
    FIELD(bool, hitTarget) = true;
    FIELD(std::string, chargePath) = "weapons/charge";
    FIELD(float, warmupTime) = 1;
    FIELD(float, fireTime) = 2;
    FIELD(float, burstDelayTime) = -1;  // seconds after which the beam becomes stronger; below 0 it never does
    DESCRIBED_END
    void Run(float dt) override;
    Vector2 SeenAt() const override { return GetPosition() + target / 2.f; }
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override { return mBeam ? Loaded::YES : Loaded::NEVER; }
    void Cleanup() override;
private:
    Ref<DrawnBeam> mBeam;
    FxHandle mCharge;
    float mTime = 0;
};

// A squadron of small craft that flies around its position, or attacks. `health` decides how many of the craft exist.
class FXTestStriker : public FXTestComponent {
    DESCRIBED(FXTestStriker, FXTestComponent)
public:
    FIELD(std::string, path);  // the effect's name
    FIELD(float, health) = 1;
    FIELD(bool, isLanding) = false;
    FIELD(bool, attacks) = false;
    FIELD(Vector2, target) = Vector2(300, 0);  // relative to the component's own position
    DESCRIBED_END
    void Run(float dt) override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override { return mShown->GetGang() ? Loaded::YES : Loaded::NOT_YET; }
    void Cleanup() override { SafeDispose(mShown); }
private:
    Ref<Striker> mShown;
    bool mIsOut = false;
};

class FXTestBackground : public FXTestComponent {
    DESCRIBED(FXTestBackground, FXTestComponent)
public:
    FIELD(std::string, backgroundPath) = "Background/Params/combat_0";
    DESCRIBED_END
protected:
    void BeginLoading() override { Show(); }
    void Cleanup() override {}  // the background stays until another one is shown
    SceneBackground& Show() const;
};
class FXTestPlanet : public FXTestBackground {
    DESCRIBED(FXTestPlanet, FXTestBackground)
public:
    FIELD(std::string, path);         // the name of a planet in `GameAssets/Planets`, such as "near/ocean_1"
    FIELD(float, radius) = 0.4f;      // as a part of the picture's height
    FIELD(float, rotationSpeed) = 5;  // degrees a second
    FIELD(Color32, light) = { 150, 156, 170 };
    FIELD(Vector3, toStar) = Vector3(-0.62f, -0.62f, -0.3f);
    DESCRIBED_END
protected:
    void BeginLoading() override;
    void Cleanup() override;
};

// Rotates its object, and so the effect that another component shows there.
class AutoRotater : public ZelBehaviour {
    DESCRIBED(AutoRotater, ZelBehaviour)
public:
    FIELD(float, rotationSpeed) = 0;  // degrees a second
    DESCRIBED_END
protected:
    void OnFrame() override;
};

// Keeps its object at the same position while its parent objects move.
class GlobalPositionLock : public ZelBehaviour {
    DESCRIBED(GlobalPositionLock, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    Vector3 mSaved{0};
};

}  // namespace qd
