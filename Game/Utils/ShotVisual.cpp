#include "Game/Utils/ShotVisual.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

std::string ShotVisualOf(const Context& weapon, ShooterSide side) {
    constexpr std::string_view OWN = "_own", ALLY = "_ally";
    std::string look = side == ShooterSide::ENEMY ? std::string() : weapon.GetValueOrElse("visualFriendly", "");
    if (look.empty()) return weapon.GetValueOrElse("visual", "");
    for (size_t at = look.find(OWN); side == ShooterSide::ALLY && at != look.npos; at = look.find(OWN, at))
        look.replace(at, OWN.size(), ALLY);
    return look;
}

}  // namespace qd
