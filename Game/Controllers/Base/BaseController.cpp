#include "Game/Controllers/Base/BaseController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseLineHandler.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

BaseController::BaseController(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState)
    : GameController(INSTANCE_CONTEXT_PATH), mBaseComms(std::move(baseComms)),
      mLines(std::make_unique<BaseLineHandler>(*this)), mQueues(std::make_unique<BuildQueues>(*this)),
      mCounts(std::make_unique<BaseCounts>(std::move(gameState))), mRequests(std::make_unique<BaseRequests>(*this)) {
    RegisterTypes();
    RefreshInstancesContext();
    // The client removes objects that the player throws away, and the server doesn't report these changes.
    OnObjectRemoved.Add<&BaseController::NoteChange>(this);
    // Discounts change the prices in the base. They begin and end at fixed times, and the server doesn't report this.
    CostModifier::Inst().OnModifierUpdated.Add<&BaseController::NoteChange>(this);
    doors::RootView::Base.SetObject(this);
    doors::RootView::IsInitialBaseDataLoaded.Set<&BaseController::InitialDataLoaded>(this);
    doors::RootView::FeatureState.Set<&BaseController::FeatureState>(this);
}

BaseController::~BaseController() = default;

void BaseController::Dispose() {
    GameController::Dispose();  // first, since this disposes the base's objects, which still use the connection
    mRequests->End();
    mBaseComms = nullptr;
}

bool BaseController::Dispatch(Tokens line) {
    NoteChange();
    return mLines->Dispatch(line) || GameController::Dispatch(line);
}

int BaseController::MapId() const { return doors::Maps::HomePlanet(); }

void BaseController::RefreshInstancesContext() {
    GameController::RefreshInstancesContext();
    Context::Root().SetItem(EDIT_HULL_REQUEST_CONTEXT, 0);
}

void BaseController::OnDataReady() {
    mQueues->WriteDefaults();
    Context& root = Context::Root();
    const Ref<Context> none = root.Get("static.noAlliance");
    none->Get("current");
    none->SetItem("allianceId", "0");
    none->SetItem("busy", 0);
    root.SetItem("instances.base.BaseAlliance", ">/static.noAlliance");
    root.SetItem("hud.processesToHelp", 0);
    root.SetItem("instances.base.CurrentWar", ">/static.civilWarEncounter");
    root.SetItem("instances.base.BaseEncounterEvent", ">!/static.baseEncounterEvent");
}

// ---- Objects ----

void BaseController::AddInstance(const NewObject& line) {
    const Ref<BaseObjectController> object = dynamic_cast<BaseObjectController*>(CreateInstance(line));
    if (!object) return;
    CreateStaticLink(*object, line.Type);
    if (auto* ship = dynamic_cast<BaseShipController*>(object.Get())) {
        mCounts->RequestShipCount();
        OnNewShipController.Raise(*ship);
        if (ship->IsDisposed()) return;
    }
    OnNewBaseObject.Raise(*object);
    doors::RootView::OnOrderAnswered.Raise();
}

// Makes the base's main objects easy to find: the data tree gets a link to the object, named after its type or kind.
void BaseController::CreateStaticLink(BaseObjectController& object, Text type) {
    using namespace BaseNames;
    const Text kind = object.Kind();
    Text link;
    if (IsIn(STATIC_CONTEXT_LINK_BY_TYPE, kind)) link = type;
    else if (IsIn(STATIC_CONTEXT_LINK_BY_KIND, kind)) link = kind;
    if (!link.empty())
        Context::Root().SetItem(
            std::string(INSTANCE_CONTEXT_PATH) + "." + std::string(link), ">/" + object.FullContextStr());

    const auto begin = std::begin(MAIN_BASE_OBJECTS), end = std::end(MAIN_BASE_OBJECTS);
    auto main = std::find(begin, end, type);
    if (main == end) main = std::find(begin, end, kind);
    if (main != end) mMainBaseObjects[static_cast<size_t>(main - begin)] = &object;
}

BaseObjectController* BaseController::FindMainBaseObject(Text tag) const {
    const auto main = std::ranges::find(BaseNames::MAIN_BASE_OBJECTS, tag);
    if (main == std::end(BaseNames::MAIN_BASE_OBJECTS)) {
        log.Remote("ERROR.BaseController.GetMainBaseObject", tag, " is not a main base object");
        return nullptr;
    }
    BaseObjectController* object =
        mMainBaseObjects[static_cast<size_t>(main - std::begin(BaseNames::MAIN_BASE_OBJECTS))].Hold().Get();
    return IsAlive(object) ? object : nullptr;
}

void BaseController::OnDefinitionSet(Text, Text name) {
    if (name != "cur" && name != "max") return;  // "cur" is how many there are of a type, "max" how many there may be
    mCounts->RequestModuleCount();
    mCounts->RequestShipCount();
}

int BaseController::FeatureState(int flag) const {
    const auto* features = GetMainBaseObject<GameFeatureController>(BaseNames::TAG_GAME_FEATURES);
    return features ? features->GetState(static_cast<GameFeatureController::Flag>(flag)) : 0;
}

// ---- Loading the whole base ----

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

// The server says after how many seconds the client must ask for changes. Counts these seconds down, and then asks. If
// there were more than 30 seconds, also asks when 30 seconds are left.
void BaseController::CountDownRefresh(float dt) {
    // Both in seconds. The last `SLOWER_WITHIN` seconds are counted a little too slowly, so that the server has
    // finished its work before the client asks.
    constexpr float ASK_SECONDS_BEFORE = 30, SLOWER_WITHIN = 10;
    if (mTimeToRequestedRefresh <= 0 || !mInitialDataLoaded) return;
    mTimeToRequestedRefresh -= mTimeToRequestedRefresh < SLOWER_WITHIN ? dt * 0.98f : dt;
    if (mTimeToRequestedRefresh < ASK_SECONDS_BEFORE && mLastTimeToRequestedRefresh > ASK_SECONDS_BEFORE) {
        mLastTimeToRequestedRefresh = 0;
        mBaseComms->Refresh();
    }
    if (mTimeToRequestedRefresh > 0) return;
    mTimeToRequestedRefresh = 0;
    mBaseComms->Refresh();
}

void BaseController::Update(float dt) {
    CountDownRefresh(dt);
    mCounts->Update();
    mQueues->Update();
    if (std::exchange(mHasChanged, false)) doors::RootView::OnBaseChanged.Raise();
}

// ---- The base's state ----

void BaseController::SetPowerDistance(int distance) {
    if (std::exchange(mPowerDistance, distance) != distance) OnPowerDistanceChanged.Raise(distance);
}

}  // namespace qd
