#pragma once
#include "Platform/Base/Random.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd::server {

// The states of a battle, as one that is played again wants them. Whoever looks at the file on the web server sees them
// all.
class Recording {
public:
    static constexpr size_t MOST_FILES = 20;
    // Begins one in this folder; without a folder nothing is kept, and it has no name.
    explicit Recording(std::string folder, std::string name = MakeGuid());
    const std::string& Name() const { return mName; }
    void Add(const comms::BattleState& state);
    void Save();  // in the place of the oldest one
private:
    std::string mFolder, mName, mStates;
    uint32_t mCount = 0, mMilliseconds = 0;
};

}  // namespace qd::server
