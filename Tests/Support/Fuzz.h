// Readers of outside bytes, tried with any bytes. An entry lies in a file whose name ends in `Fuzz.cpp`:
//
//     FUZZ(ReadPng) { (void)DecodePng(bytes); }
//
// The ordinary tests replay what is saved below Tests/Fuzz/ReadPng/; `./test --fuzz SECONDS` looks for more.
#pragma once
#include <cstdint>
#include <gtest/gtest.h>
#include <span>
#include <string_view>

namespace qd {

struct FuzzEntry {
    using Function = void (*)(std::span<const uint8_t> bytes);
    FuzzEntry(std::string_view name, Function function);
    // the saved inputs, whole and cut, and a few that every reader must bear
    void Replay() const;

    std::string_view Name;
    Function Run;
    const FuzzEntry* Next;
    inline static const FuzzEntry* sFirst = nullptr;
};

inline std::string_view TextOf(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace qd

#define FUZZ(name)                                              \
    static void Fuzz##name(std::span<const uint8_t> bytes);     \
    static const qd::FuzzEntry sFuzz##name(#name, &Fuzz##name); \
    TEST(Fuzz, name) { sFuzz##name.Replay(); }                  \
    static void Fuzz##name(std::span<const uint8_t> bytes)
