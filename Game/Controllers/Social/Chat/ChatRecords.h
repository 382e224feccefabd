// The messages between the client and the chat server. `IsValid` returns false if a message's text couldn't be read.
#pragma once
#include "Platform/Base/Object.h"
#include <optional>
#include <string>
#include <string_view>

namespace qd {

// in the order of the tabs in the chat
enum class ChatChannelType { None = -1, Group, Planet, Sector, Alliance, MaxChannels };
enum class ChatMessageType { Chat, SystemInfo, SystemError, SystemPlayerLine, Macro, BattleReplay };
enum class ChatMessageAttribute { Private = 1, Announcement = 2 };

// A channel: "grp_NAME", "map_NUMBER" or "aln_ID". Lines without a channel are shown in the tab for groups, so
// `Channel` is `Group` by default. Use `IsValid` to find out whether there is a channel.
struct ChatChannelInfo {
    ChatChannelInfo() = default;
    explicit ChatChannelInfo(std::string_view text);
    bool IsValid() const { return !ChId.empty(); }

    ChatChannelType Channel = ChatChannelType::Group;
    std::string ChId, Id;  // for "map_101", `ChId` is "map_101" and `Id` is "101"
};

// A player. The text contains the player's id, name, VIP rank and the tag of their alliance, with colons between them.
// The rank may be missing. Mark-up is removed from names, so labels can show them.
struct ChatPlayerInfo {
    ChatPlayerInfo() = default;
    explicit ChatPlayerInfo(std::string_view text);
    bool IsValid() const { return !PlayerInfo.empty(); }
    bool IsValidPlayer() const { return IsValid() && Id != "0" && Name != "0"; }
    bool IsAllianceTagValid() const { return !AllianceTag.empty() && AllianceTag != "0"; }
    bool IsLocalPlayer() const;
    std::string FullName() const;     // "[TAG]Name-ID", for lists that show the id
    std::string TaglessName() const;  // "Name-ID"

    std::string Id, Name, AllianceTag, VIPRank;
    std::string PlayerInfo;  // the whole text, which commands about this player need
};

// A place on a map that a player has named in a text, such as "101,25,30": the number of the map and two coordinates.
struct ChatCoordinates {
    int MapId = 0, X = 0, Y = 0;
    std::string_view Text;  // the part of the text that is the place
};
std::optional<ChatCoordinates> FindChatCoordinates(std::string_view text);

struct ChatMessageInfo {
    static constexpr size_t MAX_CHARACTERS = 255;
    // Shortens the text to `MAX_CHARACTERS`. Never splits a character, or a code such as "&#91;".
    static std::string Cut(std::string_view text);

    ChatMessageInfo() = default;
    // A line from a player: "ID@PLAYER@ATTRIBUTES:TIME@LANGUAGE@TRANSLATED_INTO@MESSAGE". Throws `BadLine` if an
    // attribute isn't known.
    ChatMessageInfo(std::string_view channelId, std::string_view text);
    // A line from the client itself.
    ChatMessageInfo(ChatMessageType type, std::string_view text, ChatPlayerInfo player = {});

    void SetNewBody(std::string_view text);
    bool IsValid() const { return mIsValid; }
    bool IsTranslation() const { return !TargetLanguage.empty(); }
    bool Has(ChatMessageAttribute attribute) const { return Attributes & static_cast<int>(attribute); }
    // Whether this line can follow another line by the same player without repeating the player's name.
    bool ShouldGroup() const;

    ChatMessageType MessageType = ChatMessageType::Chat;
    std::string ChannelId, MessageId, TimeStamp = "0", SourceLanguage, TargetLanguage;
    // The player who has written the line. For `SystemPlayerLine`, this is the player whom the line is about. Other
    // lines from the client have no valid player.
    ChatPlayerInfo Player;
    std::string Body;  // the text for labels: without mark-up, with bad words masked, and cut off if it is too long
    std::string UnsanitaryBody;
    int Attributes = 0;
    std::string BattleId;  // the id of a recorded battle that was shared; empty if it can't be shown
    std::string To;        // the receiver, if the player has written this line as a whisper
private:
    bool mIsValid = false;
};

}  // namespace qd
