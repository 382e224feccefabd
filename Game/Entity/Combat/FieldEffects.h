#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatModuleController;

// Effects and sounds of a minefield, which warns before it bursts, and of a cloud that the server lays over a part of
// the battle, which thickens until it does damage. Also the effect of any other building that has one of its own.
class FieldEffects : public Disposable {
public:
    explicit FieldEffects(CombatModuleController& module) : mModule(module) {}
    void Dispose() override;
    void Update(const Vector2& middle, float dt);  // once a frame
    static std::string OwnEffect(const CombatModuleController& module);
private:
    void FollowMines(const Vector2& middle);
    CombatModuleController& mModule;
    FxHandle mCloud, mMines;  // `mCloud` is also the effect of a building that has one of its own
    Ref<SoundInitParams> mSound;
    int mMineState = 0;
    float mShown = 0;  // how thick the cloud is, from 0 to 1
};

}  // namespace qd
