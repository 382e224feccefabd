#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What each place of a war's board brings; `BoardPath` is that board at the war's place, "/instances.base.31.p".
struct WarPlacesInitData : DialogInitProperties {
    explicit WarPlacesInitData(std::string_view boardPath) : BoardPath(boardPath) {}
    const std::string BoardPath;
};

class WarController;

// All of a board, of which the war's own dialog shows the first rows.
void OpenWarRanking(const WarController& war, std::string_view board);

}  // namespace qd
