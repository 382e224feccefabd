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

static void Fill(Telling& told, const NoticeRow& row) {
    const auto is = [&](NoticeRow::Ways way) { return (row.Way & way) != 0; };
    told.FeedType = row.Feed.Type;
    told.Feed = row.Feed.Text;
    told.IsUrgent = is(NoticeRow::URGENT);
    told.Notice = {.NoteType = std::string(row.Notice.Type),
        .ScriptId = std::string(row.Notice.ScriptId),
        .Message = std::string(row.Notice.Upper),
        .MessageTarget = std::string(row.Notice.Lower),
        .Priority = row.Priority,
        .GameModes = std::string(row.GameModes),
        .AutoDismiss = !is(NoticeRow::STAYS),
        .AlwaysShows = is(NoticeRow::ALWAYS_SHOWS),
        .CanDuplicate = is(NoticeRow::DUPLICATES),
        .TimeStamp = HUDNotificationManager::SecondsAt(told.Said.Time)};
    told.Sound = row.Sound;
    if (is(NoticeRow::WITH_ID)) told.Notice.ScriptId += told.Said.What();
}

// If a message can't be read, it is skipped.
void StoredNotices::CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory) {
    const std::string_view code = event.size() > 2 ? event[2] : "";
    try {
        const Ref<BaseFeedController> feed = FindInBase<BaseFeedController>();
        const StoredNotice said(persistent, event, feed ? feed->LastReadTime : 0);
        const NoticeRow* row = NoticeList::Find(code);
        if (!row) return;
        Telling told(said);
        Fill(told, *row);
        if (!row->Prepare(told)) return;
        if (!told.Notice.OnClick && row->Click) told.Notice.OnClick = row->Click(told);
        Tell(told, isHistory);
    } catch (const std::exception& problem) {
        log.Warn("A notice can't be read: ", code, ", ", problem.what());
    }
}

static std::string IdOf(const StoredNotice& said) {
    return fmt::format(
        "{} {} {} {} {}", Config::Inst().USER_ID, said.Time, said.Subject(), said.Code(), said.WordOr(3, ""));
}

Ref<HUDNotificationItem> StoredNotices::Show(const NoticeInit& notice, const std::string& id) {
    std::erase_if(mShown, [](const auto& each) { return each.second->HasBeenRead; });
    Ref<HUDNotificationItem> shown = HUDNotificationManager::Tell(notice);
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

void StoredNotices::Tell(Telling& told, bool isHistory) {
    constexpr int64_t LONGEST_ATTACK = 600'000;
    const StoredNotice& said = told.Said;
    NoticeInit& notice = told.Notice;
    for (std::string* text : {&notice.Message, &notice.MessageTarget, &told.Feed}) *text = told.Expand(*text);
    FeedManager* feed = FeedManager::Current();
    if (feed && said.IsInFeed && !told.Feed.empty())
        feed->AddFeedData({.FeedType = told.FeedType,
                              .Message = told.Feed,
                              .TimeStamp = said.Time,
                              .OnClick = told.OnFeedClick ? told.OnFeedClick : notice.OnClick,
                              .ContextString = told.ContextString,
                              .Source = std::string(said.Source),
                              .Picture = notice.Picture,
                              .Person = notice.Person},
            told.Duplicates);

    // whether the player has read it in an earlier session
    const bool wasRead = !said.IsNew && notice.Priority != NoticeInit::ALARM;
    const bool isOver = isHistory && !told.Box && (wasRead || Clock::UnixMilliseconds() - said.Time > LONGEST_ATTACK);
    // after a lost connection, an attack that was announced before may still go on
    const bool isUrgent = told.IsUrgent && !isOver;
    const std::string id = IdOf(said);
    const auto unread = isHistory && !told.IsUrgent ? sUnread.find(id) : sUnread.end();
    const bool isUnread = unread != sUnread.end(), wasShown = isUnread && unread->second;
    if (isUnread) sUnread.erase(unread);
    if (!notice.NoteType.empty() && (isUrgent || said.ShowsNotice() || isUnread)) {
        const bool isAway = isHistory && (said.IsNew || isUnread) && !told.Box;
        const Ref<HUDNotificationItem> shown = isAway ? nullptr : Show(notice, id);
        if (isAway) mAway.push_back({notice, told.Pieces, told.IsBad, id, wasShown});
        if (shown && told.Box) told.Box->AddNotification(*shown, isHistory);
        if (shown && !isHistory && !told.Sound.empty()) AudioEngine::PlayBank(told.Sound);
    }
    if (said.IsNew && told.Then) told.Then->Process(!isHistory);
    if (told.SplashCount > 0 && !isHistory) ShowRewards(notice.Message, {{told.Type, told.SplashCount}});
}

static bool IsPlayerFree() {
    return doors::RootView::CurrentViewType() == ViewType::Base && !doors::Hud::IsLoadingScreenActive()
        && !doors::RootView::BaseInCombat() && doors::RootView::TutorialState() == TutorialStateType::Inactive
        && !doors::RootView::RanScriptWithin(0) && !UIManager::Inst().IsFullScreenDialogOpen();
}

static void ShowAwayNews(AwaySummaryInitData& news) { UIManager::Inst().QueueDialog(Ref(&news)); }

void StoredNotices::Update(float) {
    if (mAway.empty() || !TimeManager::TimeFifthSecondPassed || !IsPlayerFree()) return;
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
