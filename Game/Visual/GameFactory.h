#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The strokes, beams and range rings of the game by their names. It reads them when it is first asked, once a run. Main
// thread.
class GameFactory : public Singleton<GameFactory> {
public:
    // Makes a stroke, which is drawn as soon as its picture has loaded. Null, with a line in the log, when there is
    // none of this name.
    Ref<GfxShape> CreateShape(std::string_view name, std::string_view viewport, int shapeShareId = 0);
    // By its name and "/descriptor.txt", as definitions write it; null when there is none.
    Ref<const BeamWeaponParams> CreateBeamWeapon(std::string_view url) const;
    // A shape for each of the beam's strokes.
    std::vector<Ref<GfxShape>> CreateBeamShapes(const Ref<const BeamWeaponParams>& beam);
    static float ScaleOfBeams();  // a factor for their width: where there are many effects, beams are thinner
    // Null, with a report, when there are none of this name.
    const ModuleFireArcParams* GetModuleFireArcParams(std::string_view name) const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<GameFactory>();
    const RealtimeParameters<ShapesParams> mShapes{"GameAssets/Shapes/Shapes"};
    const RealtimeParameters<BeamWeaponsParams> mBeamWeapons{"GameAssets/Shapes/BeamWeapons"};
    const RealtimeParameters<ModuleFireArcsParams> mFireArcs{"GameAssets/Shapes/FireArcs"};
};

}  // namespace qd
