#pragma once
#include <span>
#include <string>
#include <string_view>

namespace qd {

// Says how the imitations of the phone and its services answer, so that every result can be tried: "+billing=cancel" on
// the command line. Main thread.
class Scenario {
public:
    // `Values` lists the possible values, the default first. "*" means any text.
    struct Switch {
        std::string_view Name, Values, Help;
    };
    static std::span<const Switch> Switches();

    static bool IsSwitch(std::string_view name);
    // Returns false if the switch can't have that value.
    [[nodiscard]] static bool Set(std::string_view name, std::string_view value);
    static std::string_view Get(std::string_view name);
    static void Reset();  // all switches get their defaults
};

}  // namespace qd
