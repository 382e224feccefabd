#pragma once
#include <map>
#include <string>
#include <vector>

namespace qd {

// Makes atlases of what a built set has in "Drawn/NAME/": textures "atlases/NAME/NAME.png", what lies where as
// "…/NAME.asset", and the list of all pictures, by which the client finds them. `index` says what each file was made
// from, `old` what it said after the last build. Answers what went wrong.
std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made);

}  // namespace qd
