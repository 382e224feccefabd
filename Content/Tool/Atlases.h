#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd {

// Packs the pictures in the folders "Drawn/NAME/" of the built content into atlases. It writes the textures
// "atlases/NAME/NAME.png", the places of the pictures in "…/NAME.asset", and the list of all pictures, by which the
// client finds them. `index` has a hash of the sources for the path of each built file. This function adds the files
// that belong to atlases. `old` is the index of the last build: atlases whose pictures haven't changed aren't packed
// again. `made` is increased by the number of new files. Returns what went wrong.
std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made);

}  // namespace qd
