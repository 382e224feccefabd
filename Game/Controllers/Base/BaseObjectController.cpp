#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"

namespace qd {

void BaseObjectController::Init() {
    Node().SetItem("Id", Id());
    if (!mCountedTag.empty()) return;
    mCountedTag = Node().GetNonEmptyStringOrElse("type.tag", "NO_TAG");
    ChangeTally(1);
}

void BaseObjectController::Dispose() {
    if (!mCountedTag.empty()) ChangeTally(-1);
    mCountedTag.clear();
    ObjectController::Dispose();
}

void BaseObjectController::ChangeTally(int by) {
    const Ref<Context> tally = Context::Root().Get(OBJECT_TALLY_PATH);
    for (const std::string& path : {"tag." + mCountedTag, "type." + TypeName(typeid(*this))})
        tally->SetItem(path, tally->GetValueOrElse(path, 0) + by);
}

Ref<BaseController> BaseObjectController::Controller() const { return dynamic_cast<BaseController*>(Scope()); }

Ref<BaseGatewayConnection> BaseObjectController::Comms() const {
    const Ref<BaseController> controller = Controller();
    return controller ? controller->BaseComms() : nullptr;
}

// ---- Objects on the grid ----

const LineTable<BaseGridPositionableController> BaseGridPositionableController::LINES{
    // "p,OBJECT,int X,int Y,[int ROTATION]": the object was moved, and perhaps turned
    {decltype(LINES)::On<&BaseGridPositionableController::ResponseOnInstanceMoved>("p")},
};

static void TurnTo(IGridPositionableController& object, int rotation) {
    if (rotation == object.GridRot()) return;
    object.SetGridRot(rotation);
    object.SetGridSize({object.GridSize().y, object.GridSize().x});
}

// If an object was turned, the server's line also has the rotation: "p,ID,X,Y,ROTATION". While the client waits for
// answers to its own moves, the rotation may be an old one, so it is ignored.
bool BaseGridPositionableController::Dispatch(Tokens line) {
    int rotation = 0;
    if (line.size() > 4 && line[0] == "p" && mMoves.empty() && FromText(line[4], rotation)) TurnTo(*this, rotation);
    return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line);
}

void BaseGridPositionableController::AwaitPlace() {
    const Ref<BaseGatewayConnection> comms = Comms();
    const bool isTurned = !std::exchange(IsInOriginalOrientation, true);
    if (!comms) return;
    if (mMoves.empty()) mHeldRotation = isTurned ? 1 - GridRot() : GridRot();
    mToldPlace.reset();
    mMoves.push_back({comms->RequestTutorialVersion(), GridRot()});
    comms->OnAck.Add<&BaseGridPositionableController::OnAck>(this);
    doors::RootView::OnActionDenied.Add<&BaseGridPositionableController::OnDenied>(this);
}

void BaseGridPositionableController::ResponseOnInstanceMoved(LineSubject, int x, int y) {
    if (mMoves.empty()) SetGridPos({x, y});
    else mToldPlace = Vector2(x, y);
}

// The server handles moves in their order, so a refusal is about the first move that is still unanswered.
void BaseGridPositionableController::OnDenied(std::string_view target, std::string_view /*reason*/) {
    if (target == Id() && !mMoves.empty()) mMoves.front().Rotation = mHeldRotation;
}

void BaseGridPositionableController::OnAck() {
    const Ref<BaseGatewayConnection> comms = Comms();
    while (comms && !mMoves.empty() && comms->HasAck(mMoves.front().AckNumber)) {
        mHeldRotation = mMoves.front().Rotation;
        mMoves.erase(mMoves.begin());
    }
    if (!comms || !mMoves.empty()) return;
    comms->OnAck.Remove<&BaseGridPositionableController::OnAck>(this);
    doors::RootView::OnActionDenied.Remove<&BaseGridPositionableController::OnDenied>(this);
    TurnTo(*this, mHeldRotation);
    if (const auto place = std::exchange(mToldPlace, {}); place && *place != GridPos()) SetGridPos(*place);
}

// ---- Resources ----

void BaseResourceController::Init() {
    BaseObjectController::Init();
    Write({{"cur", 0}, {"max", 0}, {"type.instance", ">!/" + FullContextStr()}});
}

void BaseResourceController::OnPropertySet(std::string_view name, const Value&) {
    const Ref<BaseController> base = name == "cur" || name == "max" ? Controller() : nullptr;
    if (base) base->OnIngredientQuantityChanged.Raise();
}

void BaseResourceController::Dispose() {
    if (CurrentContext()) Node().SetItem("type.instance", STATIC_RESOURCE_REDIRECT);
    BaseObjectController::Dispose();
}

}  // namespace qd
