#pragma once
#include "Game/Data/ChatHyperlinkContextDataParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"

namespace qd {

struct ChatMessageInfo;

// A ready-made line in the form in which it's sent. Each reader's client shows it in the reader's own language.
struct ChatMacro {
    std::string Id;
    std::string Place;                               // such as "MAP,X,Y"
    std::optional<std::vector<std::string>> Values;  // replace the placeholders "[s0]", "[s1]" and so on
};

// Reads and writes chat messages that are JSON objects: ready-made lines and shared replays. Messages of other players
// may be malformed or malicious.
class ChatMacros {
public:
    // Replaces the message's JSON by the text that players see. Returns false if the message can't be understood.
    [[nodiscard]] bool Read(ChatMessageInfo& message) const;
    const ChatHyperlinkContextDataParams* Lines() const;  // null if the ready-made lines couldn't be loaded

    // Returns the text of a ready-made line. In the values, only references to the game's texts, "[/s.key]", are
    // replaced.
    static std::string Print(std::string_view line, std::string_view place, std::span<const std::string> values);
    static std::string Write(const ChatMacro& macro);
    // `fighter` is only given if the battle is shared by a player who didn't fight in it.
    static std::string WriteReplay(std::string_view opponent, std::string_view battle, std::string_view fighter = {});
private:
    // Loaded when they are needed for the first time.
    mutable std::optional<RealtimeParameters<ChatHyperlinkContextDataParams>> mLines;
};

}  // namespace qd
