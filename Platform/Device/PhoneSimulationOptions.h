#pragma once
#include <span>
#include <string>
#include <string_view>

namespace qd {

// Says how the imitated phone and its services answer, so that developers can try every case. The switches are set on
// the command line, such as "+billing=cancel". Main thread only.
class PhoneSimulationOptions {
public:
    // `Values` lists the possible values; the first one is the default. "*" stands for any text.
    struct Switch {
        std::string_view Name, Values, Help;
    };
    static std::span<const Switch> Switches();

    static bool IsSwitch(std::string_view name);
    // Returns false if the switch doesn't exist or can't have that value.
    [[nodiscard]] static bool Set(std::string_view name, std::string_view value);
    static std::string_view Get(std::string_view name);
    static void Reset();
};

}  // namespace qd
