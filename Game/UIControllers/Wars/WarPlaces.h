#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What a board of a war brings, place by place: "/instances.base.7.p".
struct WarPlacesInitData : DialogInitProperties {
    explicit WarPlacesInitData(std::string_view boardPath) : BoardPath(boardPath) {}
    const std::string BoardPath;
};

}  // namespace qd
