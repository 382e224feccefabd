#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd {

// Packs the pictures of the built content into atlases, one for each of the folders "Drawn/NAME/". `index` contains the
// path of each built file, with a hash of its sources; the atlases' files are added to it. `old` is the index of the
// last build: atlases whose pictures haven't changed since then aren't packed again. `made` is increased by the number
// of new files. Returns what went wrong.
std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made);

}  // namespace qd
