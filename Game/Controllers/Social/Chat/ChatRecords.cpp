#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Text/DisplayCodes.h"
#include "Platform/Text/Regex.h"

namespace qd {

// ---- Channels ----

ChatChannelInfo::ChatChannelInfo(std::string_view text) : Channel(ChatChannelType::None) {
    const size_t end = text.find('_');
    if (end == text.npos) return;
    const std::string_view category = text.substr(0, end), id = text.substr(end + 1);
    constexpr int FIRST_MAP = 100;
    int map = 0;
    if (category == "grp") Channel = ChatChannelType::Group;
    else if (category == "aln") Channel = ChatChannelType::Alliance;
    else if (category == "map" && FromText(id, map) && map >= FIRST_MAP)
        Channel = MetaUtils::IsSectorMap(map) ? ChatChannelType::Sector : ChatChannelType::Planet;
    else return;
    ChId = text;
    Id = id;
}

// ---- Players ----

ChatPlayerInfo::ChatPlayerInfo(std::string_view text) {
    const std::vector<std::string_view> fields = Split(text, ':');
    if (fields.size() < 2 || fields[0].empty()) return;
    PlayerInfo = text;
    Id = fields[0];
    Name = StringUtil::SanitiseUserStringForDisplay(StringUtil::FormatPlayerName(fields[1]));
    const bool hasRank = fields.size() > 3;
    if (hasRank) VIPRank = fields[2];
    AllianceTag = "0";
    if (fields.size() > 2) AllianceTag = StringUtil::SanitiseUserStringForDisplay(fields[hasRank ? 3 : 2]);
}

bool ChatPlayerInfo::IsLocalPlayer() const { return Id == Config::Inst().USER_ID; }

std::string ChatPlayerInfo::FullName() const {
    return (IsAllianceTagValid() ? "&#91;" + AllianceTag + "&#93;" : "") + TaglessName();
}

std::string ChatPlayerInfo::TaglessName() const { return Name + "-" + Id; }

// ---- Places ----

std::optional<ChatCoordinates> FindChatCoordinates(std::string_view text) {
    // The number of a map and two coordinates, without zeros in front. A number such as "100,000,000" isn't a place.
    static const Regex PLACE(R"((\d{3,}),(0|[1-9]\d{0,3}),(0|[1-9]\d{0,3})(?!\d))");
    Regex::Match match;
    ChatCoordinates place;
    if (!PLACE.Find(text, match) || !FromText(match[1], place.MapId) || !FromText(match[2], place.X)
        || !FromText(match[3], place.Y))
        return {};
    place.Text = match[0];
    return place;
}

// ---- Messages ----

std::string ChatMessageInfo::Cut(std::string_view text) {
    const std::string_view cut = Utf16Prefix(text, MAX_CHARACTERS);
    const size_t code = cut.rfind('&');
    for (const auto& [letter, shown] : DISPLAY_CODES)
        if (code != cut.npos && text.substr(code).starts_with(shown) && code + shown.size() > cut.size())
            return std::string(cut.substr(0, code));
    return std::string(cut);
}

// Reads the attributes of a message: a number, or names such as "Private, Announcement".
static int ReadAttributes(std::string_view text) {
    int attributes = 0;
    if (FromText(text, attributes)) return attributes;
    for (std::string_view name : Split(text, ',')) {
        ChatMessageAttribute attribute;
        while (name.starts_with(' ')) name.remove_prefix(1);
        if (!FromText(name, attribute)) throw BadLine("unknown attributes of a message: " + std::string(text));
        attributes |= static_cast<int>(attribute);
    }
    return attributes;
}

ChatMessageInfo::ChatMessageInfo(std::string_view channelId, std::string_view text) : ChannelId(channelId) {
    constexpr size_t FIELDS = 6;
    const std::vector<std::string_view> fields = Split(text, '@');
    if (fields.size() < FIELDS) return;
    MessageId = fields[0];
    Player = ChatPlayerInfo(fields[1]);
    SourceLanguage = fields[3];
    TargetLanguage = fields[4];
    const size_t time = fields[2].find(':');
    const bool hasTime = time != std::string_view::npos && time > 0;
    Attributes = hasTime ? ReadAttributes(fields[2].substr(0, time)) : static_cast<int>(ChatMessageAttribute::Private);
    if (hasTime) TimeStamp = fields[2].substr(time + 1);
    // The message's text is the last field. It may itself contain the separator of the fields, so everything from this
    // field on belongs to it.
    SetNewBody(text.substr(static_cast<size_t>(fields[FIELDS - 1].data() - text.data())));
    mIsValid = Player.IsValid();
}

ChatMessageInfo::ChatMessageInfo(ChatMessageType type, std::string_view text, ChatPlayerInfo player)
    : MessageType(type), TimeStamp(), Player(std::move(player)), Body(text), UnsanitaryBody(text), mIsValid(true) {}

void ChatMessageInfo::SetNewBody(std::string_view text) {
    UnsanitaryBody = text;
    Body = Cut(StringUtil::SanitiseUserStringForDisplay(text));
}

bool ChatMessageInfo::ShouldGroup() const {
    return MessageType == ChatMessageType::Chat || MessageType == ChatMessageType::Macro
        || MessageType == ChatMessageType::BattleReplay;
}

}  // namespace qd
