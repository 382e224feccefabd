#pragma once
#include <string>
#include <string_view>

namespace qd {

class ObjectController;

// How something on a map is shown.
struct MapLook {
    std::string Record;      // of its picture; empty: nothing is drawn
    std::string_view Class;  // its entity: the name under which it is registered
    std::string Skin = {};   // that the player has painted it with
};
MapLook MapLookOf(const ObjectController& object);

}  // namespace qd
