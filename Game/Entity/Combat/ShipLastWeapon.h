#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class IsoCartXForms;

// What a ship fires when its shield breaks or its end is near. Everybody sees and hears it come: the hull glows, light
// gathers around it, and a disc on the ground fills up to as far as it will reach. Warnings stand in
// "instances.combat.warning" meanwhile, a line for each that has one, the next to go off first.
class ShipLastWeapon : public Disposable {
public:
    void Begin(std::string_view weapon, float seconds);
    // how much the hull glows, from 0 to 1
    float Update(const Vector2& place, float size, const IsoCartXForms& iso, float dt);
    float Left() const { return mDuration > 0 ? mLeft / mDuration : 0; }  // the part of its time that is left
    void End();
    void Dispose() override;
private:
    static void ShowWarnings();
    float mDuration = 0, mLeft = 0, mRange = 0;  // seconds, and the range in the server's units
    std::string mWeapon, mWarning;
    inline static std::vector<const ShipLastWeapon*> sWarning;
    Ref<GfxShape> mDisc, mEdge;
    FxHandle mFx;
    Ref<SoundInitParams> mSound;
};

}  // namespace qd
