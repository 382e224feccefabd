#include "LocalServer/Fights/Recording.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "QDProto/BattleState.h"
#include "QDProto/Codec.h"
#include <filesystem>

namespace qd::server {

Recording::Recording(std::string folder, std::string name) : mFolder(std::move(folder)) {
    if (!mFolder.empty()) mName = std::move(name);
}

void Recording::Add(const comms::BattleState& state) {
    std::string problem;
    if (mName.empty()) return;
    if (!EncodeDelimited(state, mStates, &problem))
        return Console::Problem("A battle's state can't be recorded: " + problem);
    ++mCount;
    mMilliseconds += state.time;
}

void Recording::Save() {
    if (mName.empty()) return;
    std::string packed, file, problem;
    Pack(mStates, packed);
    const bool isPacked = packed.front() == 1;
    const auto write = [&](uint32_t number) {
        for (int shift = 0; shift < 32; shift += 8) file += static_cast<char>(number >> shift & 0xff);
    };
    constexpr uint32_t VERSION = 1, KEY_FRAMES = 1, KEY_FRAME_INTERVAL = 0;
    for (const uint32_t number : {VERSION, mMilliseconds, mCount, KEY_FRAMES, KEY_FRAME_INTERVAL, uint32_t{isPacked}})
        write(number);
    // the only key frame is at the beginning: its time and its position are 0
    for (const uint32_t time : {0u, 0u}) write(time);
    if (isPacked) write(static_cast<uint32_t>(packed.size() - 1));
    file += isPacked ? std::string_view(packed).substr(1) : mStates;
    if (!WriteFile(mFolder + "/" + mName, file, &problem))
        return Console::Problem("A battle's recording can't be kept: " + problem);

    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(mFolder)) files.push_back(entry.path());
    std::ranges::sort(files, {}, [](const auto& path) {
        std::error_code gone;
        return last_write_time(path, gone);
    });
    for (size_t i = 0; i + MOST_FILES < files.size(); ++i) std::filesystem::remove(files[i]);
}

}  // namespace qd::server
