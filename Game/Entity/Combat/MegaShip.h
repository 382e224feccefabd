#pragma once
#include "Game/Entity/Combat/Ship.h"

namespace qd {

class GfxMeshBuilder;

// A ship so large that its model consists of several pieces. They are shown as one mesh.
class MegaShip : public Ship {
public:
    struct PieceInfo {
        std::string_view MeshName, SkinName;
    };
    static constexpr PieceInfo PIECES[] = {{"body", "0"}, {"front", "0"}, {"back", "0"}};
    // Joins the pieces of a ship's model. Returns null if the ship isn't a `MegaShip`, or if none of the pieces is
    // found.
    static Ref<GfxMeshBuilder> BuildMesh(const VisualParams& params);

protected:
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    bool ShouldUseDummy(const Dummy& dummy) const override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<MegaShip>();
};

}  // namespace qd
