#include "Game/Test/MapCrowd.h"
#include "Game/Test/BattleRenderPass.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(MapCrowd)

static constexpr Vector2 MAP_SIZE{2560, 1600};

// A fleet, or an object that doesn't move. While it isn't visible, it only updates its position.
class MapCrowdThing : public Visual {
public:
    void Begin(std::string_view name, const GfxRenderAction& pass) {
        mPass = &pass;
        mName = Gfx::Inst().CreateText(12, "texts");
        mName->SetText(name);
        mName->SetContext(CurrentContext());
        mName->SetSize({120, 16});
        mName->SetAlignment(GfxText::AlignCenter);
    }

    void Fly(const Vector2& way) {
        mWay = way;
        Rot3 = ShipHull::RotationFor(glm::degrees(std::atan2(-way.y, way.x)));
        Scale3 = Vector3(7);
        mFlame = FxManager::Inst().CreateFxObject("engines/rebel", Pos());
        if (FxObject* flame = mFlame.Get()) {
            flame->Dir = Normalized(way) * 0.01f;
            flame->Intensity = 0.3f;
        }
    }

    void Dispose() override {
        SafeDispose(mName);
        mFlame.End();
        Visual::Dispose();
    }

    void GfxUpdate(const Vector2& offset) override {
        if (mWay != Vector2(0)) SetPos(Pos() + mWay * TimeManager::GetDt());
        const Vector2 place = Pos() + offset;
        const bool isVisible = mPass->ViewFrustum.IsAreaVisible({place.x - 60, place.y - 60, 120, 120});
        if (!isVisible && !std::exchange(mIsVisible, isVisible)) return;
        mIsVisible = isVisible;
        if (CurrentDisplay()) CurrentDisplay()->SetVisible(isVisible);
        if (CurrentDisplay3D()) CurrentDisplay3D()->SetVisible(isVisible);
        mName->SetVisible(isVisible);
        if (FxObject* flame = mFlame.Get()) {
            flame->SetVisible(isVisible);
            flame->SetPosition(place);
        }
        if (!isVisible) return;
        Pos3 = {place, 0};
        Render(place);
        mName->SetPosition(place + Vector2(-60, 26));
    }
protected:
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override {
        const auto hull = New<ShipHull>(ShipHull::Form::PICTURE);
        hull->Init("ships");
        hull->Load(url, std::move(onLoaded));
        return hull;
    }
private:
    const GfxRenderAction* mPass = nullptr;
    Ref<GfxText> mName;
    FxHandle mFlame;
    Vector2 mWay{};
    bool mIsVisible = true;
};

void MapCrowd::OnCreated() {
    mPass = &AddBattleRenderPass(Object(), "Map");
    mPass->CreateViewport({.Name = "solarsystem"});
    AddBattleLayers(*mPass);
    EntityManager::Inst().Init();
    Gfx::UpdateLayers.Set<&EntityManager::GfxUpdate>(&EntityManager::Inst());
}

void MapCrowd::OnFirstFrame() {
    const auto layer = New<Layer>("Map", Layer::Draws::YES);
    layer->SetCamera(mPass->GetCamera());
    EntityManager::Inst().EntityRoot()->AddChild(layer);
    for (int i = 0; i < m_Things; ++i) {
        AddThing(i);
        layer->AddChild(mThings.back());
        mThings.back()->Init();
        mThings.back()->InitVisual();
    }
}

void MapCrowd::AddThing(int number) {
    static constexpr std::string_view PLACES[] = {"PlanetBases/Base01", "Asteroid", "Warpgate", "PlanetBases/Base03",
        "Rift", "Artifact", "PlanetBases/Base05", "Complex"};
    static constexpr std::string_view HULLS[] = {"rebel_cruiser", "alien_cruiser", "ivra_cruiser", "rebel_frigate"};
    const bool isFleet = number % 2;
    const auto kind = static_cast<size_t>(number / 2);
    const std::string path = "instances.meta." + ToText(number);
    Context::Root().SetItem(path + ".name", "Fleet " + ToText(number));
    const RealtimeParameters<VisualParams> params(isFleet
            ? "GameAssets/Ship/" + std::string(HULLS[kind % std::size(HULLS)]) + "/params"
            : "GameAssets/MetaObjects/" + std::string(PLACES[kind % std::size(PLACES)]) + "/params");
    const auto& thing = mThings.emplace_back(New<MapCrowdThing>());
    thing->SetContextStr("/" + path);
    thing->Construct(params.Data());
    Random random(static_cast<uint32_t>(number) + 3);
    thing->SetPos({random.Range(-0.5f, 0.5f) * MAP_SIZE.x, random.Range(-0.5f, 0.5f) * MAP_SIZE.y});
    thing->Begin("[name]", *mPass);
    if (isFleet) thing->Fly({random.Range(-20.f, 20.f), random.Range(-20.f, 20.f)});
}

void MapCrowd::OnZelDestroy() {
    for (const Ref<MapCrowdThing>& thing : mThings) thing->Dispose();
    mThings.clear();
    EntityManager::Inst().DeInit();
    FxManager::Inst().Reset();
    if (mPass) RemovePass(*mPass);
    ZelBehaviour::OnZelDestroy();
}

void MapCrowd::OnFrame() {
    TimeManager::Update();
    Gfx::Inst().Render(TimeManager::GetDt());
}

}  // namespace qd
