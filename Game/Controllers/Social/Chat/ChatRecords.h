// Records of the messages between the client and the chat's server. If a text can't be read, the record isn't valid:
// ask `IsValid`.
#pragma once
#include "Platform/Base/Object.h"
#include <optional>
#include <string>
#include <string_view>

namespace qd {

enum class ChatChannelType { None = -1, Group, Planet, Sector, Alliance, MaxChannels };  // in the order of the tabs
enum class ChatMessageType { Chat, SystemInfo, SystemError, SystemPlayerLine, Macro, BattleReplay };
enum class ChatMessageAttribute { Private = 1, Announcement = 2 };

// "grp_NAME", "map_NUMBER" or "aln_ID". The default record stands for "in no channel", and what is said there goes to
// the group's tab: ask `IsValid`, never the kind.
struct ChatChannelInfo {
    ChatChannelInfo() = default;
    explicit ChatChannelInfo(std::string_view text);
    bool IsValid() const { return !ChId.empty(); }

    ChatChannelType Channel = ChatChannelType::Group;
    std::string ChId, Id;  // the whole text, and what follows its "_"
};

// "ID:NAME:RANK:TAG" or "ID:NAME:TAG". Names are clean of mark-up, and labels show them as they are.
struct ChatPlayerInfo {
    ChatPlayerInfo() = default;
    explicit ChatPlayerInfo(std::string_view text);
    bool IsValid() const { return !PlayerInfo.empty(); }
    bool IsValidPlayer() const { return IsValid() && Id != "0" && Name != "0"; }
    bool IsAllianceTagValid() const { return !AllianceTag.empty() && AllianceTag != "0"; }
    bool IsLocalPlayer() const;
    std::string FullName() const;     // "[TAG]Name-ID", for lists in which one needs the id
    std::string TaglessName() const;  // "Name-ID"

    std::string Id, Name, AllianceTag, VIPRank;
    std::string PlayerInfo;  // the whole text: the server wants it back
};

// A place in a text: "MAP,X,Y" with the numbers that players read.
struct ChatPlace {
    int MapId = 0, X = 0, Y = 0;
    std::string_view Text;  // where the place stands in the text that was searched
};
std::optional<ChatPlace> FindChatPlace(std::string_view text);  // the first one

struct ChatMessageInfo {
    static constexpr size_t MAX_CHARACTERS = 255;
    // Cuts the text to `MAX_CHARACTERS`, but never through a character or a code such as "&#91;".
    static std::string Cut(std::string_view text);

    ChatMessageInfo() = default;
    // A player's line: "MESSAGE@PLAYER@ATTRIBUTES:TIME@LANGUAGE@TRANSLATED TO@TEXT". Throws `BadLine` for attributes
    // that there aren't.
    ChatMessageInfo(std::string_view channelId, std::string_view text);
    // a line that the client writes itself
    ChatMessageInfo(ChatMessageType type, std::string_view text, ChatPlayerInfo player = {});

    void SetNewBody(std::string_view text);
    bool IsValid() const { return mIsValid; }
    bool IsTranslation() const { return !TargetLanguage.empty(); }
    bool Has(ChatMessageAttribute attribute) const { return Attributes & static_cast<int>(attribute); }
    bool ShouldGroup() const;  // a second line in a row is shown without the player's name

    ChatMessageType MessageType = ChatMessageType::Chat;
    std::string ChannelId, MessageId, TimeStamp = "0", SourceLanguage, TargetLanguage;
    ChatPlayerInfo Player;  // whom it is about, for `SystemPlayerLine`; invalid for other lines of the client
    std::string Body;       // for labels: masked, cut, clean of mark-up
    std::string UnsanitaryBody;
    int Attributes = 0;
    std::string BattleId;  // of a shared replay; empty when it can't be shown
    std::string To;        // the receiver of a whisper of the player
private:
    bool mIsValid = false;
};

}  // namespace qd
