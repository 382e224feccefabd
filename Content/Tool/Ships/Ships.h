// Ships from recipes: what `ContentBuilder` makes of `Content/Ships`.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Of each recipe "rebel_cruiser.json" a model, a simple one for far away and the record that names both; of each
// faction "rebel.faction" its material with two textures; and the surroundings that all ships mirror.
std::vector<ContentJob> FindShips(const std::vector<std::string>& paths);

// Draws ships as the game would: all on one sheet, or those whose names begin with one of the words. Answers what went
// wrong.
[[nodiscard]] std::string DrawShips(
    const std::string& builtFolder, const std::string& picture, const std::vector<std::string>& names);

// Draws the interface's icons of changed ships, "ship_rebel_cruiser_icon" and its like. Answers how many it drew.
int DrawShipIcons(const std::string& builtFolder, std::vector<std::string>& problems);

// Each hull from all sides, as `ShipPictureRules` say, below "Drawn/ships_FACTION/": the atlases are packed from there.
// `old` and `index` say what each file was made from. Answers how many files it wrote.
int DrawShipHeadings(const std::string& builtFolder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, std::vector<std::string>& problems);

}  // namespace qd
