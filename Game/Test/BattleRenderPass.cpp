/*
 * Builds what the test battles are drawn with: a camera, a render pass on the same object, a sun
 * and the named layers. A scene first adds the pass, may then create layers for its background,
 * and adds the battle's layers last. `RemovePass` takes the pass out again when the scene ends.
 */
#include "Game/Test/BattleRenderPass.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

GfxRenderAction& AddBattleRenderPass(SceneObject& below, std::string_view name) {
    Context::Init();
    Gfx::Inst().Init();
    // The camera hangs below the caller's object and the sun below the camera, so all of them
    // belong to the caller's part of the scene.
    auto& camera = New<SceneObject>("Camera", &below)->Add<Camera>();
    camera.SetNearAndFar(-1000, 1000);
    camera.SetBackground({0.015f, 0.03f, 0.07f});
    camera.SetMirrored(true);
    auto& pass = camera.Object().Add<GfxRenderAction>();
    pass.Name = name;
    pass.SetCamera(&camera);
    Gfx::Inst().RegisterRenderAction(pass);
    auto& sun = New<SceneObject>("Sun", &pass.Object())->Add<DirectionalLight>();
    sun.Object().SetLocalRotation(LookRotation({0.66f, 0.7f, 0.2f}));
    sun.SetColor({3.5f, 3.1f, 2.6f});
    return pass;
}

// Shapes, texts and ships refer to these layers by name, so a renamed layer must be changed in the
// scenes too.
void AddBattleLayers(GfxRenderAction& pass) {
    for (std::string_view name :
        {"fxbb5lerp", "fxbb5add", "buildings", "buildingstop4", "fxbt5lerp", "fxbt5add", "fxsb5lerp", "fxsb5add"})
        pass.CreateViewport({.Name = name});
    pass.CreateViewport({.Name = "ships", .DepthNear = -500, .DepthFar = -400});
    for (std::string_view name :
        {"fxst5lerp", "fxst5add", "fxflareadd", "uifx", "uifxadd", "ui", "ui1", "ui2", "texts"})
        pass.CreateViewport({.Name = name});
}

void RemovePass(GfxRenderAction& pass) {
    pass.Reset();
    Gfx::Inst().DeRegisterRenderAction(pass);
}

}  // namespace qd
