#include "LocalServer/Social/Letters/MessagesToNewPlayers.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/Social/Letters/Conversations.h"
#include "LocalServer/Social/Letters/Friends.h"
#include "LocalServer/World/Record.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

void MessagesToNewPlayers::Load() {
    const Json letters = mCommunity.Read("Letters");
    mAnHour = letters.at("rules").at("anHour");
    mFirsts = ReadRecord<std::vector<Row>>(letters.at("firsts"));
    mLetters = ReadRecord<std::vector<Row>>(letters.at("letters"));
    for (const Json& row : letters.at("members")) mLetters.push_back(ReadRecord<Row>(row));
}

// ---- What has happened to a player ----

void MessagesToNewPlayers::NoteFirstTime(Player& player, const std::string& what, int64_t now) {
    if (player.Social.StoryDates.try_emplace(what, now).second) mCommunity.SaveSoon(player);
}

void MessagesToNewPlayers::OnPlayerAction(Player& player, const PlayerAction& action) {
    const int64_t now = Clock::UnixMilliseconds();
    const ComputerPlayer* captain = mCommunity.GetComputerPlayers().Find(action.Captain);
    switch (action.Is) {
        case PlayerAction::Kind::VICTORY: {
            NoteFirstTime(player, story::FIRST_VICTORY, now);
            if (!captain || !action.IsBase) break;
            NoteFirstTime(player, story::STORMED + captain->Name, now);
            if (const int alliance = mCommunity.AllianceOf(captain->Id))
                NoteFirstTime(player, story::STORMED_ONE_OF + std::string(mCommunity.TagOf(alliance)), now);
            break;
        }
        case PlayerAction::Kind::RAID_WON:
            NoteFirstTime(player, story::FIRST_RAID_WON, now);
            if (captain) NoteFirstTime(player, story::REPELLED + captain->Name, now);
            break;
        case PlayerAction::Kind::RAID_LOST: NoteFirstTime(player, story::FIRST_RAID_LOST, now); break;
        default: break;
    }
    mCommunity.RunDueWorkSoon();
}

// Stores which events have happened to the player. Some events can be seen in the base, others happen when a certain
// letter is sent.
void MessagesToNewPlayers::NoteReachedEvents(Player& player, int64_t now) {
    const BaseChange base = mCommunity.Change(player);
    for (int level = 2; level <= base.BridgeLevel(); ++level) NoteFirstTime(player, story::BRIDGE + ToText(level), now);
    const BaseObject* missions = player.Base.Find("Missions");
    for (const Row& row : mLetters) {
        if (missions && row.When.starts_with("MIS_") && TextIn(missions->Values, row.When + ".state") == "claim")
            NoteFirstTime(player, row.When, now);
        if (row.Reaches.empty()) continue;
        const auto sent = player.Social.Letters.find(CaptainChat::KeyOf(row.Text));
        if (sent != player.Social.Letters.end()) NoteFirstTime(player, row.Reaches, sent->second);
    }
    const auto isLong = [](const BaseObject& object) { return object.Work.IsWork() && object.Work.Seconds >= 300; };
    if (player.Social.Alliance && std::ranges::any_of(player.Base.Objects, isLong))
        NoteFirstTime(player, story::FIRST_LONG_WORK, now);
}

void MessagesToNewPlayers::OnConnected(Player& player) {
    const int64_t now = Clock::UnixMilliseconds();
    NoteFirstTime(player, story::VISIT + ToText(std::min(player.Social.Visits, 2)), now);
    if (player.Social.LastSeen && now - player.Social.LastSeen >= 3 * Calendar::DAY)
        player.Social.StoryDates[story::AWAY] = now;
}

// ---- The first things ----

void MessagesToNewPlayers::DoFirst(Player& player, const Row& row, const ComputerPlayer& from) {
    CaptainChat& captains = mCommunity.Get<Chat>().Captains();
    Alliances& alliances = mCommunity.Get<Alliances>();
    const int theirs = mCommunity.AllianceOf(from.Id);
    if (row.What == "invitation") {
        if (!player.Social.Alliance) alliances.Invite(player, theirs);
        return;
    }
    if (row.What == "friend") mCommunity.Get<Friends>().Ask(from.Id, player.Id);
    if (row.What == "asks for help") {
        if (theirs != player.Social.Alliance) return;
        alliances.AskForHelp(player, from, "build", "MOD_REB_DEF_01");
    }
    captains.Tell(player, row.In, from, row.Text);
}

void MessagesToNewPlayers::RunDueFirstEvents(Player& player, int64_t now) {
    for (const Row& row : mFirsts) {
        const auto reached = player.Social.StoryDates.find(row.When);
        const ComputerPlayer* from = mCommunity.GetComputerPlayers().Find(row.From);
        if (!from || reached == player.Social.StoryDates.end()) continue;
        if (mCommunity.GetComputerPlayers().IsAway(*from, mCommunity.GetCalendar(), now)) continue;
        const uint32_t key = CaptainChat::KeyOf("first " + row.When + row.What);
        const bool isDue = now >= reached->second + std::llround(row.After * 1000);
        if (!isDue || player.Social.Letters.contains(key)) continue;
        player.Social.Letters[key] = now;
        DoFirst(player, row, *from);
        mCommunity.SaveSoon(player);
    }
}

// ---- Letters ----

// Returns the day of the calendar on which a letter is due. The days of a letter count from the player's first day. If
// the letter has `Hours`, it is about a monthly event, and its days count from the start of a month.
int MessagesToNewPlayers::CalendarDay(const Player& player, const Row& row) const {
    const Calendar& dates = mCommunity.GetCalendar();
    if (row.Hours == 0) return dates.DayOf(player.Social.Since) + row.Day - 1;
    const int month = dates.DaysInMonth(), first = (row.Day - 1) % month + 1;
    int day = first;
    while (dates.Date(day, row.Hour) <= player.Social.Since) day += month;
    return day + row.Day - first;
}

bool MessagesToNewPlayers::IsFor(const Player& player, const Row& row) const {
    const int own = player.Social.Alliance;
    const ComputerPlayer* from = mCommunity.GetComputerPlayers().Find(row.From);
    const bool isTogether = own && from && mCommunity.AllianceOf(from->Id) == own;
    if (row.IsApart && isTogether) return false;
    if (row.In == "own") return isTogether && !mCommunity.Get<Alliances>().IsLedByCaptain(own);
    return row.In.empty() || row.In == mCommunity.TagOf(own);
}

bool MessagesToNewPlayers::HasLesson(const Row& row) const {
    return !row.Lesson.empty() && mCommunity.GetCore().GetOptions().HasLessons;
}

bool MessagesToNewPlayers::IsLessonPending(const Player& player, const Row& row) const {
    const BaseObject* lessons = player.Base.Find("ScriptTriggerSystem");
    return HasLesson(row) && !(lessons && NumberIn(lessons->Values, "triggers." + row.Lesson + ".state") == 1);
}

void MessagesToNewPlayers::MarkLessonDone(Player& player, const Row& row) {
    BaseObject* lessons = player.Base.Find("ScriptTriggerSystem");
    if (!lessons) return;
    BaseChange change = mCommunity.Change(player);
    change.Set(*lessons, "triggers." + row.Lesson + ".state", 1);
    change.Tell('v', lessons->Id, "stc", row.Lesson);
    mCommunity.TellBase(player, change);
}

EventTime MessagesToNewPlayers::TimeOf(const Player& player, const Row& row, int64_t now) const {
    // If a letter is late by more than this many hours, it isn't sent any more. `LONGER` is for letters on which other
    // letters depend.
    constexpr double LONGEST = 7 * 24, LONGER = 4 * LONGEST;
    // How many milliseconds a letter waits for the lesson about the same subject.
    constexpr int64_t LESSON_WAIT = 20 * 60'000;
    const auto hours = [](double count) { return std::llround(count * Calendar::HOUR); };
    if (!IsFor(player, row)) return {};
    if (player.Social.StoryDates.contains(row.Unless)) return {};
    if (mCommunity.IsOn(row.When, player, now)) {
        const EventTime event = mCommunity.TimeOf(row.When, player, now);
        return {event.Begin + hours(row.After), event.End};
    }
    int64_t begin = row.Day ? mCommunity.GetCalendar().Date(CalendarDay(player, row), row.Hour) : 0;
    if (!row.When.empty()) {
        const auto& all = player.Social.StoryDates;
        const auto reached = all.find(row.When), also = row.Also.empty() ? reached : all.find(row.Also);
        if (reached == all.end() || also == all.end() || reached->second < begin) return {};
        begin = std::max(reached->second, also->second) + hours(row.After);
        if (IsLessonPending(player, row)) begin += LESSON_WAIT;
    }
    const double longest = row.Reaches.empty() ? LONGEST : LONGER;
    return {begin, begin + hours(row.Hours ? row.Hours : longest)};
}

void MessagesToNewPlayers::SendDueLetter(Player& player, int64_t now) {
    constexpr int64_t TIME_BETWEEN = 10 * 60'000;
    std::vector<int64_t>& last = player.Social.LastLetters;
    std::erase_if(last, [now](int64_t date) { return date <= now - Calendar::HOUR; });
    const bool isEnough = std::ssize(last) >= mAnHour || (!last.empty() && now - last.back() < TIME_BETWEEN);
    for (const Row& row : mLetters) {
        const bool isLessonPending = IsLessonPending(player, row);
        const bool isKnown = HasLesson(row) && !isLessonPending;  // a lesson has already explained the letter's subject
        if (isEnough && !isKnown) continue;
        const EventTime time = TimeOf(player, row, now);
        const ComputerPlayer* from = mCommunity.GetComputerPlayers().Find(row.From);
        if (!time.IsOn(now) || !from || Chat::IsIgnored(player, from->Id)) continue;
        if (mCommunity.GetComputerPlayers().IsAway(*from, mCommunity.GetCalendar(), now)) continue;
        const uint32_t key = CaptainChat::KeyOf(row.Text);
        const auto sent = player.Social.Letters.find(key);
        const bool isAgain = sent != player.Social.Letters.end() && row.Again > 0 && time.Begin > sent->second
            && now - sent->second >= std::llround(row.Again * Calendar::DAY);
        if (sent != player.Social.Letters.end() && !isAgain) continue;
        player.Social.Letters[key] = now;
        if (!isKnown) last.push_back(now);
        if (isLessonPending) MarkLessonDone(player, row);
        mCommunity.Get<Conversations>().Send(
            from->Id, player.Id, row.Text, "en", isKnown ? Conversations::READ : Conversations::UNREAD);
        return mCommunity.SaveSoon(player);
    }
}

int64_t MessagesToNewPlayers::RunDueWork(int64_t now) {
    constexpr int64_t LOOK_AGAIN = 20'000;
    if (!mCommunity.HasNeighbours() || mCommunity.OnlinePlayers().empty()) return NEVER;
    if (mLetters.empty()) Load();
    for (Player* player : mCommunity.OnlinePlayers()) {
        NoteReachedEvents(*player, now);
        if (mCommunity.IsBusy(*player)) continue;
        RunDueFirstEvents(*player, now);
        SendDueLetter(*player, now);
    }
    return now + LOOK_AGAIN;
}

}  // namespace qd::server
