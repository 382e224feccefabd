// Makes sounds and music from recipes and notes. See `Content/Sounds/README.md`.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Lists the files that are made from the folder `Sounds/`: the sounds, and the descriptions by which the client chooses
// and mixes them. `read` returns the text of a source file.
std::vector<ContentJob> FindSounds(
    const std::vector<std::string>& paths, const std::function<std::string(const std::string& path)>& read);

// Makes all sounds whose names contain one of the words. `report` gets how loud, long and bright each sound is, and
// what is wrong with it. Returns false if anything is wrong.
bool CheckSounds(const std::string& sourceFolder, const std::vector<std::string>& words, std::string& report);

}  // namespace qd
