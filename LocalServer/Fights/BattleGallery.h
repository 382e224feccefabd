#pragma once
#include "Platform/Base/JsonForward.h"
#include "QDProto/BattleState.h"
#include <memory>

namespace qd::server {

// A prepared battle for developers who work on how battles look. It shows all rare events of battles, one after the
// other. See `BattleGallery.json`.
class BattleGallery {
public:
    static constexpr std::string_view NAME = "gallery";
    static constexpr int PLAYER = 1001;  // the ID that stands for the viewing player in BattleGallery.json
    BattleGallery();
    ~BattleGallery();
    [[nodiscard]] bool Load(const std::string& path, std::string& problem);
    bool IsOpen() const { return mRows != nullptr; }
    int Count() const { return mCount; }  // the number of states; the first one is complete, later ones are changes
    // Writes a state, with `player` in place of player 1001.
    void Write(int index, int player, comms::BattleState& state) const;
private:
    std::unique_ptr<Json> mRows;
    int mCount = 0;
};

}  // namespace qd::server
