#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Rules about which skins fit which hulls and buildings. The functions only read the definitions.
namespace SkinRules {

// Versions ("marks") of one hull that look the same with a skin.
struct VersionGroup {
    std::vector<std::string> Hulls;  // beginning with the lowest version
    std::string Template, Skin;      // the model that these versions have in common, and that model's skin
    std::string Name() const;        // returns a name such as "Versions I to III"
};
std::vector<VersionGroup> VersionGroupsOf(const Context& skin, const std::vector<std::string>& hulls);

// The hulls that the skin fits and that players can get. Each inner list has the versions of one hull.
std::vector<std::vector<std::string>> HullsOf(const Context& skin);

struct FittingSkin {
    std::string Skin;
    // the versions of the hull that can have the skin; for a building, only the building itself
    std::vector<std::string> Wearers;
};
std::vector<FittingSkin> SkinsFor(const Context& hullOrModule);

std::string PictureOf(const Context& look);  // the name of the large sprite that shows a building with this skin
// The name of the icon for a ship of this type with this skin. If `skin` is empty, the ship's original icon.
std::string ShipPicture(std::string_view type, std::string_view skin);

}  // namespace SkinRules
}  // namespace qd
