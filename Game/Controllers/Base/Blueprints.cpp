#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

const LineTable<BlueprintController> BlueprintController::EVENTS(
    {
        {decltype(EVENTS)::On<&BlueprintController::ResponseOnBlueprintComplete>("bpc")},
        {decltype(EVENTS)::On<&BlueprintController::Dispose>("d")},
    },
    2);

void BlueprintController::Init() {
    BaseObjectController::Init();
    mType = Node().GetValueOrElse("type.type", "");
    mTotalPieces = Node().GetValueOrElse("type.pieces", 0);
    Write({{"curPieces", 0}, {"pieces", mTotalPieces}});
    mLink.Set("type.instance");
}

void BlueprintController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (name == "curPieces") (void)value.Read(mCurPieces);
}

void BlueprintController::ResponseOnBlueprintComplete() {
    OnBlueprintComplete.Raise(mType);
    if (const Ref<BaseController> base = Controller()) base->OnBlueprintComplete.Raise(*this, mType);
}

void BlueprintController::BuyBlueprint() {
    const auto send = [&] { Comms()->CompleteBlueprint(mType); };
    if (PendingOrder::Send(fmt::format("[/{}.curPieces]", FullContextStr()), send,
            Call::Make<&BlueprintController::ShowBuying>(this, 0)))
        ShowBuying(1);
}

void BlueprintHelper::BuyBlueprint(const BaseController& base, std::string_view type) {
    if (BlueprintController* own = GetController(base, fmt::format("/objects.{}", type))) own->BuyBlueprint();
    else base.BaseComms()->CompleteBlueprint(type);
}

std::string BlueprintHelper::GetStaticPath(std::string_view path) {
    const std::string absolute = (path.starts_with('/') ? "" : "/") + std::string(path);
    return path.find("objects") != path.npos
        ? absolute
        : "/objects." + Context::Root().GetValueOrElse(absolute + ".type.type", "");
}

BlueprintController* BlueprintHelper::GetController(const BaseController& base, std::string_view staticPath) {
    return base.FindObj<BlueprintController>(
        Context::Root().GetValueOrElse(std::string(staticPath) + ".instance.Id", "-1"));
}

}  // namespace qd
