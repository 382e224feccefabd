#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd {

// Packs the pictures of the built content into atlases, one for each of the folders "Drawn/NAME/". Writes the atlases'
// textures, the places of the pictures in them, and the list by which the client finds the atlas of a picture.
//
// `index` contains the path of each built file, with a hash of the file's sources. The files of the atlases are added
// to it. `old` is the index of the last build: atlases whose pictures haven't changed since then aren't packed again.
// `made` is increased by the number of new files. Returns what went wrong.
std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made);

}  // namespace qd
