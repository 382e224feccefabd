// Sounds and music that the tool plays itself from recipes and notes. See `Content/Sounds/README.md`.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

// Lists what is made of the files in `Sounds/`: a record for each bank, event, category and pool, and the clips that
// they play. `read` gives a source's text.
std::vector<ContentJob> FindSounds(
    const std::vector<std::string>& paths, const std::function<std::string(const std::string& path)>& read);

// Plays all sounds whose names contain one of the words. `report` gets how loud, long and bright each sound is, and
// what is wrong with it. Returns false when anything is wrong.
bool CheckSounds(const std::string& sourceFolder, const std::vector<std::string>& words, std::string& report);

}  // namespace qd
