#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatModuleController;

// What is seen and heard of a minefield, which warns before it bursts, of a cloud that the server lays over a part of
// the battle, which thickens until it harms, and of any building that has an effect of its own.
class FieldEffects : public Disposable {
public:
    explicit FieldEffects(CombatModuleController& module) : mModule(module) {}
    void Dispose() override;
    void Update(const Vector2& middle, float dt);  // once a frame
    static std::string OwnEffect(const CombatModuleController& module);
private:
    void FollowMines(const Vector2& middle);
    CombatModuleController& mModule;
    FxHandle mCloud, mMines;  // `mCloud` also holds the own effect of any other building
    Ref<SoundInitParams> mSound;
    int mMineState = 0;
    float mShown = 0;  // how thick the cloud is, from 0 to 1
};

}  // namespace qd
