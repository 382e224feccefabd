#pragma once
#include <string>
#include <string_view>

namespace qd {

// The address of a battle, which servers write as one text. Everything but the battle's id may be missing. `Pass` is a
// token with which the client joins the battle.
struct BattleAddress {
    static BattleAddress From(std::string_view text);
    std::string Host, Address, Id, Pass;
};

}  // namespace qd
