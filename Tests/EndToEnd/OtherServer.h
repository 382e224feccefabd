#pragma once
#include <gtest/gtest.h>
#include <string_view>

namespace qd {

// What other servers say that the local one doesn't, and what the player then sees or can do. Each row is a short game:
//
//     INSTANTIATE_TEST_SUITE_P(Wars, OtherServer, testing::ValuesIn<SaidRow>({
//         {"APrizeWhoseIdIsNoNumber", "bridge 3; war 1800 200; tell s,101,tiers.1.prizes.0.id,PA; …; reads Claimed"},
//     }), SaidRow::NameOf);
//
// One file in `OtherServers/` for each room; a row earns its place by the fault that only it would find.
struct SaidRow {
    std::string_view Name, Steps;  // steps as `./play` takes them
    static std::string NameOf(const testing::TestParamInfo<SaidRow>& row) { return std::string(row.param.Name); }
    friend std::ostream& operator<<(std::ostream& out, const SaidRow& row) { return out << row.Steps; }
};

class OtherServer : public testing::TestWithParam<SaidRow> {};

}  // namespace qd
