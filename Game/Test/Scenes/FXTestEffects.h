// Components that show one effect each. It ends when the component is stopped, and follows the component's object.
#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"
#include "Game/Visual/DrawnBeam.h"
#include "Game/Visual/Striker.h"

namespace qd {

class SceneBackground;

class FXTestEffect : public FXTestComponent {
    DESCRIBED(FXTestEffect, FXTestComponent)
public:
    FIELD(std::string, path);     // the effect's name
    FIELD(bool, repeats) = true;  // starts again when it has ended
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
    FIELD(float, endsAfter) = 0;  // seconds after which it ends and starts again; 0: it never ends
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

// A beam weapon that fires at a place, over and over: it charges, burns for a while and ends.
class FXTestBeam : public FXTestComponent {
    DESCRIBED(FXTestBeam, FXTestComponent)
public:
    FIELD(std::string, path);                  // the weapon's look, such as "beams/heavy/descriptor.txt"
    FIELD(Vector2, target) = Vector2(300, 0);  // the distance from the component's own place
    FIELD(bool, hitTarget) = true;
    FIELD(std::string, chargePath) = "weapons/charge";  // the effect that is shown while the weapon warms up
    FIELD(float, warmupTime) = 1;
    FIELD(float, fireTime) = 2;
    FIELD(float, burstDelayTime) = -1;  // seconds until it burns more strongly; below 0 it never does
    DESCRIBED_END
    void Run(float dt) override;
    Vector2 SeenAt() const override { return GetPosition() + target / 2.f; }  // the middle of the beam
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override { return mBeam ? Loaded::YES : Loaded::NEVER; }
    void Cleanup() override;
private:
    Ref<DrawnBeam> mBeam;
    FxHandle mCharge;
    float mTime = 0;
};

// A squadron of small craft, of which `health` says how many are alive. It flies around its place, or attacks.
class FXTestStriker : public FXTestComponent {
    DESCRIBED(FXTestStriker, FXTestComponent)
public:
    FIELD(std::string, path);  // the effect's name
    FIELD(float, health) = 1;
    FIELD(bool, isLanding) = false;
    FIELD(bool, attacks) = false;
    FIELD(Vector2, target) = Vector2(300, 0);  // the distance from the component's own place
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

// Replaces the background of the view.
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
// A planet in the background, of any size.
class FXTestPlanet : public FXTestBackground {
    DESCRIBED(FXTestPlanet, FXTestBackground)
public:
    FIELD(std::string, path);                   // one of `GameAssets/Planets`, such as "near/ocean_1"
    FIELD(float, radius) = 0.4f;                // a part of the picture's height
    FIELD(float, rotationSpeed) = 5;            // degrees a second
    FIELD(Color32, light) = { 150, 156, 170 };  // the light of its star
    FIELD(Vector3, toStar) = Vector3(-0.62f, -0.62f, -0.3f);
    DESCRIBED_END
protected:
    void BeginLoading() override;
    void Cleanup() override;
};

// Turns its object, and so the component on it.
class AutoRotater : public ZelBehaviour {
    DESCRIBED(AutoRotater, ZelBehaviour)
public:
    FIELD(float, rotationSpeed) = 0;  // degrees a second
    DESCRIBED_END
protected:
    void OnFrame() override;
};

// Keeps its object in its place while the objects above it in the scene move.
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
