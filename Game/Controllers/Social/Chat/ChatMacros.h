#pragma once
#include "Game/Data/ChatHyperlinkContextDataParams.h"
#include "Lib/Core/Data/RealtimeParameters.h"

namespace qd {

struct ChatMessageInfo;

// A ready-made line as it is sent. Each reader's client prints it in their own language.
struct ChatMacro {
    std::string Id;
    std::string Place;                               // "MAP,X,Y"
    std::optional<std::vector<std::string>> Values;  // for "[s0]" and so on
};

// Reads and writes chat messages that are JSON objects: ready-made lines and shared replays. Messages of other players
// aren't trusted.
class ChatMacros {
public:
    // Replaces the JSON by the text that players read. False if the message can't be understood.
    [[nodiscard]] bool Read(ChatMessageInfo& message) const;
    const ChatHyperlinkContextDataParams* Lines() const;  // null if they couldn't be loaded

    // The text of a line. Of its values only names of the string table, "[/s.key]", are looked up.
    static std::string Print(std::string_view line, std::string_view place, std::span<const std::string> values);
    static std::string Write(const ChatMacro& macro);
    // `fighter` is only named if somebody else shares the battle.
    static std::string WriteReplay(std::string_view opponent, std::string_view battle, std::string_view fighter = {});
private:
    // loaded when they are first needed
    mutable std::optional<RealtimeParameters<ChatHyperlinkContextDataParams>> mLines;
};

}  // namespace qd
