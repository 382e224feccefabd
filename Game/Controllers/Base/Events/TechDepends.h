#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

// A condition on what the player must own: "LabA&ShipB|LabC" asks for both of the first two, or for the third. An empty
// condition is always fulfilled.
class TechDepends {
public:
    explicit TechDepends(std::string_view text);
    // `objects` are the definitions, where "cur" says how many the player has.
    bool IsCompleted(const Context& objects) const;
    std::string GetBindString() const;
private:
    // The player needs everything in one of these lists. An entry is a path such as "LabA.cur".
    std::vector<std::vector<std::string>> mChoices;
};

}  // namespace qd
