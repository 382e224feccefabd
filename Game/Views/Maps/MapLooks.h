#pragma once
#include <string>
#include <string_view>

namespace qd {

class ObjectController;

// How something on a map is shown.
struct MapLook {
    std::string Record;      // the record of its picture; empty: nothing is drawn
    std::string_view Class;  // the name under which the class of its entity is registered
    std::string Skin = {};   // the paint that the player has given it
};
MapLook MapLookOf(const ObjectController& object);

}  // namespace qd
