#include "Game/UIControllers/People/MessagesPage.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ColorNamed.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

DESCRIBE(MessageRow)
DESCRIBE(MessagesConversation)

// ---- One message ----

void MessageRow::Show(const PrivateMessage& message, Time time) {
    const std::tm date = OSTime::UnixTimeStampToDateTime(static_cast<double>(message.ReceivedTime / 1000)),
                  now = OSTime::CurrentLocalTime();
    const bool isToday = date.tm_yday == now.tm_yday && date.tm_year == now.tm_year;
    mIsOwn = message.Sender == PrivateMessage::From::PLAYER;
    mIsOfGame = message.Sender == PrivateMessage::From::GAME;
    mHasTime = time != Time::HIDDEN && !mIsOfGame;
    mShown = message.Shown();
    mOther = message.HasTranslation() ? message.Body : std::string();
    m_Bubble->Object().Get<Sprite>()->SetName(mIsOwn ? "letter.own" : "letter");
    m_Bubble->Object().SetActive(!mIsOfGame);
    m_Text->SetColor(ColorNamed(mIsOfGame ? "textDim" : "text"));
    if (time == Time::NOT_YET) m_Time->SetText(Context::Root().Process("[/s.people_sending]"));
    else if (isToday) m_Time->SetText(OSTime::LocalTimeInHoursAndMinutes(date));
    else m_Time->SetText(OSTime::LocalTimeInDateAndHoursMinutes(date));
    m_Time->Object().SetActive(mHasTime);
    LayOut(mShown);
}

void MessageRow::OnTextClicked() {
    if (mOther.empty()) return;
    std::swap(mShown, mOther);
    LayOut(mShown);
}

void MessageRow::LayOut(std::string_view text) {
    constexpr float MOST = 0.9f;  // the width of the longest messages, as a fraction of the row's width
    constexpr int MARGIN = 18, LINE = 26, TIME = 22, GAP = 10;
    auto& row = *Object().Get<Widget>();
    const int most = ToInt(row.Width() * MOST);
    const int width = std::min(most, ToInt(m_Text->WidthOf(text)) + 2 * MARGIN + 2);
    m_Text->SetWidth(width - 2 * MARGIN);
    m_Text->SetText(text);
    m_Text->Process();
    const int height = std::max(m_Text->Height(), LINE) + 2 * MARGIN - 8;
    m_Bubble->SetSize(width, height);
    int left = mIsOwn ? row.Width() - width : 0;
    if (mIsOfGame) left = (row.Width() - width) / 2;
    const bool isBeside = m_Time->WidthOf(m_Time->ProcessedText()) <= static_cast<float>(left - GAP);
    row.SetHeight(height + (mHasTime && !isBeside ? TIME : 0));
    m_Bubble->Object().SetLocalPosition({left, 0, 0});
    m_Text->Object().SetLocalPosition({left + MARGIN, 4 - MARGIN, 0});
    m_Time->SetWidth(isBeside ? left - GAP : row.Width());
    m_Time->SetAlignment(mIsOwn ? TextAlignment::RIGHT : TextAlignment::LEFT);
    // the time is beside the text, or below it if there is too little room
    m_Time->Object().SetLocalPosition({0, isBeside ? TIME - height : -2 - height, 0});
}

// ---- The selected conversation ----

void MessagesConversation::OnItemSelected(const Value& item, std::string_view path) {
    if (mConversation) mConversation->OnChanged.Remove<&MessagesConversation::ResponseOnChanged>(this);
    DetailPane::OnItemSelected(item, path);
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    mConversation = messages ? messages->FindObj<PrivateConversation>(ChosenId()) : nullptr;
    mIsStale = true;
    mDraft->Show(mConversation ? mConversation->Id() : "");
    if (!mConversation) return;
    // If a new conversation is still being created, it won't be selected once it appears. The player has selected this
    // one instead.
    if (mIsBeginning) Context::Root().SetItem("dialog.messaging.wanted", "");
    mConversation->OnChanged.Add<&MessagesConversation::ResponseOnChanged>(this);
    m_Waiting->Ask(Call::Make<&MessagesConversation::Request>(this));
}

void MessagesConversation::Request() {
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    if (messages && mConversation) messages->ConversationShow(*mConversation);
}

// Selects the conversation with the player in "dialog.messaging.wanted". Returns false if it isn't in the list yet.
bool MessagesConversation::ChooseWanted() {
    const std::string wanted = Context::Root().GetValueOrElse("dialog.messaging.wanted", "");
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    const Ref<PrivateConversation> conversation = messages && !wanted.empty() ? messages->FindByPlayer(wanted)
                                                                              : nullptr;
    if (conversation && m_List->Choose(conversation->Path())) Context::Root().SetItem("dialog.messaging.wanted", "");
    return conversation != nullptr;
}

void MessagesConversation::OnListChanged(DynamicZelTableComponent& list) {
    if (ChooseWanted() || IsBeginning()) return;
    // clears the page if the selected conversation has been removed
    if (!ChosenPath().empty() && !Context::Root().Exists(ChosenPath())) OnItemSelected({}, {});
    DetailPane::OnListChanged(list);
}

void MessagesConversation::OnCreated() {
    for (const char* name : {"knocks", "kept", "hasText", "waits"})
        Context::Root().SetItem("dialog.messaging." + std::string(name), 0);
    mDraft->Begin(*m_Input);
    DetailPane::OnCreated();
    if (const Ref<PrivateMessagingController> messages = doors::RootView::Messages()) {
        messages->GetDrafts().OnReturned.Add<&DraftField::ShowAgain>(mDraft.Get());
        messages->GetDrafts().OnReturned.Add<&MessagesConversation::ResponseOnChanged>(this);
    }
}

bool MessagesConversation::IsBeginning() {
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    return messages && messages->IsBeginning(Context::Root().GetValueOrElse("dialog.messaging.wanted", ""));
}

// While the server creates a new conversation, no conversation is selected. Otherwise the player might type the new
// message into an old one.
void MessagesConversation::FollowBeginning() {
    if (std::exchange(mIsBeginning, IsBeginning()) == mIsBeginning) return;
    Context::Root().SetItem("dialog.messaging.knocks", mIsBeginning && m_List->GetNumItems() > 0 ? 1 : 0);
    m_List->SetNoItemString(mIsBeginning ? "[/s.people_knocking]" : "[/s.people_no_messages]");
    if (mIsBeginning) m_List->OnItemClicked({}, {});
    else OnListChanged(*m_List);
}

void MessagesConversation::OnEnabled() {
    mIsStale = true;
    m_ScrollView->SetStart({0, 0});  // begins at the lower end, where the newest message is
    if (const Ref<PrivateMessagingController> messages = doors::RootView::Messages()) messages->RequestLastMessages();
}

bool MessagesConversation::IsOver() const {
    return mConversation && !mConversation->IsDisposed()
        && mConversation->OtherPlayer().State < ConversationPlayInfo::PENDING;
}

void MessagesConversation::OnFrame() {
    // Another dialog may have asked for a conversation. There is no event for this, so it is checked in each frame.
    (void)ChooseWanted();
    FollowBeginning();
    // If the other player leaves the conversation while this player is typing, the typed text stays visible.
    const bool isKept = IsOver() && !m_Input->GetValue().empty();
    if (std::exchange(mIsKept, isKept) != isKept) Context::Root().SetItem("dialog.messaging.kept", isKept ? 1 : 0);
    const bool hasText = !Trimmed(m_Input->GetValue()).empty();
    if (std::exchange(mHasText, hasText) != hasText)
        Context::Root().SetItem("dialog.messaging.hasText", hasText ? 1 : 0);
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    const bool waits = messages && mConversation && messages->IsAwaited(mConversation->Id());
    if (std::exchange(mWaits, waits) != waits) Context::Root().SetItem("dialog.messaging.waits", waits ? 1 : 0);
    // the view itself is wider than its visible area, so this uses the width of its parent
    const int width = m_ScrollView->Object().Parent()->Get<Widget>()->Width();
    if (std::exchange(mWidth, width) != width) mIsStale = true;
    if (std::exchange(mIsStale, false)) ShowMessages();
}

std::vector<PrivateMessage> MessagesConversation::Sent() const {
    std::vector<PrivateMessage> sent;
    if (const Ref<PrivateMessagingController> messages = doors::RootView::Messages())
        for (const std::string& text : messages->GetDrafts().Sent(mConversation->Id()))
            sent.push_back({.Id = {},
                .Body = StringUtil::SanitiseUserStringForDisplay(text),
                .ReceivedTime = OSTime::GetUTCTimeMilli(),
                .Sender = PrivateMessage::From::PLAYER});
    return sent;
}

void MessagesConversation::ShowMessages() {
    constexpr int64_t TOGETHER = 300'000;
    const Template* template_ = m_RowTemplate.Get();
    {
        RowRecycler rows(*m_Rows, template_);
        if (!mConversation || mConversation->IsDisposed() || !template_) return;
        const std::vector<PrivateMessage>& messages = mConversation->Messages();
        if (!messages.empty() || mConversation->Node().GetValueOrElse("count", 0) == 0) m_Waiting->Finish();
        for (size_t i = 0; i < messages.size(); ++i) {
            const bool isLast = i + 1 == messages.size() || messages[i + 1].Sender == PrivateMessage::From::GAME
                || messages[i + 1].ReceivedTime - messages[i].ReceivedTime > TOGETHER;
            SceneObject& row = rows.Next();
            row.Get<Widget>()->SetWidth(mWidth);
            row.Get<MessageRow>()->Show(messages[i], isLast ? MessageRow::Time::SHOWN : MessageRow::Time::HIDDEN);
        }
        for (const PrivateMessage& message : Sent()) {
            SceneObject& row = rows.Next();
            row.Get<Widget>()->SetWidth(mWidth);
            row.Get<MessageRow>()->Show(message, MessageRow::Time::NOT_YET);
        }
    }
    m_ScrollView->ResetPosition();
    mConversation->SetMessagesAsRead();
}

// ---- Writing and leaving ----

void MessagesConversation::OnSendClick() {
    const std::string text(Trimmed(m_Input->GetValue()));
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    if (text.empty() || !mConversation || !messages || IsOver()) return;
    m_Input->SetValue("");
    messages->SendMessage(*mConversation, text);
    mIsStale = true;
}

void MessagesConversation::OnAcceptClick() { mConversation->Accept(); }

void MessagesConversation::OnDeleteClick() {
    NoteOrder();
    const bool isNew = mConversation->IsPending();
    doors::Popups::Ask(
        {.Tag = "deleteconvconfm",
            .Title = "[/s.dialog_nesmiss_title]",
            .Message = isNew ? "[/s.dialog_reject_user]" : "[/s.dialog_delete_conversation]",
            .Buttons = {{isNew ? "[/s.people_refuse]" : "[/s.people_delete]", "yes", ButtonType::Red}, popups::CANCEL}},
        Call::Make<&PrivateConversation::Delete>(mConversation.Get()));
}

void MessagesConversation::OnBlockClick() {
    NoteOrder();
    doors::Popups::Ask({.Tag = "deleteconvconfm",
                           .Title = "[/s.people_block]",
                           .Message = "[/s.dialog_block_user]",
                           .Buttons = {{"[/s.people_block]", "yes", ButtonType::Red}, popups::CANCEL},
                           .ContextPath = ChosenPath()},
        Call::Make<&PrivateConversation::Block>(mConversation.Get()));
}

void MessagesConversation::OnProfileClick() { OpenDialog<PlayerInfoInitData>(mConversation->OtherPlayer().Id); }

}  // namespace qd
