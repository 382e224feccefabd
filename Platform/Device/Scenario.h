#pragma once
#include <span>
#include <string>
#include <string_view>

namespace qd {

// How the stand-ins for the phone and its services answer, so that every outcome can be played through:
// "+billing=cancel" on the command line. Main thread.
class Scenario {
public:
    // `Values` are the possible ones, of which the first is the default; "*" is any text.
    struct Switch {
        std::string_view Name, Values, Help;
    };
    static std::span<const Switch> Switches();

    static bool IsSwitch(std::string_view name);
    // False when the switch doesn't have that value.
    [[nodiscard]] static bool Set(std::string_view name, std::string_view value);
    static std::string_view Get(std::string_view name);
    static void Reset();  // all switches get their defaults
};

}  // namespace qd
