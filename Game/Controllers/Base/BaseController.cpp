#include "Game/Controllers/Base/BaseController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"

namespace qd {

BaseController::BaseController(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState)
    : mBaseComms(std::move(baseComms)), mCounts(std::move(gameState)) {
    RegisterTypes();
    RefreshInstancesContext();
}
void BaseController::Dispose() {
    GameController::Dispose();                          // its objects still use the rest
    mInstancesContext = nullptr;
    mBaseComms = nullptr;
}
int BaseController::MapId() const { return doors::RootView::HomePlanetId(); }

void BaseController::RefreshInstancesContext() {
    mInstancesContext = Context::Root().Get(INSTANCE_CONTEXT_PATH);
    Context::Root().SetItem(EDIT_HULL_REQUEST_CONTEXT, 0);
}
void BaseController::OnDataReady() {
    mQueues.WriteDefaults();
    Context& root = Context::Root();
    root.Get("instances.base.BaseAlliance.current");
    root.SetItem("instances.base.BaseAlliance.allianceId", "0");
    root.SetItem("instances.base.BaseAlliance.busy", 0);
    root.SetItem("hud.processesToHelp", 0);
    root.SetItem("instances.base.CurrentWar", ">/static.civilWarEncounter");
    root.SetItem("instances.base.BaseEncounterEvent", ">!/static.baseEncounterEvent");
    NOT_BUILT("NonResidentialSectorController, CommunityNewsFeedSettingsController");
}

// ---- Objects ----

void BaseController::CreateInstance(Text id, Text type, std::optional<int> gridRotation, Stage stage) {
    for (const Text name : {id, type})                  // they become places in the data tree
        if (name.empty() || name.find('.') != name.npos) throw BadLine("\"" + std::string(name) + "\" can't name an object");
    const std::string path = std::string(INSTANCE_CONTEXT_PATH) + "." + std::string(id);
    const std::string kind = Context::Root().Get("objects." + std::string(type))->GetNonEmptyStringOrElse("tag", type);

    auto* announced = FindObj<BaseObjectController>(id);
    if (stage == Stage::THERE && announced && announced->IsPlacement() && announced->Kind() == kind) {
        if (auto* onGrid = dynamic_cast<BaseGridPositionableController*>(announced); onGrid && gridRotation) onGrid->SetGridRot(*gridRotation);
        return announced->OnPlacementComplete();
    }
    if (!announced && Context::Root().Item(path) && !Context::Root().Exists(path)) throw BadLine("\"" + std::string(id) + "\" is a value of the base");
    const Ref<BaseObjectController> object = dynamic_cast<BaseObjectController*>(Create(id, kind));
    if (!object) return DebugUtils::Break("Failed creating instance ", id, ", of kind \"", kind, "\"");
    if (IsDisposed()) return object->Dispose();         // by somebody who heard of its predecessor's end
    Context::Root().SetItem(path + ".type", ">!/objects." + std::string(type));
    object->Init(*this, path, stage == Stage::PLACEMENT);
    if (auto* onGrid = dynamic_cast<BaseGridPositionableController*>(object.Get())) SetGridSize(*onGrid, gridRotation);
    CreateStaticLink(*object, type);
    OnNewBaseObject.Raise(*object);
}

// The definition has a size for each rotation: "2x3,3x2".
void BaseController::SetGridSize(BaseGridPositionableController& object, std::optional<int> gridRotation) {
    if (gridRotation) object.SetGridRot(*gridRotation);
    const std::string sizes = object.CurrentContext()->GetValueOrElse("type.gridSize", "");
    if (sizes.empty()) return;
    const std::vector<Text> rotations = Split(sizes, ',');
    const auto index = static_cast<size_t>(gridRotation.value_or(0));
    DebugUtils::Assert(index < rotations.size(), "Grid size invalid for instance ", object.Id(), ", of kind \"", object.Kind(), "\". Grid size string: ", sizes);
    if (index >= rotations.size()) return;
    const std::vector<Text> size = Split(rotations[index], 'x');
    Vector2 cells;
    const bool isRead = size.size() == 2 && FromText(size[0], cells.x) && FromText(size[1], cells.y);
    DebugUtils::Assert(isRead, "Rotation string invalid for instance ", object.Id(), ", of kind \"", object.Kind(), "\". Rotation string: ", rotations[index]);
    if (isRead) object.SetGridSize(cells);
}

// Places of the data tree, and of this class, that are known by name.
void BaseController::CreateStaticLink(BaseObjectController& object, Text type) {
    using namespace BaseNames;
    const Text kind = object.Kind();
    const Text link = IsIn(STATIC_CONTEXT_LINK_BY_TYPE, kind) ? type : IsIn(STATIC_CONTEXT_LINK_BY_KIND, kind) ? kind : Text();
    if (!link.empty()) Context::Root().SetItem(std::string(INSTANCE_CONTEXT_PATH) + "." + std::string(link), ">/" + object.FullContextStr());

    const auto begin = std::begin(MAIN_BASE_OBJECTS), end = std::end(MAIN_BASE_OBJECTS);
    auto main = std::find(begin, end, type);
    if (main == end) main = std::find(begin, end, kind);
    if (main != end) mMainBaseObjects[static_cast<size_t>(main - begin)] = &object;
    NOT_BUILT("BlueprintController, BaseShipController: lists by type");
}

BaseObjectController* BaseController::FindMainBaseObject(Text tag) const {
    const auto main = std::ranges::find(BaseNames::MAIN_BASE_OBJECTS, tag);
    if (main == std::end(BaseNames::MAIN_BASE_OBJECTS)) {
        log.Remote("ERROR.BaseController.GetMainBaseObject", tag, " is not a main base object");
        return nullptr;
    }
    BaseObjectController* object = mMainBaseObjects[static_cast<size_t>(main - std::begin(BaseNames::MAIN_BASE_OBJECTS))].Hold().Get();
    return IsAlive(object) ? object : nullptr;
}

void BaseController::OnBasePropertySet(Text id, Text name, const Value& value, bool isInstanceProperty) {
    if (!isInstanceProperty) {
        if (name != "cur") return;                      // how many there are of a type
        mCounts.RequestModuleCount();
        mCounts.RequestShipCount();
    } else if (const Ref<BaseObjectController> object = FindObj<BaseObjectController>(id)) {
        object->OnBasePropertySet(name, value);
    }
}

// ---- All of its data ----

void BaseController::OnAllDataSent() {
    mInitialDataLoaded = true;
    OnInitialDataLoaded.Raise(true);
    for (const auto& object : FindAllObjectsOf<BaseObjectController>())
        if (IsAlive(object.Get())) object->OnInitialBaseDataLoaded();
}
void BaseController::ReloadBase() {
    if (!mInitialDataLoaded) return log.Error("Cannot reload base while the base is loading");
    Clear();
    mInitialDataLoaded = false;
    DataRequested = true;
    if (mBaseComms) mBaseComms->ViewBase(true);
}

// The server says when it wants to be asked again. For a long time it is asked half a minute before, too.
void BaseController::CountDownRefresh(float dt) {
    constexpr float EARLY = 30, SLOW = 10;              // seconds; the last ones run slower, so that the server is done first
    if (mTimeToRequestedRefresh <= 0 || !mInitialDataLoaded) return;
    mTimeToRequestedRefresh -= mTimeToRequestedRefresh < SLOW ? dt * 0.98f : dt;
    if (mTimeToRequestedRefresh < EARLY && mLastTimeToRequestedRefresh > EARLY) {
        mLastTimeToRequestedRefresh = 0;
        mBaseComms->Refresh();
    }
    if (mTimeToRequestedRefresh > 0) return;
    mTimeToRequestedRefresh = 0;
    mBaseComms->Refresh();
}
void BaseController::Update(float dt) {
    CountDownRefresh(dt);
    mCounts.Update();
    mQueues.Update();
    NOT_BUILT("BaseQueueAgent.Update");
}

// ---- What is known of it ----

void BaseController::SetPowerDistance(int distance) {
    if (std::exchange(mPowerDistance, distance) != distance) OnPowerDistanceChanged.Raise(distance);
}
void BaseController::SetReadyForBattleCompleteSplash(bool isReady) {
    if (!std::exchange(mReadyForBattleCompleteSplash, isReady) && isReady) OnReadyForBattleComplete.Raise();
}

}  // namespace qd
