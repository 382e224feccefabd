#pragma once
#include "Platform/Base/Random.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd::server {

// The states of a battle, in the form in which clients play it again. The file lies on the web server, so whoever
// fetches it sees all of them.
class Recording {
public:
    static constexpr size_t MOST_FILES = 20;
    // Begins one in this folder; without a folder nothing is kept, and it has no name.
    explicit Recording(std::string folder, std::string name = MakeGuid());
    const std::string& Name() const { return mName; }
    void Add(const comms::BattleState& state);
    void Save();  // and deletes the oldest ones when there are too many
private:
    std::string mFolder, mName, mStates;
    uint32_t mCount = 0, mMilliseconds = 0;
};

}  // namespace qd::server
