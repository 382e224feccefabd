#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class Context;

// What the player must own: "LabA&ShipB|LabC" is both of the first two, or the third. Nothing at all is always
// fulfilled.
class TechDepends {
public:
    explicit TechDepends(std::string_view text);
    bool IsCompleted(const Context& objects) const;  // the definitions, which know how many the player has
    std::string GetBindString() const;
private:
    std::vector<std::vector<std::string>> mChoices;  // all of one of them are needed; "LabA.cur"
};

}  // namespace qd
