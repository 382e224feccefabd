#pragma once
#include "Platform/Base/JsonForward.h"
#include "QDProto/BattleState.h"
#include <memory>

namespace qd::server {

// A written battle: each rare thing that a battle can tell, one after the other, for who draws them. See Gallery.json.
class Gallery {
public:
    static constexpr std::string_view NAME = "gallery";  // of the battle, and of its recording
    static constexpr int PLAYER = 1001;                  // the local player's number in the list
    Gallery();
    ~Gallery();
    [[nodiscard]] bool Load(const std::string& path, std::string& problem);
    bool IsOpen() const { return mRows != nullptr; }
    int Count() const { return mCount; }  // of its states; the first is a whole one
    // `player` takes the place of player 1001.
    void Write(int index, int player, comms::BattleState& state) const;
private:
    std::unique_ptr<Json> mRows;
    int mCount = 0;
};

}  // namespace qd::server
