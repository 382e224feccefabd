#include "Game/Controllers/Social/Chat/ChatTab.h"
#include "Lib/Core/Config.h"

namespace qd {

void ChatLine::Take(ChatMessageInfo message) {
    const std::string language = message.SourceLanguage;
    (message.IsTranslation() ? mTranslated : mWritten) = std::move(message);
    mShowsTranslation = mTranslated && (!mWritten || Config::Inst().ShouldTranslateLanguage(language));
}

bool ChatLine::IsSameMessage(const ChatMessageInfo& message) const {
    const std::optional<ChatMessageInfo>& half = message.IsTranslation() ? mTranslated : mWritten;
    return half && half->MessageId == message.MessageId && half->UnsanitaryBody == message.UnsanitaryBody;
}

void ChatLine::SwitchLanguage() {
    if (HasBoth()) mShowsTranslation = !mShowsTranslation;
}

void ChatTab::OnJoinChannel(ChatChannelInfo info) {
    mChannelInfo = std::move(info);
    mDraftId = mChannelInfo.ChId;
    Clear();
}

void ChatTab::OnLeaveChannel() {
    mChannelInfo = {};
    if (mChannel == ChatChannelType::Group) Clear();
}

bool ChatTab::IsContinuation(const ChatMessageInfo& message) const {
    constexpr size_t MOST_LINES = 5, MOST_CHARACTERS = 120;
    const auto isPlain = [](const ChatMessageInfo& each) {
        return each.ShouldGroup() && !each.Has(ChatMessageAttribute::Announcement);
    };
    if (!isPlain(message)) return false;
    size_t characters = Utf16Length(message.Body);
    for (size_t i = mLines.size(), lines = 1; i-- > 0 && lines < MOST_LINES; ++lines) {
        const ChatMessageInfo& before = mLines[i]->Shown();
        if (!isPlain(before) || before.Player.Id != message.Player.Id || before.Attributes != message.Attributes
            || before.To != message.To)
            return false;
        characters += Utf16Length(before.Body);
        if (characters > MOST_CHARACTERS) return false;
        if (!mLines[i]->IsContinuation) return true;
    }
    return false;
}

// Announcements may have no id.
static bool HasId(const ChatMessageInfo& message) { return !message.MessageId.empty() && message.MessageId != "0"; }

bool ChatTab::HasMessage(const ChatMessageInfo& message) const {
    return HasId(message)
        && std::ranges::any_of(mLines, [&](const Ref<ChatLine>& line) { return line->IsSameMessage(message); });
}

ChatLine& ChatTab::AddMessage(ChatMessageInfo message) {
    if (message.MessageType == ChatMessageType::Chat && HasId(message))
        for (const Ref<ChatLine>& line : mLines)
            if (line->Shown().MessageId == message.MessageId) return line->Take(std::move(message)), *line;
    const bool isContinuation = IsContinuation(message);
    mLines.push_back(New<ChatLine>(std::move(message)));
    mLines.back()->IsContinuation = isContinuation;
    Trim();
    return *mLines.back();
}

void ChatTab::Trim() {
    size_t characters = 0, kept = 0;
    while (kept < std::min(mLines.size(), MAX_MESSAGES)) {
        characters += Utf16Length(mLines[mLines.size() - 1 - kept]->Shown().Body);
        if (characters > MAX_TOTAL_CHARACTERS) break;
        ++kept;
    }
    mLines.erase(mLines.begin(), mLines.end() - static_cast<std::ptrdiff_t>(kept));
}

const ChatPlayerInfo* ChatTab::FindPlayer(std::string_view id) const {
    for (size_t i = mLines.size(); i-- > 0;)
        if (const ChatPlayerInfo& player = mLines[i]->Shown().Player; player.IsValid() && player.Id == id)
            return &player;
    return nullptr;
}

}  // namespace qd
