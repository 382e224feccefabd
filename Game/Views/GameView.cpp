#include "Game/Views/GameView.h"
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/GameController.h"
#include "Game/Doors/Hud.h"
#include "Game/Entity/BaseObject.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/ScreenLight.h"
#include "Game/Visual/CachedGround.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

// Depths of the layers for buildings and ships.
static constexpr float BUILDINGS_NEAR = 0.3f, BUILDINGS_FAR = 100, SHIPS_NEAR = -500, SHIPS_FAR = -400;

static constexpr ViewLayer Buildings(std::string_view name) {
    return {name, ViewLayer::BUILDING, ViewLayer::LOW, ViewLayer::BY_DEPTH, BUILDINGS_NEAR, BUILDINGS_FAR};
}

static constexpr ViewLayer Ships(std::string_view name) {
    return {name, ViewLayer::SHIP, ViewLayer::HIGH, ViewLayer::AS_MADE, SHIPS_NEAR, SHIPS_FAR};
}

static constexpr ViewLayer OnGround(std::string_view name) { return {name, ViewLayer::BUILDING, ViewLayer::LOW}; }

static constexpr ViewLayer OfEffects(std::string_view name) { return {name, ViewLayer::FX}; }

static constexpr ViewLayer GAME_LAYERS[] = {
    OfEffects("bgtop"),  // the ground's picture
    OfEffects("fxbb5lerp"),
    OfEffects("fxbb5add"),
    // clang-format off
    OnGround("buildingsbot-1"), OnGround("buildingsbot"), OnGround("buildings-1"),
    Buildings("buildings"), Buildings("buildingstop"), Buildings("buildingstopd1"), Buildings("buildingstopd2"), Buildings("buildingstopd3"),
    Buildings("buildingstopd4"), Buildings("buildingstopd5"),
    OnGround("buildingstop0"), OnGround("buildingstop1"), OnGround("buildingstop2"), OnGround("buildingstop3"), OnGround("buildingstop4"),
    OfEffects("fxbt5lerp"), OfEffects("fxbt5add"), OfEffects("fxsb5lerp"), OfEffects("fxsb5add"),
    Ships("shipsbot"), Ships("ships"), Ships("shipstop"),
    // clang-format on
    OfEffects("fxshipsadd"),
    OfEffects("fxst5lerp"),
    OfEffects("fxst5add"),
    OfEffects("fxflareadd"),
    OfEffects("fx0"),
    OfEffects("ui"),
    OfEffects("ui1"),
    OfEffects("ui2"),
};

GameView::GameView(GameController& controller) : CommonView(controller), mLook(mParams.Data()) {
    if (!mLook) mLook = New<GameViewParams>();
}

void GameView::Init(Ref<Worker> viewSwitchWorker) {
    CommonView::Init(std::move(viewSwitchWorker));
    FxManager::Inst().SetIso(&mIso);
    const Surroundings around = GetSurroundings();
    Controller().SetBounds(around.Bounds);
    constexpr Color32 SPACE(7, 12, 28);
    GameCamera().SetBackground(SPACE);  // seen until the background has loaded
    ShowBackground("GameAssets/Background/Params/" + around.Sky, mLook->Background.ScrollSpeed);
    const CameraParams& zoom = mLook->GameCamera;
    GetScrollCamera()->Init({.View = *this,
        .GameCamera = GameCamera(),
        .Scale = {1, -1},
        .MaxZoomSize = zoom.ZoomMax,
        .ClientSettingsPath = around.ZoomSetting});
    GetScrollCamera()->SetWorldZoomSizes(zoom.ZoomMax, zoom.ZoomMinMultiplier);
    GetScrollCamera()->JumpTo(around.Bounds.Center());

    CreateLayers(GAME_LAYERS);
    Add<CachedGround>(GameCamera(), GAME_LAYERS[0].Name);
    Gfx::Inst().GetViewport("fxshipsadd")->FxDepthCompare = DepthCompare::LessOrEqual;
    Add<ScreenLight>(GameCamera(), ColorOfSector(mLook->Foreground.TintHighlight, SectorIndex()),
        ColorOfSector(mLook->Foreground.TintShadow, SectorIndex()));
    mShipEntityLayer = &AddEntityLayer("ShipEntityLayer");
    mModuleEntityLayer = &AddEntityLayer("ModuleEntityLayer");
    for (const auto& object : Controller().FindAllObjectsOf<ObjectController>()) OnCreateControllerObject(*object);
}

int GameView::SectorIndex() const { return MetaUtils::GetSectorIndex(Controller().MapId()); }

void GameView::Update(float dt) {
    CommonView::Update(dt);
    if (!std::exchange(mIsOld, false)) return;
    RefreshLooks();
    OnObjectsChanged.Raise();
}

void GameView::RefreshLooks() {  // loads new pictures for buildings that were upgraded or turned
    for (const Ref<Entity>& child : std::vector(mModuleEntityLayer->Children())) {
        const auto* object = dynamic_cast<BaseObject*>(child.Get());
        const VisualParams* look = object ? object->GetVisualParams() : nullptr;
        if (look && object->Controller() && look->ResourceName != GetParamsUrl(*object->Controller()))
            LoadObject(*object->Controller());
    }
}

// ---- Buildings and other objects ----

// Finds the file that describes an object's look: for "module/bridge_1/descriptor.txt" it is
// "GameAssets/Modules/bridge_1/params.template". A skin has a file of its own.
std::string GameView::GetParamsUrl(const ObjectController& object) {
    constexpr std::string_view DESCRIPTOR = "descriptor.txt";

    static constexpr struct {
        std::string_view Kind, Folder;
    } FOLDERS[] = {{"module/", "GameAssets/Modules/"}, {"bonusnode/", "GameAssets/BonusNodes/"}};

    const auto* onGrid = dynamic_cast<const IGridPositionableController*>(&object);
    const bool isTurned = onGrid && onGrid->GridRot() == 1;
    const Context& node = object.Node();
    std::string look = isTurned ? node.GetValueOrElse("type.rotateddescriptor", "") : std::string();
    if (look.empty()) look = node.GetValueOrElse("type.descriptor", "");
    if (const std::string skin = node.GetValueOrElse("skin", ""); !skin.empty()) {
        const Context* worn = Context::Root().Exists(
            "objects." + node.GetValueOrElse("type.type", "") + ".skins." + skin);
        const std::string_view key = isTurned ? "rotateddescriptor" : "descriptor";
        const std::string own = worn ? worn->GetValueOrElse(key, "") : "";
        if (!own.empty()) look = own + "/" + std::string(DESCRIPTOR);
    }
    const auto* inBattle = dynamic_cast<const CombatModuleController*>(&object);
    if (look.empty() && inBattle) look = inBattle->Field.DynamicDescriptor();
    if (!look.ends_with(DESCRIPTOR)) return "";
    for (const auto& folder : FOLDERS)
        if (look.starts_with(folder.Kind))
            return std::string(folder.Folder)
                + look.substr(folder.Kind.size(), look.size() - folder.Kind.size() - DESCRIPTOR.size())
                + "params.template";
    return "";
}

void GameView::OnCreateControllerObject(ObjectController& object) {
    const auto* component = dynamic_cast<const IComponentController*>(&object);
    // components that only belong to the preview of an unsaved change aren't shown
    if (component && component->IsEditPreview()) return;
    if (IsDisposed() || object.IsDisposed() || !dynamic_cast<IGridPositionableController*>(&object)) return;
    LoadObject(object);
}

void GameView::LoadObject(ObjectController& object) {
    const std::string url = GetParamsUrl(object);
    if (url.empty()) return OnGridObjectLoaded(nullptr, url, object, nullptr);
    EntityManager::Inst().LoadParams(
        url, EntityManager::EntityCall::Make<&GameView::OnGridObjectLoaded>(this, url, &object, LoadingStage(url)));
}

void GameView::OnGridObjectLoaded(
    Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage) {
    if (stage) stage->Dispose();
    if (object.IsDisposed()) return;
    // the building was upgraded or turned while this look was loading
    if (url != GetParamsUrl(object)) return LoadObject(object);
    const Ref<ControlledEntity> old = GetEntityFromController(object);
    const bool isChosen = old && old->IsSelected();
    Ref<BaseObject> shown = dynamic_cast<BaseObject*>(entity.Get());
    if (!shown && dynamic_cast<IModuleController*>(&object))
        shown = dynamic_cast<BaseObject*>(EntityManager::Inst().CreateEntityForClass("Module").Get());
    if (!shown) shown = New<BaseObject>();  // an object without a picture still shows the cells that it covers
    if (auto* last = dynamic_cast<BaseObject*>(old.Get())) last->PassDragTo(*shown);
    if (old) old->Dispose();
    shown->Id = object.Id();
    shown->SetIso(mIso);
    shown->SetContextStr(object.Path());
    for (Event<>* event : {&shown->OnPlaced, &shown->OnSelect, &shown->OnDeselect, &shown->OnDisposed})
        event->Add<&GameView::RequestRefresh>(this);
    shown->OnVisualStateChanged.Add<&GameView::RequestRefresh>(this);
    shown->OnTapped.Add<&GameView::OnObjectTapped>(this);
    mModuleEntityLayer->AddChild(shown);
    shown->InitController(object);
    shown->Init();
    if (isChosen) SetSelectedEntity(shown.Get());
    OnObjectShown(*shown, !old);
}

void GameView::OnObjectTapped(BaseObject& object) { doors::Hud::SelectObject(object.Controller()); }

void GameView::ScrollToBaseObject(const Entity& target, float time) {
    const Vector2 place = target.Area().Center();
    if (time > 0) GetScrollCamera()->LerpTo(place, time);
    else GetScrollCamera()->JumpTo(place);
}

}  // namespace qd
