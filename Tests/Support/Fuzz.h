// Tests functions that read data from outside with random bytes. Such a test is in a file whose name ends with
// `Fuzz.cpp`:
//
//     FUZZ(ReadPng) { (void)DecodePng(bytes); }
//
// Normal test runs use the inputs that are saved in Tests/Fuzz/ReadPng/. `./test --fuzz SECONDS` searches for new ones.
#pragma once
#include <cstdint>
#include <gtest/gtest.h>
#include <span>
#include <string_view>

namespace qd {

struct FuzzEntry {
    using Function = void (*)(std::span<const uint8_t> bytes);
    FuzzEntry(std::string_view name, Function function);
    // Tries the saved inputs, parts of them, and a few that are the same for all functions.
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
