#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// Makes the strokes, beams and range rings of the game by their names. A stroke is a picture that is stretched along a
// line, a ring or a bolt of lightning. Main thread.
class GameFactory : public Singleton<GameFactory> {
public:
    // Makes a stroke, which is drawn once its picture is loaded. Null if there is no stroke of this name.
    Ref<GfxShape> CreateShape(std::string_view name, std::string_view viewport, int shapeShareId = 0);
    // `url` is the beam's name with "/descriptor.txt", as definitions write it. Null if there is no such beam.
    Ref<const BeamWeaponParams> CreateBeamWeapon(std::string_view url) const;
    std::vector<Ref<GfxShape>> CreateBeamShapes(const Ref<const BeamWeaponParams>& beam);
    static float ScaleOfBeams();  // a factor for the width of beams, less than 1 where there are many effects
    // null if there is no ring of this name
    const ModuleFireArcParams* GetModuleFireArcParams(std::string_view name) const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<GameFactory>();
    const RealtimeParameters<ShapesParams> mShapes{"GameAssets/Shapes/Shapes"};
    const RealtimeParameters<BeamWeaponsParams> mBeamWeapons{"GameAssets/Shapes/BeamWeapons"};
    const RealtimeParameters<ModuleFireArcsParams> mFireArcs{"GameAssets/Shapes/FireArcs"};
};

}  // namespace qd
