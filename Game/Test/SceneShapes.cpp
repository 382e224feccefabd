#include "Game/Test/SceneShapes.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

SceneShapes::SceneShapes(GfxRenderAction& pass) : mPass(pass) {
    const RealtimeParameters<BackgroundParams> background("GameAssets/Background/Params/scene");
    if (!background.Data()) return;
    mBackground = New<BackgroundList>(background.Data());
    for (const BackgroundViewportParams& entry : background.Data()->Backgrounds[0].BackgroundViewports)
        mBackground->Add(entry, pass, 0);
}

void SceneShapes::Dispose() {
    SafeDispose(mBackground);
    SafeDispose(mShapes);
    for (Ref<ModuleConnectionEffect>& connection : mConnections) SafeDispose(connection);
    SafeDispose(mFireArc);
    SafeDispose(mShip);
    SafeDispose(mSquadron);
    Disposable::Dispose();
}

Ref<GfxShape> SceneShapes::Add(std::string_view name, const Vector2& from, const Vector2& to) {
    const Ref<GfxShape> shape = GameFactory::Inst().CreateShape(name, "strokes");
    if (!shape) return nullptr;
    shape->SetLine(from, to);
    mShapes.push_back(shape);
    return shape;
}

void SceneShapes::AddStrokes() {
    mPass.CreateViewport({.Name = "strokes"});
    mPass.CreateViewport({.Name = "buildings_effects"});
    for (std::string_view name : {"fxbt5lerp", "fxbt5add", "fxsb5add", "models", "ships", "fxst5lerp", "fxst5add"})
        mPass.CreateViewport({.Name = name});
    float y = 160;
    for (std::string_view name : {"fleetmovement/moving", "fleetmovement/target", "powerspacing/line",
             "powerspacing/connection", "powerspacing/activebridge", "linelasso"}) {
        Add(name, {-620, y}, {-420, y + 12});
        y += 22;
    }
    const Ref<GfxShape> arrow = Add("directionarrow", {-620, 310}, {-420, 330}), orbit = Add("planetbounds", {}, {}),
                        range = Add("SpawnerRangeEnemy", {}, {});
    if (arrow) arrow->SetStartSegment({120, 6, ShapeInterpolationFunction::INV_CIRCLE});
    const auto ring = [](const Ref<GfxShape>& shape, const Vector2& place, const Vector2& radius) {
        if (!shape) return;
        const float width = shape->Descr()->Width;
        shape->SetArcPosition(place.x, place.y);
        shape->SetArcRadiuses(radius.x - width, radius.y - width, radius.x, radius.y);
        shape->SetNumQuads(96);
    };
    ring(orbit, {-300, 250}, {110, 66});
    ring(range, {-300, 250}, {70, 42});
    mBar = GameFactory::Inst().CreateShape("shipcombatui/arccap", "strokes");
    if (mBar) {
        ring(mBar, {-300, 250}, {92, 55});
        mBar->SetColor({0x5F, 0xE0, 0x8A});
        mShapes.push_back(mBar);
    }

    float x = -170;
    for (Ref<ModuleConnectionEffect>& connection : mConnections) {
        connection = New<ModuleConnectionEffect>(x < -100 ? "alien" : "solar", "");
        connection->SetPositions({x, 150}, {x + 30, 330});
        x += 70;
    }
    AtlasLoader::Load("stroke_line", GfxTextureAtlas::LoadedCall::Make<&SceneShapes::OnAtlasLoaded>(this));
    AddShip();
}

void SceneShapes::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas) {
    GfxViewport& viewport = *Gfx::Inst().GetViewport("strokes");
    mFireArc = New<ModuleFireArcMesh>(viewport, std::move(atlas));
    viewport.Add(GfxBatchKind::Mesh, "fire arc", mFireArc);
    if (const ModuleFireArcParams* params = GameFactory::Inst().GetModuleFireArcParams("default"))
        mFireArc->Generate(*params, ModuleFootprint::MODULE_SIZE_2x1, {60, 180}, IsoCartXForms(30, 45));
}

static constexpr Vector3 SHIP_PLACE{330, 60, -300};

void SceneShapes::AddShip() {
    auto& sun = New<SceneObject>("Sun", &mPass.Object())->Add<DirectionalLight>();
    sun.Object().SetLocalRotation(LookRotation({0.66f, 0.7f, 0.2f}));
    sun.SetColor({3.5f, 3.1f, 2.6f});
    Context::Root().SetItem("objects.Wasps.visual", "striker/wasps_own");
    mSquadron = New<Striker>("Wasps", ShooterSide::OWN, Vector2(SHIP_PLACE), nullptr);
    mShip = New<FlyingShip>(
        FlyingShip::Look{.Hull = "rebel_cruiser", .Engine = "engines/rebel", .Viewport = "models", .Scale = 14});
    const Ref<const BeamWeaponParams> beam = GameFactory::Inst().CreateBeamWeapon("solarminingpower/descriptor.txt");
    if (beam && !beam->Lights.empty())
        FxManager::Inst().Lighting.AddLight(PartOf(beam.Header(), beam->Lights[0]), this);
}

void SceneShapes::FlySquadron(float dt) {
    using enum comms::ComponentState::FireStatus;
    const Vector2 place = Vector2(SHIP_PLACE)
        + Vector2(std::cos(mTime * 0.7f), std::sin(mTime * 0.7f)) * Vector2(190, 130);
    mSquadron->Update({.Status = std::fmod(mTime, 12.0f) < 1 ? FS_BEFORE : FS_FIRE,
                          .Position = place,
                          .Slot = SHIP_PLACE,
                          .IsLanded = false},
        dt, SHIP_PLACE.z);
}

Vector3 SceneShapes::GetLightPosition() const {
    return SHIP_PLACE + Vector3(std::cos(mTime), std::sin(mTime), 0) * 120.0f;
}

void SceneShapes::Update(float dt) {
    mTime += dt;
    for (const Ref<GfxShape>& shape : mShapes) shape->Update(dt);
    for (const Ref<ModuleConnectionEffect>& connection : mConnections)
        if (connection) connection->UpdateAnimations(dt);
    if (mBar) mBar->SetArcAngles(0, 3.1f + 3.1f * std::sin(mTime));
    FlySquadron(dt);
    if (!mShip) return;
    mShip->Update(SHIP_PLACE, mTime * 20);
    mShip->ReceiveLight();
}

}  // namespace qd
