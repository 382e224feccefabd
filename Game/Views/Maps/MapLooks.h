#pragma once
#include <string>
#include <string_view>

namespace qd {

class ObjectController;

struct MapLook {
    std::string Record;      // the template that describes the object's picture; empty if nothing is drawn
    std::string_view Class;  // the name of the `Entity` class that shows the object
    std::string Skin = {};
};
MapLook MapLookOf(const ObjectController& object);

}  // namespace qd
