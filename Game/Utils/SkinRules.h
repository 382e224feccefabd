#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Which skins hulls and buildings can wear. Plain functions over the definitions.
namespace SkinRules {

// Marks of one hull that look the same in a skin.
struct MarkGroup {
    std::vector<std::string> Hulls;  // from the lowest mark on
    std::string Template, Skin;      // the model that these marks share, and its skin
    std::string Name() const;        // "Mark I to III"
};
std::vector<MarkGroup> MarksOf(const Context& skin, const std::vector<std::string>& hulls);

// The hulls that can wear the skin and that players can have: a list for each line of marks.
std::vector<std::vector<std::string>> HullsOf(const Context& skin);

struct Fitting {
    std::string Skin;
    std::vector<std::string> Wearers;  // the marks of the hull that can wear it, or the building
};
std::vector<Fitting> SkinsFor(const Context& hullOrModule);

std::string PictureOf(const Context& look);  // the name of the large sprite of a building in a skin
// The name of the icon that a ship of this type has in that skin. Without a skin: as it was built.
std::string ShipPicture(std::string_view type, std::string_view skin);

}  // namespace SkinRules
}  // namespace qd
