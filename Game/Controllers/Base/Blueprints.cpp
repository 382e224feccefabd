#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

void BlueprintHelper::BuyBlueprint(const BaseController& base, std::string_view type) {
    if (base.BaseComms()) base.BaseComms()->CompleteBlueprint(type);
}
std::string BlueprintHelper::GetStaticPath(std::string_view path) {
    const std::string absolute = (path.starts_with('/') ? "" : "/") + std::string(path);
    return path.find("objects") != path.npos ? absolute : "/objects." + Context::Root().GetValueOrElse(absolute + ".type.type", "");
}
BaseObjectController* BlueprintHelper::GetController(const BaseController& base, std::string_view staticPath) {
    auto* object = base.FindObj<BaseObjectController>(Context::Root().GetValueOrElse(std::string(staticPath) + ".instance.Id", "-1"));
    return object && object->Kind() == "Blueprint" ? object : nullptr;
}

}  // namespace qd
