#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

void BaseObjectController::Init(BaseController& controller, std::string_view contextPath, bool isPlacement) {
    mController = &controller;
    mIsPlacement = isPlacement;
    SetContext(contextPath);
    CurrentContext()->SetItem("Id", Id());
    if (!mCountedTag.empty()) return;
    mCountedTag = CurrentContext()->GetNonEmptyStringOrElse("type.tag", "NO_TAG");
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
BaseGatewayConnection* BaseObjectController::Comms() const {
    const Ref<BaseController> controller = mController.Hold();
    return controller ? controller->BaseComms() : nullptr;
}

// ---- On the grid ----

const LineTable<BaseGridPositionableController> BaseGridPositionableController::LINES{
    {decltype(LINES)::On<&BaseGridPositionableController::ResponseOnInstanceMoved>("p")},       // "p,ID,X,Y"
};
bool BaseGridPositionableController::Dispatch(Tokens line) { return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line); }

void BaseGridPositionableController::SetGridRot(int rotation) {
    if (std::exchange(mGridRot, rotation) != rotation) OnRotationUpdated.Raise(rotation);
}
void BaseGridPositionableController::SetGridSize(const Vector2& size) {
    mGridSize = size;
    OnGridSizeUpdated.Raise(mGridSize);
}
void BaseGridPositionableController::SetGridPos(const Vector2& position) {
    mGridPos = position;
    OnPositionUpdated.Raise(mGridPos);
}

// ---- Resources ----

void BaseResourceController::Init(BaseController& controller, std::string_view contextPath, bool isPlacement) {
    BaseObjectController::Init(controller, contextPath, isPlacement);
    CurrentContext()->SetItem("cur", 0);
    CurrentContext()->SetItem("max", 0);
    CurrentContext()->SetItem("type.instance", ">!/" + FullContextStr());
}
void BaseResourceController::Dispose() {
    if (CurrentContext()) CurrentContext()->SetItem("type.instance", STATIC_RESOURCE_REDIRECT);
    BaseObjectController::Dispose();
}

}  // namespace qd
