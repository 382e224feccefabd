#include "Game/Controllers/Base/BaseController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Game/Data/GameState.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"

namespace qd {

BaseController::BaseController(Ref<BaseGatewayConnection> baseComms, Ref<GameState>)
    : mBaseComms(std::move(baseComms)), mInstancesContext(Context::Root().Get(INSTANCE_CONTEXT_PATH)) {}

int BaseController::MapId() const { return doors::RootView::HomePlanetId(); }

void BaseController::Dispose() {
    GameController::Dispose();                          // its objects still use the rest
    mInstancesContext = nullptr;
    mBaseComms = nullptr;
}

void BaseController::Init() {
    SetDefaultType<BaseObjectController>();
    Register<GameFeatureController>("GameFeatures");
    Register<BaseResourceController>("Resource");
    for (auto k : {"Module", "RepairYard", "Research", "Academy", "Outpost", "ShipFactory", "Production"}) Register<ModuleController>(k);
}
bool BaseController::DispatchBase(Tokens line) {
    if (line[0] == "t" && line.size() > 2) {
        std::string path = "instances.base." + std::string(line[1]), type(line[2]);
        std::string kind = Context::Root().Get("objects." + type)->GetNonEmptyStringOrElse("tag", type.c_str());
        auto* o = dynamic_cast<BaseObjectController*>(Create(line[1], kind));
        Context::Root().SetItem(path + ".type", ">!/objects." + type);
        o->Init(*this, path, false);
        if (kind == "Resource") Context::Root().SetItem("instances.base." + type, ">/" + path);
        if (type == "PlayerInfo") Context::Root().SetItem("instances.base." + type, ">/" + path);
        OnNewBaseObject.Raise(*o);
        return true;
    }
    if (line[0] == "hs") return mLoaded = true, OnInitialDataLoaded.Raise(true), true;
    if (line[0] == "a" || line[0] == "p" || line[0] == "aa") return DispatchToObject(line[1], line);
    if (line[0] == "v") if (auto* o = FindObj<BaseObjectController>(line[1])) return o->DispatchEvent(line);
    return false;
}
void BaseController::OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstance) {
    if (auto* o = FindObj<BaseObjectController>(id); o && isInstance) o->OnBasePropertySet(name, value);
}

}  // namespace qd
