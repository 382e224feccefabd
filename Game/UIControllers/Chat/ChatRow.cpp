#include "Game/UIControllers/Chat/ChatRow.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ColorNamed.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Text/Bidi.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(ChatRow)

// ---- The looks of the kinds of messages ----

namespace {
struct ChatRowKind {
    ChatMessageType Type;
    std::string_view Style, Color;
    bool FindsPlace = false, HasName = false, HasWatch = false, HasIgnore = false;
};
constexpr ChatRowKind CHAT_ROW_KINDS[] = {
    {ChatMessageType::Chat, "body", "text", true, true},
    {ChatMessageType::Macro, "body", "text", true, true},
    {ChatMessageType::BattleReplay, "body", "text", true, true, true},
    {ChatMessageType::SystemInfo, "small", "textFaint"},
    {ChatMessageType::SystemError, "small", "badLight"},
    {ChatMessageType::SystemPlayerLine, "small", "textDim", false, false, false, true},
};

// A colour as labels expect it, such as "4FD2FF".
std::string CodeOf(std::string_view color) { return ToText(Color32(ColorNamed(color))).substr(1, 6); }

const ChatRowKind& KindOfRow(const ChatMessageInfo& message) {
    return *std::ranges::find(CHAT_ROW_KINDS, message.MessageType, &ChatRowKind::Type);
}

std::string_view NameColor(const ChatPlayerInfo& player, ChatChannelType channel) {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    if (player.IsLocalPlayer()) return "ownName";
    if (relations && relations->IsFoe(player.Id)) return "enemyName";
    if (channel == ChatChannelType::Alliance || (relations && relations->IsFriend(player.Id))) return "allyName";
    return "text";
}

std::optional<ChatCoordinates> PlaceIn(const ChatMessageInfo& message) {
    const std::optional<ChatCoordinates> place = KindOfRow(message).FindsPlace ? FindChatCoordinates(message.Body)
                                                                               : std::nullopt;
    return place && doors::Maps::IsValidMetaMapId(place->MapId) ? place : std::nullopt;
}

void ShowPart(const WeakRef<SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}
}  // namespace

std::string ColouredName(const ChatPlayerInfo& player, ChatChannelType channel) {
    return "[b][" + CodeOf(NameColor(player, channel)) + "]" + BidiIsolated(player.Name) + "[-][/b]";
}

std::string BodyWithPlace(const ChatMessageInfo& message) {
    std::string body = message.Body;
    const std::optional<ChatCoordinates> place = PlaceIn(message);
    const std::string name = place ? MapNames::PlaceOf(place->Text) : "";
    if (!name.empty())
        body.replace(static_cast<size_t>(place->Text.data() - message.Body.data()), place->Text.size(), name);
    return body;
}

// ---- Showing a line ----

void ChatRow::Show(ChatLine& line, const ChatRowOptions& options) {
    const ChatMessageInfo* shown = &line.Shown();
    if (mLine.Get() == &line && mShown == shown && mOptions == options) return;
    mLine = &line;
    mShown = shown;
    mOptions = options;
    const ChatRowKind& kind = KindOfRow(Message());
    m_Body->SetStyle(kind.Style);
    m_Body->SetWidth(options.Width);
    m_Body->SetText(BodyText());
    m_Body->SetColor(ColorNamed(kind.Color) * (Message().IsTranslation() ? 0.8f : 1.0f));
    Refresh();
    LayOut();
}

// These spaces leave room for the picture of a pin before the name of a place. Lines don't break at them, so the pin
// and the name stay together.
static constexpr std::string_view ROOM_FOR_PIN = "\u00A0\u00A0\u00A0\u00A0";

std::string ChatRow::BodyText() {
    const ChatMessageInfo& message = Message();
    const bool isAnnouncement = message.Has(ChatMessageAttribute::Announcement);
    std::string text = isAnnouncement ? "[b]" : "";
    if (isAnnouncement && mOptions.Channel == ChatChannelType::Alliance)
        text += Context::Root().Process("[/s.chat_alliance_message_of_the_day]");
    mLink = PlaceIn(message);
    if (mLink) {
        const std::string_view body = message.Body;
        const auto from = static_cast<size_t>(mLink->Text.data() - body.data());
        text += body.substr(0, from);
        text += "[url=place][" + CodeOf("accent") + "][b]";
        mLinkAt = text.size();
        const std::string name = MapNames::PlaceOf(mLink->Text);
        (text += ROOM_FOR_PIN) += name.empty() ? std::string(mLink->Text) : BidiIsolated(name);
        text += "[/b][-][/url]";
        text += body.substr(from + mLink->Text.size());
    } else text += message.Body;
    return isAnnouncement ? text + "[/b]" : text;
}

void ChatRow::ShowHeading() {
    const ChatMessageInfo& message = Message();
    const bool isPrivate = message.Has(ChatMessageAttribute::Private),
               hasName = mOptions.HasHeading && KindOfRow(message).HasName
        && (isPrivate || !message.Has(ChatMessageAttribute::Announcement));
    m_Name->Object().SetActive(hasName);
    if (m_Band) m_Band->Object().SetActive(isPrivate);
    std::string name = hasName ? ColouredName(message.Player, mOptions.Channel) : "";
    if (hasName && isPrivate) {
        const std::string_view toOthers = message.To.empty() ? "[/s.chat_private]" : "[/s.chat_to]";
        name += " "
            + Context::Filled(
                message.Player.IsLocalPlayer() ? toOthers : "[/s.chat_to_you]", {BidiIsolated(message.To)});
    }
    m_Name->SetText(name);
    const bool hasRank = hasName && ShownVipRank(message.Player.VIPRank) > 0;
    ShowPart(m_VIP, hasRank);
    if (hasRank && m_VIPRank && m_VIP && m_VIP->Get<Widget>()) {
        constexpr int MARGIN = 6;
        m_VIPRank->SetText(Context::Root().Process("[/instances.base.VIP.table." + message.Player.VIPRank + ".name]"));
        m_VIP->Get<Widget>()->SetWidth(m_VIPRank->Width() + 2 * MARGIN);
    }
    ShowPart(m_Translated, hasName && mOptions.IsBlockTranslated);
    ShowPart(m_Watch, KindOfRow(message).HasWatch && !message.BattleId.empty());
    ShowPart(m_Pin, mLink.has_value());
}

void ChatRow::Refresh() {
    if (!mLine) return;
    ShowHeading();
    const bool canIgnore = KindOfRow(Message()).HasIgnore && !Message().Player.IsLocalPlayer();
    ShowPart(m_Ignore, canIgnore);
    if (canIgnore && m_IgnoreWord)
        m_IgnoreWord->SetText(Context::Root().Process(
            doors::Chat::IsIgnored(Message().Player.Id) ? "[/s.people_hear_again]" : "[/s.people_block]"));
}

void ChatRow::LayOut() {
    constexpr float NAME = 23, GAP = 8, BAND = 9;
    constexpr int BUTTON = 44;
    const auto place = [](SceneObject& object, float x, float y) { object.SetLocalPosition({x, y, 0}); };
    const bool hasName = m_Name->Object().IsActive();
    const WeakRef<SceneObject>& button = m_Watch && m_Watch->IsActive() ? m_Watch : m_Ignore;
    const bool hasButton = button && button->IsActive();
    float top = hasName ? NAME : 0;
    if (hasName && hasButton) top += GAP / 2;
    int room = mOptions.Width;  // how wide the name may be: the marks behind it need room, too
    for (const WeakRef<SceneObject>& mark : {m_VIP, m_Translated})
        if (mark && mark->IsActive() && mark->Get<Widget>()) room -= mark->Get<Widget>()->Width() + ToInt(GAP);
    m_Name->SetOverflow(TextOverflow::FREE);
    if (hasName && m_Name->Width() > room) {
        m_Name->SetOverflow(TextOverflow::SHRINK);
        m_Name->SetWidth(room);
    }
    float right = static_cast<float>(m_Name->Width()) + GAP;
    for (const WeakRef<SceneObject>& mark : {m_VIP, m_Translated}) {
        if (!mark || !mark->IsActive()) continue;
        place(*mark, right, -NAME / 2);
        right += mark->Get<Widget>() ? static_cast<float>(mark->Get<Widget>()->Width()) + GAP : 0;
    }
    const auto* area = hasButton ? button->Get<Widget>() : nullptr;
    const float beside = area ? static_cast<float>(area->Width()) + GAP + GAP / 2 : 0;
    m_Body->SetWidth(mOptions.Width - ToInt(beside));
    const auto text = static_cast<float>(m_Body->Height());
    const float body = hasButton ? std::max(text, static_cast<float>(BUTTON)) : text;
    place(m_Body->Object(), beside, -top - (body - text) / 2);
    if (hasButton) place(*button, 0, -top - body / 2);
    if (mLink && m_Pin) {
        const Vector2 at = m_Body->PositionOf(mLinkAt);
        const std::vector<Rect> room = m_Body->AreasOf(mLinkAt, mLinkAt + ROOM_FOR_PIN.size());
        const auto* pin = m_Pin->Get<Widget>();
        const bool isFromRight = pin && !room.empty() && room.front().x < at.x - 1;
        place(*m_Pin, beside + at.x - static_cast<float>(isFromRight ? pin->Width() : 0),
            -top - (body - text) / 2 + at.y);
    }
    mHeight = top + body;
    m_Root->SetSize(mOptions.Width, ToInt(mHeight));
    if (m_Band) m_Band->SetHeight(ToInt(mHeight + 2 * BAND));
}

// ---- Taps on a line ----

void ChatRow::OnNameClick() {
    if (!mLine || Message().Player.IsLocalPlayer()) return;
    OpenDialog<PlayerInfoInitData>(Message().Player.Id);
}

void ChatRow::OnBodyClick() {
    if (!mLine) return;
    if (!mLink || m_Body->SpanAt(Vector3(Pointer::Shared().WorldPosition(), 0)) != "place") {
        if (!mLine->HasBoth()) return;
        mLine->SwitchLanguage();
        return OnSwitched.Raise();
    }
    if (doors::Maps::IsValidMetaMapId(mLink->MapId))
        return doors::Maps::ShowClientCoords(mLink->MapId, Vector2(mLink->X, mLink->Y));
    doors::Popups::Add(
        {.Tag = "INVALID_SECTOR", .Title = "[/s.dialog_mr_title]", .Message = "[/s.chat_hyperlink_not_in_sector]"});
}

void ChatRow::OnTranslatedClick() { OpenDialog<ChatLanguagesInitData>(); }

void ChatRow::OnWatchClick() {
    if (!mLine || Message().BattleId.empty()) return;
    const std::string battle = Message().BattleId;
    doors::Chat::Close();
    doors::Views::RequestCombatReplayView(battle);
}

void ChatRow::OnIgnoreClick() {
    if (!mLine) return;
    const ChatPlayerInfo& player = Message().Player;
    if (doors::Chat::IsIgnored(player.Id)) return doors::Chat::SetIgnored(player.Id, false);
    doors::Chat::AskToIgnore(player.Id, player.Name);
}

}  // namespace qd
