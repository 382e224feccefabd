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
    // The number of messages that describe the battle. The first one describes everything, later ones only describe
    // changes.
    int Count() const { return mCount; }
    // Writes the message with this index. `player` is the ID of the viewing player, which replaces `PLAYER`.
    void Write(int index, int player, comms::BattleState& state) const;
private:
    std::unique_ptr<Json> mRows;
    int mCount = 0;
};

}  // namespace qd::server
