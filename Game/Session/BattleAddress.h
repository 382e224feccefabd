#pragma once
#include <string>
#include <string_view>

namespace qd {

// Where a battle is, as servers write it: "HOST/ADDRESS:ANYTHING#ID|PASS". Only the id is always there.
struct BattleAddress {
    static BattleAddress From(std::string_view text);
    std::string Host, Address, Id, Pass;  // empty: not named
};

}  // namespace qd
