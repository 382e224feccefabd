#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

class GfxRenderAction;
class MapCrowdThing;

// The fullest map that the game must draw without delays. It has fleets that fly and objects that don't move, all of
// them with names. A third of the map is visible. `./run --scene MapCrowd` starts it.
class MapCrowd : public ZelBehaviour {
    DESCRIBED(MapCrowd, ZelBehaviour)
public:
    FIELD(int, m_Things) = 2000;
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void AddThing(int number);
    WeakRef<GfxRenderAction> mPass;
    std::vector<Ref<MapCrowdThing>> mThings;
};

}  // namespace qd
