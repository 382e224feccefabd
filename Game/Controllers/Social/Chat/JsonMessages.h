#pragma once
#include "Game/Data/ChatHyperlinkContextDataParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"

namespace qd {

struct ChatMessageInfo;

// A ready-made line as it is sent. Each player's client shows it in the player's own language.
struct PresetMessage {
    std::string Id;
    std::string Place;                               // "MAP,X,Y"
    std::optional<std::vector<std::string>> Values;  // these replace "[s0]", "[s1]" and so on in the line
};

// Reads and writes chat messages that are JSON objects: ready-made lines, and links to recorded battles. Messages from
// other players can be broken or malicious.
class JsonMessages {
public:
    // Replaces the message's JSON with the text that players see. Returns false if the JSON can't be used.
    [[nodiscard]] bool Read(ChatMessageInfo& message) const;
    const ChatHyperlinkContextDataParams* Lines() const;  // null: the ready-made lines couldn't be loaded

    // Returns the text of a ready-made line. If a value is the key of one of the game's texts, such as "[/s.key]", this
    // text is inserted. Placeholders in other values aren't replaced.
    static std::string Print(std::string_view line, std::string_view place, std::span<const std::string> values);
    static std::string Write(const PresetMessage& preset);
    // `fighter` is the player who has fought the battle. Empty if it is the player who shares the recording.
    static std::string WriteReplay(std::string_view opponent, std::string_view battle, std::string_view fighter = {});
private:
    mutable std::optional<RealtimeParameters<ChatHyperlinkContextDataParams>> mLines;
};

}  // namespace qd
