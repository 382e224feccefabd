#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

// A condition about what the player must own: "LabA&ShipB|LabC" is fulfilled by LabA and ShipB together, or by LabC. An
// empty condition is always fulfilled.
class TechDepends {
public:
    explicit TechDepends(std::string_view text);
    // `objects` contains the definitions. In each definition, "cur" is how many of the thing the player has.
    bool IsCompleted(const Context& objects) const;
    std::string GetBindString() const;
private:
    // The player must own everything in one of these lists. The entries are paths such as "LabA.cur".
    std::vector<std::vector<std::string>> mChoices;
};

}  // namespace qd
