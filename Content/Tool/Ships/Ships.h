// Makes ships from the recipes in `Content/Ships`.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Lists the files that are made from `paths`, the sources of ships. The recipe of a ship, such as "rebel_cruiser.json",
// gives its models. The file of a faction, such as "rebel.faction", gives the material of its ships.
std::vector<ContentJob> FindShips(const std::vector<std::string>& paths);

// Draws ships as the game shows them, all on one sheet. If `names` isn't empty, only ships whose names begin with one
// of these words are drawn. Returns an error text, empty on success.
[[nodiscard]] std::string DrawShips(
    const std::string& builtFolder, const std::string& picture, const std::vector<std::string>& names);

// Draws the icons of ships that have changed, such as "ship_rebel_cruiser_icon". Returns how many it has drawn.
int DrawShipIcons(const std::string& builtFolder, std::vector<std::string>& problems);

// Draws each hull from all directions that `ShipPictureRules` name, into folders below "Drawn/". `old` and `index` say
// from which sources each file was made in the last build and in this one. Returns how many files it has written.
int DrawShipHeadings(const std::string& builtFolder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, std::vector<std::string>& problems);

}  // namespace qd
