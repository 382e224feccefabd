#pragma once
#include <string>
#include <string_view>

namespace qd {

// The address of a battle, as servers write it: "HOST/ADDRESS:ANYTHING#ID|PASS". Only the id is always given.
struct BattleAddress {
    static BattleAddress From(std::string_view text);
    std::string Host, Address, Id, Pass;  // empty if not given
};

}  // namespace qd
