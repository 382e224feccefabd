#pragma once
#include <string>
#include <string_view>

namespace qd {

class BaseController;
class BaseObjectController;

namespace BlueprintHelper {
    void BuyBlueprint(const BaseController& base, std::string_view type);       // asks the server for its last pieces
    std::string GetStaticPath(std::string_view path);   // of the definition, also for the path of an object that the player has
    BaseObjectController* GetController(const BaseController& base, std::string_view staticPath);      // of the player's blueprint, or null
}

}  // namespace qd
