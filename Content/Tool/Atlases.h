#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd {

// Packs the pictures in the folders "Drawn/NAME/" of the built content into atlases. It writes the textures
// "atlases/NAME/NAME.png", the places of the pictures in "…/NAME.asset", and the list of all pictures, by which the
// client finds them. `old` says from which sources the last build made each file, and `index` gets the same for this
// build. Returns what went wrong.
std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made);

}  // namespace qd
