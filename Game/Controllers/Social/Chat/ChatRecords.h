// Records of the messages between the client and the chat's server. `IsValid` returns false if the record's text
// couldn't be read.
#pragma once
#include "Platform/Base/Object.h"
#include <optional>
#include <string>
#include <string_view>

namespace qd {

// in the same order as the tabs
enum class ChatChannelType { None = -1, Group, Planet, Sector, Alliance, MaxChannels };
enum class ChatMessageType { Chat, SystemInfo, SystemError, SystemPlayerLine, Macro, BattleReplay };
enum class ChatMessageAttribute { Private = 1, Announcement = 2 };

// A channel: "grp_NAME", "map_NUMBER" or "aln_ID". A default record means that there is no channel; its lines are shown
// in the group's tab. So check `IsValid` to find out whether there is a channel, not `Channel`.
struct ChatChannelInfo {
    ChatChannelInfo() = default;
    explicit ChatChannelInfo(std::string_view text);
    bool IsValid() const { return !ChId.empty(); }

    ChatChannelType Channel = ChatChannelType::Group;
    std::string ChId, Id;  // `ChId` is the whole text, `Id` the part after the "_"
};

// A player: "ID:NAME:RANK:TAG" or "ID:NAME:TAG". Mark-up is removed from names, so labels can show them directly.
struct ChatPlayerInfo {
    ChatPlayerInfo() = default;
    explicit ChatPlayerInfo(std::string_view text);
    bool IsValid() const { return !PlayerInfo.empty(); }
    bool IsValidPlayer() const { return IsValid() && Id != "0" && Name != "0"; }
    bool IsAllianceTagValid() const { return !AllianceTag.empty() && AllianceTag != "0"; }
    bool IsLocalPlayer() const;
    std::string FullName() const;     // "[TAG]Name-ID", for lists that must show the id
    std::string TaglessName() const;  // "Name-ID"

    std::string Id, Name, AllianceTag, VIPRank;
    std::string PlayerInfo;  // the whole text, which the server expects in commands about this player
};

// A place that is mentioned in a text: "MAP,X,Y", with the numbers that players see.
struct ChatPlace {
    int MapId = 0, X = 0, Y = 0;
    std::string_view Text;  // the part of the searched text that names the place
};
std::optional<ChatPlace> FindChatPlace(std::string_view text);  // finds the first place in the text

struct ChatMessageInfo {
    static constexpr size_t MAX_CHARACTERS = 255;
    // Shortens the text to `MAX_CHARACTERS`, without splitting a character or a code such as "&#91;".
    static std::string Cut(std::string_view text);

    ChatMessageInfo() = default;
    // A line from a player: "MESSAGE@PLAYER@ATTRIBUTES:TIME@LANGUAGE@TRANSLATED TO@TEXT". Throws `BadLine` if an
    // attribute is unknown.
    ChatMessageInfo(std::string_view channelId, std::string_view text);
    // A line that the client itself adds to the chat.
    ChatMessageInfo(ChatMessageType type, std::string_view text, ChatPlayerInfo player = {});

    void SetNewBody(std::string_view text);
    bool IsValid() const { return mIsValid; }
    bool IsTranslation() const { return !TargetLanguage.empty(); }
    bool Has(ChatMessageAttribute attribute) const { return Attributes & static_cast<int>(attribute); }
    // if true, the second of two lines by the same player is shown without the player's name
    bool ShouldGroup() const;

    ChatMessageType MessageType = ChatMessageType::Chat;
    std::string ChannelId, MessageId, TimeStamp = "0", SourceLanguage, TargetLanguage;
    // the player who has written the line; for `SystemPlayerLine`, the player whom it is about; invalid for other lines
    // of the client
    ChatPlayerInfo Player;
    std::string Body;  // the text for labels: bad words are masked, mark-up is removed, and the length is limited
    std::string UnsanitaryBody;
    int Attributes = 0;
    std::string BattleId;  // the id of a shared replay; empty when it can't be shown
    std::string To;        // the receiver, if this is a whisper by the player
private:
    bool mIsValid = false;
};

}  // namespace qd
