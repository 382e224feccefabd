#include "Game/Visual/ShieldMesh.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GameContent.h"
#include <gtest/gtest.h>

namespace qd {

TEST(ShieldMesh, ContainsOnlyActiveShields) {
    World scene;
    const GameContent content;
    const CapturedLog log;
    Gfx::Inst().Init();
    auto& camera = New<SceneObject>("Camera")->Add<Camera>();
    auto& pass = camera.Object().Add<GfxRenderAction>();
    pass.SetCamera(&camera);
    Gfx::Inst().RegisterRenderAction(pass);
    GfxViewport& layer = pass.CreateViewport({.Name = "shields"});
    const RealtimeParameters<GlobalParams> global(GlobalParams::URL);
    ASSERT_TRUE(global.Data());
    ShieldMesh& shields = ShieldMesh::Create(PartOf(*global.Data(), global.Data()->Shields), layer);
    const auto vertices = [&](float seconds) {
        pass.Render(seconds);
        for (const MeshRenderer* renderer :
            pass.DebuggingSceneObject().GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE))
            if (renderer->Object().Name() == "shields # ShieldMesh") return renderer->GetMesh()->VertexCount();
        return size_t(0);
    };
    const Ref<ShieldMesh::Instance> plain = shields.CreateInstance("default"), alien = shields.CreateInstance("alien");
    ASSERT_TRUE(plain && alien) << log.Lines();
    const size_t both = vertices(0);
    EXPECT_GT(both, 100u);
    plain->SetVisible(false);
    EXPECT_EQ(vertices(0), both / 2);
    alien->SetStrength(0);
    EXPECT_EQ(vertices(0), 0u) << "a shield without strength must not be drawn";
    alien->SetStrength(1);
    EXPECT_EQ(shields.GetShieldDisplaySegmentId(), 0);
    vertices(2 / 0.65f + 0.1f);
    EXPECT_EQ(shields.GetShieldDisplaySegmentId(), 2) << "the shield must have changed its look twice";
    alien->Dispose();
    EXPECT_EQ(vertices(0), 0u);
    EXPECT_FALSE(shields.CreateInstance("nobody's"));
    EXPECT_NE(log.Lines().find("[nobody's]"), std::string::npos);
    camera.Object().DestroyNow();
}

}  // namespace qd
