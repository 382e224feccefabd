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

// Chat messages that are JSON objects: ready-made lines and shared replays. Other players' ones aren't trusted.
class ChatMacros {
public:
    // Turns such a message into what is read. False for one that nobody here understands.
    [[nodiscard]] bool Read(ChatMessageInfo& message) const;
    const ChatHyperlinkContextDataParams* Lines() const;  // null when they aren't there

    // The text of a line. Of its values only names of the string table, "[/s.key]", are looked up.
    static std::string Print(std::string_view line, std::string_view place, std::span<const std::string> values);
    static std::string Write(const ChatMacro& macro);
    // The fighter is named where somebody else shares their battle.
    static std::string WriteReplay(std::string_view opponent, std::string_view battle, std::string_view fighter = {});
private:
    mutable std::optional<RealtimeParameters<ChatHyperlinkContextDataParams>> mLines;  // once somebody needs them
};

}  // namespace qd
