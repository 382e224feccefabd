#include "Tests/Support/Fuzz.h"
#include <filesystem>
#include <fstream>
#include <vector>

namespace qd {

FuzzEntry::FuzzEntry(std::string_view name, Function function) : Name(name), Run(function), Next(sFirst) {
    sFirst = this;
}

void FuzzEntry::Replay() const {
    // An exact copy, so that reading beyond its end is noticed.
    const auto run = [this](std::vector<uint8_t> bytes) { Run(bytes); };
    for (size_t size : {0, 1, 4, 64, 5000})
        for (int fill : {0x00, 0x7F, 0xFF}) run(std::vector<uint8_t>(size, static_cast<uint8_t>(fill)));

    const auto folder = std::filesystem::path("Tests/Fuzz") / Name;
    if (!std::filesystem::exists(folder)) return;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        SCOPED_TRACE(file.path().string());
        std::ifstream stream(file.path(), std::ios::binary);
        const std::vector<uint8_t> bytes(std::istreambuf_iterator<char>(stream), {});
        run(bytes);
        for (size_t eighth = 1; eighth < 8; ++eighth)
            run({bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(bytes.size() * eighth / 8)});
    }
}

}  // namespace qd
