#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class IsoCartXForms;

// The weapon that a ship fires when its shield breaks or it is nearly lost. Until the shot, all players are warned by a
// glowing hull, a disc that grows up to the weapon's range, and a text.
class ShipLastResortWeapon : public Disposable {
public:
    void Begin(std::string_view weapon, float seconds);
    // Call this once a frame. Returns how much the hull glows, from 0 to 1.
    float Update(const Vector2& place, float size, const IsoCartXForms& iso, float dt);
    // how much of the time until the shot is left, from 0 to 1
    float Left() const { return mDuration > 0 ? mLeft / mDuration : 0; }
    void End();
    void Dispose() override;
private:
    static void ShowWarnings();
    float mDuration = 0, mLeft = 0, mRange = 0;  // seconds, and the range in the server's units
    std::string mWeapon, mWarning;
    inline static std::vector<const ShipLastResortWeapon*> sWarning;
    Ref<GfxShape> mDisc, mEdge;
    FxHandle mFx;
    Ref<SoundInitParams> mSound;
};

}  // namespace qd
