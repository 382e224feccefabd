#include "Game/UIControllers/Chat/ChatColumn.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(ChatColumn)

void ChatColumn::OnEnabled() {
    if (ChatChannels* chat = ChatChannels::Current()) {
        chat->OnLinesChanged.Add<&ChatColumn::ResponseOnLines>(this);
        chat->OnTabSelected.Add<&ChatColumn::GoToNewest>(this);
    }
    doors::Chat::OnIgnoredChanged.Add<&ChatColumn::ResponseOnRelation>(this);
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->OnPlayerChanged.Add<&ChatColumn::ResponseOnRelation>(this);
    GoToNewest();
}

void ChatColumn::ResponseOnLines(ChatChannelType channel) {
    const ChatChannels* chat = ChatChannels::Current();
    if (chat && chat->CurrentTab().Channel() == channel) MarkChanged();
}

void ChatColumn::ResponseOnRelation() {
    for (const WeakRef<ChatRow>& row : mRows) row->Refresh();
}

int ChatColumn::Width() const { return ToInt(m_View->GetPanel()->ClipSize().x - m_Margin.x - m_Margin.y); }

void ChatColumn::OnLateFrame() {
    constexpr float AT_END = 0.99f;
    const bool isResized = std::exchange(mWidth, Width()) != mWidth;
    if ((!std::exchange(mIsChanged, false) && !isResized) || !ChatChannels::Current()) return;
    m_Rows->SetLocalPosition({m_Margin.x - m_View->GetPanel()->ClipSize().x / 2, m_Rows->LocalPosition().y, 0});
    const bool follows = std::exchange(mGoesToNewest, false) || !m_View->NeedsToScroll()
        || m_View->Position().y >= AT_END;
    Fill();
    LayOut();
    if (follows) m_View->ResetPosition();
    else m_View->UpdateScrollBars();
}

void ChatColumn::Fill() {
    const std::vector<Ref<ChatLine>>& lines = ChatChannels::Current()->CurrentTab().Lines();
    DropRowsBefore(lines.empty() ? nullptr : lines[0].Get());
    ChatRowOptions options{.Channel = ChatChannels::Current()->CurrentTab().Channel(), .Width = mWidth};
    for (size_t i = 0; i < lines.size(); ++i) {
        options.HasHeading = i == 0 || !lines[i]->IsContinuation;
        options.IsBlockTranslated = lines[i]->Shown().IsTranslation();
        for (size_t next = i + 1; options.HasHeading && next < lines.size() && lines[next]->IsContinuation; ++next)
            options.IsBlockTranslated |= lines[next]->Shown().IsTranslation();
        (i < mRows.size() ? *mRows[i] : NextRow()).Show(*lines[i], options);
    }
}

// The chat has deleted its oldest lines. `first` is the oldest one that is left.
void ChatColumn::DropRowsBefore(const ChatLine* first) {
    const auto kept = std::ranges::find_if(mRows, [&](const WeakRef<ChatRow>& row) { return row->Line() == first; });
    for (auto row = mRows.begin(); row != kept; ++row) {
        (*row)->Clear();
        (*row)->Object().SetActive(false);
        mSpare.push_back(*row);
    }
    mRows.erase(mRows.begin(), kept);
}

ChatRow& ChatColumn::NextRow() {
    if (mSpare.empty()) {
        mSpare.emplace_back(AddChild(*m_Rows, *m_RowTemplate.Get()).Get<ChatRow>());
        mSpare.back()->OnSwitched.Add<&ChatColumn::MarkChanged>(this);
    }
    mRows.push_back(mSpare.back());
    mSpare.pop_back();
    mRows.back()->Object().SetActive(true);
    return *mRows.back();
}

// Places all rows. The row that was the newest at the last call stays where it is, so the text that the player is
// reading doesn't move.
void ChatColumn::LayOut() {
    float height = 0, toLast = 0;
    for (size_t i = 0; i < mRows.size(); ++i) {
        height += mRows[i]->Height() + (i ? mRows[i]->GapAbove() : 0);
        if (mRows[i].Get() == mLast.Get()) toLast = height;
    }
    float y = mEnd + toLast;
    for (size_t i = 0; i < mRows.size(); ++i) {
        if (i) y -= mRows[i]->GapAbove();
        mRows[i]->Object().SetLocalPosition({0, y, 0});
        y -= mRows[i]->Height();
    }
    mLast = mRows.empty() ? nullptr : mRows.back().Get();
    mEnd = y;
    const float room = m_View->GetPanel()->ClipSize().y - height;
    if (m_Character) m_Character->Object().SetActive(room >= static_cast<float>(m_Character->Height()));
    if (m_Advice) m_Advice->SetActive(ChatChannels::Current()->CurrentTab().ChannelInfo().IsValid());
}

}  // namespace qd
