#include "Game/Test/GfxScene.h"
#include "Game/Test/SceneShapes.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(GfxScene)
DESCRIBE(UnmirroredGfxScene)

void GfxScene::OnCreated() {
    Context::Init();
    Gfx::Inst().Init();
    auto& camera = New<SceneObject>("Camera", &Object())->Add<Camera>();
    camera.SetNearAndFar(-1000, 1000);
    camera.SetBackground({0.03f, 0.05f, 0.09f});
    camera.SetMirrored(IsMirrored());
    mAction = &camera.Object().Add<GfxRenderAction>();
    mAction->Name = "Scene";
    mAction->SetCamera(&camera);
    Gfx::Inst().RegisterRenderAction(*mAction);
    mShapes = New<SceneShapes>(*mAction);
    for (std::string_view name : {"ground", "buildings", "crowd", "glow_add", "texts"})
        mAction->CreateViewport({.Name = name}).AutoSort = name == "buildings";
    mShapes->AddStrokes();

    // Four buildings of two by two cells. The nearer ones must cover the more distant ones, although these are created
    // later.
    const struct {
        std::string_view Picture;
        Vector2 Cell;
    } YARD[] = {{"mine_ore_1", {2, 0}}, {"turret_2", {0, 0}}, {"workshop_1", {2, 2}}, {"lab_weapon_2", {0, 2}}};

    for (const auto& building : YARD) {
        const Vector2 cell = building.Cell,
                      place = Vector2(-560, -90) + Vector2((cell.x + cell.y) * 96, (cell.x - cell.y) * 68);
        Show({.Picture = std::string(building.Picture), .Viewport = "buildings", .Place = place, .Depth = place.y});
    }
    Show({.Picture = "ocean_1", .Viewport = "ground", .Place = {80, 320}});
    // its light is added to the planet behind it
    Show({.Picture = "star_1", .Viewport = "glow_add", .Place = {80, 320}});
    Show({.Picture = "ocean_2", .Viewport = "ground", .Place = {280, 320}, .Color = {255, 120, 90, 160}});
    Show({.Picture = "a picture that nobody drew", .Viewport = "ground", .Place = {415, 360}});
    for (int member = 0; member < CROWD; ++member) Show({.Picture = "asteroid_1", .Viewport = "crowd"});
    ShowTexts();
}

void GfxScene::OnZelDestroy() {
    SafeDispose(mShown);
    SafeDispose(mShapes);
    FxManager::Inst().Reset();
    mCrowd.clear();
    if (mAction) Gfx::Inst().DeRegisterRenderAction(*mAction);
    ZelBehaviour::OnZelDestroy();
}

void GfxScene::Show(const Wanted& wanted) {
    mWanted.push_back(wanted);
    AtlasLoader::Load(wanted.Picture,
        GfxTextureAtlas::LoadedCall::Make<&GfxScene::OnAtlasLoaded>(this, static_cast<int>(mWanted.size()) - 1));
}

// Creates the pictures in the order of `mWanted`, even if their atlases are loaded in another order.
void GfxScene::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, int index) {
    mAtlases.resize(std::max(mAtlases.size(), static_cast<size_t>(index) + 1));
    mAtlases[static_cast<size_t>(index)] = std::move(atlas);
    for (; mMade < mAtlases.size() && mAtlases[mMade]; ++mMade) Make(mWanted[mMade], mAtlases[mMade]);
}

void GfxScene::Make(const Wanted& wanted, const Ref<GfxTextureAtlas>& atlas) {
    DisplayParams params;
    params.Url = wanted.Picture;
    const bool isInCrowd = wanted.Viewport == "crowd";
    if (isInCrowd) params.BitmapParams.Area = {0, 0, 24, 24};
    const auto sprite = New<GfxSprite>(wanted.Viewport, atlas, params);
    sprite->SetPosition(wanted.Place);
    sprite->SetDepth(wanted.Depth);
    sprite->SetColor(wanted.Color);
    mShown.push_back(sprite);
    if (isInCrowd) mCrowd.emplace_back(sprite, std::fmod(static_cast<float>(mCrowd.size()) * 0.618f, 1.0f));
}

void GfxScene::ShowTexts() {
    Context::Root().SetItem("fleet.name", "Kestrel");

    const struct {
        std::string_view Text;
        float Size;
        Vector2 Place;
        int Alignment;
    } TEXTS[] = {{"Left, of size 40", 40, {120, -370}, GfxText::AlignLeft},
        {"Centred", 28, {120, -310}, GfxText::AlignCenter}, {"Right", 28, {120, -270}, GfxText::AlignRight},
        {"Fleet [fleet.name] from the data tree", 24, {120, -230}, GfxText::AlignLeft},
        {"Привет, 你好, こんにちは", 24, {120, -195}, GfxText::AlignLeft}};

    for (const auto& row : TEXTS) {
        const Ref<GfxText> text = Gfx::Inst().CreateText(row.Size, "texts");
        text->SetText(row.Text);
        text->SetContext(&Context::Root());
        text->SetSize({460, 40});
        text->SetAlignment(row.Alignment);
        text->SetPosition(row.Place);
        mShown.push_back(text);
    }
}

void GfxScene::AddDebugDrawing() {
    GfxRenderActionDebug& debug = mAction->Debug();
    debug.AddBox2D({120, -370, 460, 210}, {90, 110, 150});
    debug.AddCircle({500, 300}, 70, 32, {255, 220, 80});
    debug.AddQuad({470, 270, 0}, {530, 330, 0}, {80, 160, 255, 120});
    debug.AddText("frame " + ToText(Gfx::Inst().FrameIndex()), {12, 12}, GfxRenderActionDebug::In::PIXELS);
}

void GfxScene::OnFrame() {
    TimeManager::Update();
    for (auto& [sprite, way] : mCrowd) {
        way += TimeManager::GetDt() * 0.05f;
        const float angle = way * 6.2832f, radius = 60 + 100 * std::abs(std::sin(way * 37));
        sprite->SetPosition({330 + std::cos(angle) * radius * 1.6f, 60 + std::sin(angle) * radius});
    }
    mShapes->Update(TimeManager::GetDt());
    AddDebugDrawing();
    Gfx::Inst().Render(TimeManager::GetDt());
}

}  // namespace qd
