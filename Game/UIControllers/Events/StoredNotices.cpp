#include "Game/UIControllers/Events/StoredNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseFeedController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"

namespace qd {

StoredNotices::StoredNotices() {
    doors::RootView::OnPersistentNotification.Add<&StoredNotices::CreatePersistentNotification>(this);
}

static void Fill(NoticeContent& content, const NoticeKind& row) {
    const auto is = [&](NoticeKind::Option option) { return (row.Options & option) != 0; };
    content.FeedType = row.Feed.Type;
    content.Feed = row.Feed.Text;
    content.IsUrgent = is(NoticeKind::URGENT);
    content.Notice = {.NoteType = std::string(row.Notice.Type),
        .ScriptId = std::string(row.Notice.ScriptId),
        .Message = std::string(row.Notice.Upper),
        .MessageTarget = std::string(row.Notice.Lower),
        .Priority = row.Priority,
        .GameModes = std::string(row.GameModes),
        .AutoDismiss = !is(NoticeKind::STAYS),
        .AlwaysShows = is(NoticeKind::ALWAYS_SHOWS),
        .CanDuplicate = is(NoticeKind::DUPLICATES),
        .TimeStamp = HUDNotificationManager::ToTimeStamp(content.Stored.Time)};
    content.Sound = row.Sound;
    if (is(NoticeKind::WITH_ID)) content.Notice.ScriptId += content.Stored.About();
}

// Skips a message that can't be read.
void StoredNotices::CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory) {
    const std::string_view code = event.size() > 2 ? event[2] : "";
    try {
        const Ref<BaseFeedController> feed = FindInBase<BaseFeedController>();
        const StoredNotice stored(persistent, event, feed ? feed->LastReadTime : 0);
        const NoticeKind* row = NoticeKinds::Find(code);
        if (!row) return;
        NoticeContent content(stored);
        Fill(content, *row);
        if (!row->Prepare(content)) return;
        if (!content.Notice.OnClick && row->Click) content.Notice.OnClick = row->Click(content);
        ShowNotice(content, isHistory);
    } catch (const std::exception& problem) {
        log.Warn("A notice can't be read: ", code, ", ", problem.what());
    }
}

static std::string IdOf(const StoredNotice& stored) {
    return fmt::format(
        "{} {} {} {} {}", Config::Inst().USER_ID, stored.Time, stored.Subject(), stored.Code(), stored.WordOr(3, ""));
}

Ref<HUDNotificationItem> StoredNotices::Show(const NoticeInit& notice, const std::string& id) {
    std::erase_if(mShown, [](const auto& each) { return each.second->HasBeenRead; });
    Ref<HUDNotificationItem> shown = HUDNotificationManager::Notify(notice);
    if (shown) mShown[id] = shown;
    return shown;
}

void StoredNotices::Dispose() {
    if (mPage && !mPage->WasRead) mAway.insert(mAway.end(), mPage->News.begin(), mPage->News.end());
    for (const AwayNews& one : std::exchange(mAway, {})) sUnread[one.Id] = one.WasShown;
    for (const auto& [id, row] : std::exchange(mShown, {}))
        if (!row->HasBeenRead) sUnread[id] = true;
    mPage = nullptr;
    Disposable::Dispose();
}

void StoredNotices::ShowNotice(NoticeContent& content, bool isHistory) {
    constexpr int64_t LONGEST_ATTACK = 600'000;
    const StoredNotice& stored = content.Stored;
    NoticeInit& notice = content.Notice;
    for (std::string* text : {&notice.Message, &notice.MessageTarget, &content.Feed}) *text = content.Expand(*text);
    FeedManager* feed = FeedManager::Current();
    if (feed && stored.IsInFeed && !content.Feed.empty())
        feed->AddFeedData({.FeedType = content.FeedType,
                              .Message = content.Feed,
                              .TimeStamp = stored.Time,
                              .OnClick = content.OnFeedClick ? content.OnFeedClick : notice.OnClick,
                              .ContextString = content.ContextString,
                              .Source = std::string(stored.Source),
                              .Picture = notice.Picture,
                              .Person = notice.Person},
            content.Duplicates);

    // whether the player has read the message in an earlier session
    const bool wasRead = !stored.IsNew && notice.Priority != NoticeInit::ALARM;
    const bool isOver = isHistory && !content.Box
        && (wasRead || Clock::UnixMilliseconds() - stored.Time > LONGEST_ATTACK);
    // an attack that is still going on is announced again after a lost connection
    const bool isUrgent = content.IsUrgent && !isOver;
    const std::string id = IdOf(stored);
    const auto unread = isHistory && !content.IsUrgent ? sUnread.find(id) : sUnread.end();
    const bool isUnread = unread != sUnread.end(), wasShown = isUnread && unread->second;
    if (isUnread) sUnread.erase(unread);
    if (!notice.NoteType.empty() && (isUrgent || stored.ShowsNotice() || isUnread)) {
        const bool isAway = isHistory && (stored.IsNew || isUnread) && !content.Box;
        const Ref<HUDNotificationItem> shown = isAway ? nullptr : Show(notice, id);
        if (isAway) mAway.push_back({notice, content.SummaryCount, content.IsBad, id, wasShown});
        if (shown && content.Box) content.Box->AddNotification(*shown, isHistory);
        if (shown && !isHistory && !content.Sound.empty()) AudioEngine::PlayBank(content.Sound);
    }
    if (stored.IsNew && content.OnFirstShown) content.OnFirstShown->Process(!isHistory);
    if (content.RewardCount > 0 && !isHistory) ShowRewards(notice.Message, {{content.Type, content.RewardCount}});
}

static bool CanInterruptPlayer() {
    return doors::RootView::CurrentViewType() == ViewType::Base && !doors::Hud::IsLoadingScreenActive()
        && !doors::RootView::BaseInCombat() && doors::RootView::TutorialState() == TutorialStateType::Inactive
        && !doors::RootView::RanScriptWithin(0) && !UIManager::Inst().IsFullScreenDialogOpen();
}

static void ShowAwayNews(AwaySummaryInitData& news) { UIManager::Inst().QueueDialog(Ref(&news)); }

void StoredNotices::Update(float) {
    if (mAway.empty() || !TimeManager::TimeFifthSecondPassed || !CanInterruptPlayer()) return;
    std::vector<AwayNews> news = std::exchange(mAway, {});
    const auto rows = std::ranges::stable_partition(news, [](const AwayNews& one) { return !one.WasShown; });
    if (news.size() - rows.size() > MOST_SINGLE_NEWS) {
        mPage = New<AwaySummaryInitData>(std::vector(news.begin(), rows.begin()));
        news.erase(news.begin(), rows.begin());
        DialogScheduler::Schedule({.Id = "away",
            .What = DialogScheduler::Kind::NEWS,
            .Open = Call::Make<&ShowAwayNews>(nullptr, mPage),
            .Notice = "[/s.away_title]"});
    }
    for (const AwayNews& one : news) Show(one.Said, one.Id);
}

}  // namespace qd
