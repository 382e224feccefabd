#pragma once
#include "Platform/Base/Random.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd::server {

// Records the states of a battle for clients to replay.
class Recording {
public:
    static constexpr size_t MOST_FILES = 20;
    // Begins a recording in this folder. If `folder` is empty, nothing is recorded, and `Name` is empty.
    explicit Recording(std::string folder, std::string name = MakeGuid());
    const std::string& Name() const { return mName; }
    void Add(const comms::BattleState& state);
    void Save();  // also deletes the oldest recordings if there are too many
private:
    std::string mFolder, mName, mStates;
    uint32_t mCount = 0, mMilliseconds = 0;
};

}  // namespace qd::server
