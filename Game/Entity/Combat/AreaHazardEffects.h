#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatModuleController;

// The sounds and visible effects of buildings that affect an area. A minefield gives a warning before it explodes. A
// cloud also counts as a building, and grows thicker until it does damage.
class AreaHazardEffects : public Disposable {
public:
    explicit AreaHazardEffects(CombatModuleController& module) : mModule(module) {}
    void Dispose() override;
    void Update(const Vector2& middle, float dt);
    static std::string OwnEffect(const CombatModuleController& module);
private:
    void FollowMines(const Vector2& middle);
    CombatModuleController& mModule;
    FxHandle mCloud, mMines;  // `mCloud` is the effect of a cloud, or of a building that has its own effect
    Ref<SoundInitParams> mSound;
    int mMineState = 0;
    float mShown = 0;  // how thick the cloud is, from 0 to 1
};

}  // namespace qd
