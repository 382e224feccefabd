// Ships from recipes: what `ContentBuilder` makes of `Content/Ships`.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Lists what is made of `paths`. A recipe such as "rebel_cruiser.json" gives a model, a simple model for far away and
// the record that names both. A faction such as "rebel.faction" gives its material with two textures. The list also has
// the surroundings that all ships mirror.
std::vector<ContentJob> FindShips(const std::vector<std::string>& paths);

// Draws ships as the game would: all on one sheet, or those whose names begin with one of the words. Returns what went
// wrong.
[[nodiscard]] std::string DrawShips(
    const std::string& builtFolder, const std::string& picture, const std::vector<std::string>& names);

// Draws the interface's icons of changed ships, such as "ship_rebel_cruiser_icon". Returns how many it drew.
int DrawShipIcons(const std::string& builtFolder, std::vector<std::string>& problems);

// Draws each hull from all sides, as `ShipPictureRules` say, below "Drawn/ships_FACTION/", from where the atlases are
// packed. `old` and `index` say what each file was made from. Returns how many files it wrote.
int DrawShipHeadings(const std::string& builtFolder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, std::vector<std::string>& problems);

}  // namespace qd
