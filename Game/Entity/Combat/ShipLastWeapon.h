#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class IsoCartXForms;

// What a ship fires when its shield breaks or its end is near. Everybody sees and hears it come: the hull glows, light gathers around it, and a disc on the
// ground fills up to as far as it will reach. Its warning, if it has one, stands in "instances.combat.warning" meanwhile, the seconds in "weapChargeRem".
class ShipLastWeapon : public Disposable {
public:
    void Begin(std::string_view weapon, float seconds);
    float Update(const Vector2& place, float size, const IsoCartXForms& iso, float dt);         // how much the hull glows, from 0 to 1
    bool IsCharging() const { return mLeft > 0; }
    void End();
    void Dispose() override;
private:
    void Warn(std::string_view text);
    float mDuration = 0, mLeft = 0, mRange = 0;         // seconds; as the server counts
    bool mHasWarned = false;                            // and only who has takes it back
    Ref<GfxShape> mDisc, mEdge;
    FxHandle mFx;
    Ref<SoundInitParams> mSound;
};

}  // namespace qd
