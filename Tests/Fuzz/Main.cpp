// Searches for inputs that crash a parser. `Fuzz` lists all entries, `Fuzz ENTRY [options of the fuzzer] [folders]`
// tests one.
#include "Tests/Support/Fuzz.h"
#include <cstdio>

extern "C" int LLVMFuzzerRunDriver(int* argc, char*** argv, int (*run)(const uint8_t* data, size_t size));

static const qd::FuzzEntry* sEntry;

int main(int argc, char** argv) {
    for (sEntry = qd::FuzzEntry::sFirst; sEntry; sEntry = sEntry->Next) {
        if (argc < 2) std::puts(std::string(sEntry->Name).c_str());
        else if (sEntry->Name == argv[1]) break;
    }
    if (argc < 2) return 0;
    if (!sEntry) return std::fprintf(stderr, "There is no fuzz entry \"%s\".\n", argv[1]), 2;
    GTEST_FLAG_SET(break_on_failure, true);  // a failed EXPECT also counts as a found fault
    argv[1] = argv[0];
    --argc;
    ++argv;
    return LLVMFuzzerRunDriver(&argc, &argv, [](const uint8_t* data, size_t size) {
        sEntry->Run({data, size});
        return 0;
    });
}
