#pragma once
#include "Platform/Base/JsonForward.h"
#include "QDProto/BattleState.h"
#include <memory>

namespace qd::server {

// A prepared battle that shows every rare event of battles, one after the other, for developers who work on how battles
// look. See
// BattleGallery.json.
class BattleGallery {
public:
    static constexpr std::string_view NAME = "gallery";  // name of the battle and of its recording
    static constexpr int PLAYER = 1001;                  // the number in Gallery.json that stands for the local player
    BattleGallery();
    ~BattleGallery();
    [[nodiscard]] bool Load(const std::string& path, std::string& problem);
    bool IsOpen() const { return mRows != nullptr; }
    int Count() const { return mCount; }  // the number of states; the first one is a whole state
    // `player` replaces player 1001.
    void Write(int index, int player, comms::BattleState& state) const;
private:
    std::unique_ptr<Json> mRows;
    int mCount = 0;
};

}  // namespace qd::server
