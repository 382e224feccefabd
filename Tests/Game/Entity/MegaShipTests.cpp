/*
 * Tests that a large ship's mesh is assembled from its pieces and that attachment points of other
 * pieces are ignored. The first test builds a complete ship from game content, then one that lacks
 * a piece and one without any, and compares triangle counts and messages. `Dock` stands between
 * them and the builder, which delivers its result through a callback.
 */
#include "Game/Entity/Combat/MegaShip.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Renderer.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include "Tests/Support/PictureScene.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct Dock : ZelObject {
    void OnBuilt(Ref<ZelObject> model) { Model = model; }

    // Returns the number of triangles of the mesh that is built from a record's pieces, or 0 if there is no mesh.
    size_t CountTriangles(const MegaShipParams& params) {
        const Ref<GfxMeshBuilder> pieces = MegaShip::BuildMesh(params);
        if (!pieces) return 0;
        // The mesh arrives later through `OnBuilt`. Each round below updates the data manager,
        // finishes the workers' jobs and runs what was posted to the main thread; after 16 rounds
        // without a model the count is 0.
        pieces->Update(GfxMeshBuilder::BuiltCall::Make<&Dock::OnBuilt>(this));
        for (int frame = 0; frame < 16 && !Model; ++frame) {
            DataManager::Inst().Update();
            Workers::Finish();
            MainThread::RunPosted();
        }
        // Empties `Model` for the next call, whose loop would otherwise stop at once and count the
        // old mesh.
        const Ref<ZelObject> built = std::exchange(Model, nullptr);
        const auto* hull = dynamic_cast<const SceneObject*>(built.Get());
        return hull ? hull->Get<MeshRenderer>()->GetMesh()->Triangles().size() / 3 : 0;
    }

    Ref<ZelObject> Model;
};

}  // namespace

TEST(MegaShip, IsBuiltWithoutMissingPieces) {
    const GameContent content;
    const PictureScene stage{64, 64};
    const CapturedLog log;
    const RealtimeParameters<MegaShipParams> whole("GameAssets/Ship/alien_battleship/params");
    ASSERT_TRUE(whole.Data());
    const auto dock = New<Dock>();
    const size_t triangles = dock->CountTriangles(*whole.Data());
    EXPECT_GT(triangles, 5000u);
    // This must come before the broken ship is built, as its messages go to the same log.
    EXPECT_EQ(log.Lines() + log.Reports(), "");

    const auto broken = New<MegaShipParams>();
    broken->ResourceName = "Ship/broken";
    broken->Material = whole.Data()->Material;
    broken->Meshes = whole.Data()->Meshes;
    std::erase_if(broken->Meshes, [](const MeshParams& mesh) { return mesh.Name == "back"; });
    // The ship must still be built from the pieces that are left, with the missing one merely
    // reported.
    const size_t left = dock->CountTriangles(*broken);
    EXPECT_TRUE(left > triangles / 2 && left < triangles) << left << " of " << triangles << " triangles are left";
    EXPECT_NE(
        log.Reports().find("Megaship Ship/broken doesn't contain requested mesh-skin piece: back-0"), std::string::npos)
        << log.Reports();

    broken->Meshes.clear();
    EXPECT_FALSE(MegaShip::BuildMesh(*broken));
    EXPECT_NE(log.Lines().find("Failed to build mesh Ship/broken"), std::string::npos) << log.Lines();
}

TEST(MegaShip, UsesOnlyTheAttachmentPointsOfItsPieces) {
    struct Shown : MegaShip {
        using MegaShip::ShouldUseDummy;
    };

    const auto ship = New<Shown>();

    // A point without a mesh name belongs to the whole ship, and one without a skin fits any skin
    // of its piece. A wrong skin or an unknown piece rules it out.
    const struct {
        std::string Mesh, Skin;
        bool IsUsed;
    } PLACES[] = {
        {"", "", true}, {"front", "0", true}, {"front", "", true}, {"front", "red", false}, {"turret", "0", false}};

    for (const auto& [mesh, skin, isUsed] : PLACES) {
        Dummy place;
        place.MeshName = mesh;
        place.SkinName = skin;
        EXPECT_EQ(ship->ShouldUseDummy(place), isUsed) << mesh << "-" << skin;
    }
}

}  // namespace qd
