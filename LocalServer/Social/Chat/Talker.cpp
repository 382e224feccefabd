#include "LocalServer/Social/Chat/Talker.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int64_t MINUTE = 60'000, HOUR = Calendar::HOUR, DAY = Calendar::DAY;

int64_t Minutes(double count) { return std::llround(count * static_cast<double>(MINUTE)); }
int64_t Days(double count) { return std::llround(count * static_cast<double>(DAY)); }

template <class List> auto& AnyOf(Random& chance, List& list) {
    return list[static_cast<size_t>(chance.Range(0, static_cast<int>(std::size(list))))];
}

std::string Capital(std::string text) {
    if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] += 'A' - 'a';
    return text;
}

void Replace(std::string& text, const std::string& sign, std::string_view with) {
    for (size_t at = 0; (at = text.find(sign, at)) != text.npos; at += with.size()) text.replace(at, sign.size(), with);
}

// "[player]" and "[Enemy]"
std::string Filled(std::string_view line, const Talker::Fill& fill) {
    std::string text(line);
    for (const auto& [key, value] : fill) {
        Replace(text, "[" + key + "]", value);
        Replace(text, "[" + Capital(key) + "]", Capital(value));
    }
    return text;
}

// A third of all lines has its month, so that one hears them a quarter of a year apart. Others come when none is left.
bool IsInSeason(std::string_view line, const Calendar& dates, int64_t now) {
    const int month = (dates.DayOf(now) - 1) / dates.DaysInMonth();
    return static_cast<int>(Talker::KeyOf(line) % 3) == month % 3;
}

std::string_view GreetingAt(double hour) {
    if (hour < 5 || hour >= 22) return ".night";
    if (hour < 11) return ".morning";
    return hour < 17 ? "" : ".evening";
}

std::string_view FirstName(const Person& person) {
    const std::string_view name = person.Name;
    return name.substr(0, name.find(' '));
}

}  // namespace

struct Talker::Moment {
    Player& To;
    ChatRecord& Record;
    int64_t Now;
    Random Chance;
    Moment(Player& player, int64_t now)
        : To(player), Record(player.Social.Chat), Now(now),
          Chance(ChanceOf(fmt::format("chat {} {}", player.Id, now))) {}
};

const ChatBook& Talker::Book() {
    if (mBook.Lines.empty()) mBook.Load(mCommunity);
    return mBook;
}

uint32_t Talker::KeyOf(std::string_view line) {
    uint32_t key = 2166136261u;
    for (const char letter : line) key = (key ^ static_cast<unsigned char>(letter)) * 16777619u;
    return key;
}

// ---- What may be said ----

bool Talker::IsFresh(const Player& player, std::string_view line, int64_t now, double days) {
    const auto said = player.Social.Chat.Said.find(KeyOf(line));
    return said == player.Social.Chat.Said.end() || now - said->second >= Days(days);
}

bool Talker::May(const Player& player, int64_t now, int lines) {
    const auto isRecent = [now](int64_t date) { return date > now - HOUR; };
    return std::ranges::count_if(player.Social.Chat.Heard, isRecent) + lines <= Book().Rules.LinesAnHour;
}

std::vector<const Person*> Talker::There(const Player& player, std::string_view channel, int64_t now) const {
    std::vector<const Person*> there;
    for (const Person& person : mCommunity.Neighbours().All()) {
        const bool isMember = channel != "alliance" || mCommunity.AllianceOf(person.Id) == player.Social.Alliance;
        if (isMember && mCommunity.Neighbours().IsOnline(person, mCommunity.Dates(), now)
            && !Chat::IsIgnored(player, person.Id))
            there.push_back(&person);
    }
    return there;
}

std::string_view Talker::VoiceOf(const Person& person) {
    const auto moved = Book().Moved.find({person.Id, mCommunity.AllianceOf(person.Id)});
    return moved == Book().Moved.end() ? std::string_view(person.Voice) : moved->second;
}

bool Talker::HasHappened(const Player& player, std::string_view what) {
    constexpr std::string_view TOLD = "told ";
    if (!what.starts_with(TOLD)) {
        const auto dateOf = [&](std::string_view name) {
            const auto reached = player.Social.Reached.find(std::string(name));
            return reached == player.Social.Reached.end() ? 0 : reached->second;
        };
        if (what == "war won") return dateOf(what) > dateOf("war lost");  // of two wars the last one counts
        if (what == "war lost") return dateOf(what) > dateOf("war won");
        return dateOf(what) != 0;
    }
    const std::string name(what.substr(TOLD.size()));
    const auto parts = player.Social.Chat.Tales.find(name);
    const auto tale = Book().Tales.find(name);
    return parts != player.Social.Chat.Tales.end() && tale != Book().Tales.end()
        && parts->second >= std::ssize(tale->second.Parts);
}

// ---- Saying something ----

// Answers with the date at which the next one can begin.
int64_t Talker::Plan(
    Moment& moment, int64_t at, std::string_view channel, const Person& who, std::string_view line, Fill fill) {
    for (const auto& [key, values] : Book().Fill) fill.try_emplace(key, AnyOf(moment.Chance, values));
    fill.try_emplace("player", PlayerName(moment.To.Base));
    PlannedLine planned{at, std::string(channel), who.Id, Filled(line, fill)};
    const float pause = moment.Chance.Range(
        static_cast<float>(Book().Rules.PauseSeconds[0]), static_cast<float>(Book().Rules.PauseSeconds[1]));
    const double seconds = Book().Rules.SecondsALetter * static_cast<double>(planned.Text.size()) + pause;
    moment.Record.Said[KeyOf(line)] = at;
    moment.Record.Heard.push_back(at);
    moment.Record.Planned.push_back(std::move(planned));
    return at + std::llround(seconds * 1000);
}

void Talker::Tell(Player& player, std::string_view channel, const Person& who, std::string_view line) {
    Moment moment(player, Clock::UnixMilliseconds());
    moment.Record.Busy = Plan(moment, std::max(moment.Now, moment.Record.Busy), channel, who, line, {});
    mCommunity.SaveSoon(player);
    mCommunity.FollowSoon();
}

void Talker::React(
    Player& player, std::string_view occasion, std::string_view channel, std::pair<float, float> minutes, Fill fill) {
    if (!mCommunity.AreNeighboursAwake()) return;
    Moment moment(player, Clock::UnixMilliseconds());
    const auto again = Book().Rules.SameOccasionAfterDays.find(occasion);
    int64_t& last = moment.Record.Occasions[std::string(occasion)];
    if (again != Book().Rules.SameOccasionAfterDays.end() && moment.Now - last < Days(again->second)) return;
    last = moment.Now;
    const int64_t at = moment.Now + Minutes(moment.Chance.Range(minutes.first, minutes.second));
    moment.Record.Reactions.push_back({at, std::string(occasion), std::string(channel), std::move(fill)});
    mCommunity.SaveSoon(player);
    mCommunity.FollowSoon();
}

bool Talker::Speak(Moment& moment, const ChatReaction& about) {
    const auto lines = Book().Lines.find(about.Occasion);
    const bool isPossible = about.Channel != "alliance" || moment.To.Social.Alliance;
    if (lines == Book().Lines.end() || !isPossible || !May(moment.To, moment.Now, 1)) return false;
    if (about.Occasion == "hello" && moment.Chance.Unit() < 0.5f) {  // good morning, good evening
        ChatReaction greeting = about;
        greeting.Occasion += GreetingAt(mCommunity.Dates().HourOf(moment.Now));
        if (greeting.Occasion != about.Occasion && Speak(moment, greeting)) return true;
    }
    const auto named = about.Fill.find("name");
    const std::vector<const Person*> there = There(moment.To, about.Channel, moment.Now);
    const double again = Book().Rules.SameAgainAfterDays;
    for (const double days : {again, again / 2, Book().Rules.IfNothingElseAfterDays}) {
        std::vector<std::pair<const Person*, std::vector<std::string_view>>> can;
        for (const Person* person : there) {
            std::vector<std::string_view> own;
            const std::vector<std::string>* all = Book().Of(lines->second, VoiceOf(*person));
            if (!all || (named != about.Fill.end() && named->second == person->Name)) continue;
            for (const std::string& line : *all)
                if (line.find(FirstName(*person)) == line.npos && IsFresh(moment.To, line, moment.Now, days))
                    own.push_back(line);
            const auto isOther = [&](std::string_view line) {
                return !IsInSeason(line, mCommunity.Dates(), moment.Now);
            };
            if (!std::ranges::all_of(own, isOther)) std::erase_if(own, isOther);
            if (!own.empty()) can.emplace_back(person, std::move(own));
        }
        if (can.empty()) continue;
        // first who, then what: nobody speaks more for having more lines
        const auto& [who, own] = AnyOf(moment.Chance, can);
        const std::string_view line = AnyOf(moment.Chance, own);
        moment.Record.Busy = Plan(moment, moment.Now, about.Channel, *who, line, about.Fill);
        return true;
    }
    return false;
}

// ---- Talks and tales ----

// Is it the time for it, was it not said lately, and may all who speak look in?
bool Talker::CanTalk(const Moment& moment, const auto& row, const std::vector<std::string>& say, int hours) {
    const auto& [in, when] = std::tie(row.In, row.When);
    const int alliance = moment.To.Social.Alliance;
    const bool isForMembers = in != "planet" && in != "sector";
    if (isForMembers && (!alliance || mCommunity.TagOf(alliance) != in)) return false;
    if (!when.empty() && !mCommunity.IsOn(when, moment.To, moment.Now) && !HasHappened(moment.To, when)) return false;
    if (!IsFresh(moment.To, say[0], moment.Now, Book().Rules.SameAgainAfterDays)) return false;
    if (!May(moment.To, moment.Now, static_cast<int>(say.size()) + Book().Rules.KeptForAnswers)) return false;
    const People& people = mCommunity.Neighbours();
    const Calendar& dates = mCommunity.Dates();
    for (const auto& [name, tag] : row.Where)
        if (const Person* person = people.Find(name); mCommunity.TagOf(mCommunity.AllianceOf(person->Id)) != tag)
            return false;
    return std::ranges::all_of(say, [&](std::string_view line) {
        const Person* person = people.Find(line.substr(0, line.find(": ")));
        if (!person || people.IsAway(*person, dates, moment.Now) || Chat::IsIgnored(moment.To, person->Id))
            return false;
        if (isForMembers && mCommunity.AllianceOf(person->Id) != alliance) return false;
        for (int hour = -hours; hour <= hours; ++hour)
            if (people.IsOnline(*person, dates, moment.Now + hour * HOUR)) return true;
        return false;
    });
}

// A tale first, if there was none today.
bool Talker::TalkAmongThemselves(Moment& moment) {
    constexpr int TALES_FIRST = 2, MOST_TALES = 4, ANY_HOUR = 12, NEAR = 3;
    ChatRecord& record = moment.Record;
    const int day = mCommunity.Dates().DayOf(moment.Now);
    if (record.TalesDay != day) record.TalesDay = day, record.TalesToday.clear();
    const int count = static_cast<int>(record.TalesToday.size());
    std::vector<const std::pair<const std::string, ChatBook::Tale>*> tales, begun;
    for (const auto& tale : Book().Tales) {
        if (count >= MOST_TALES) break;
        const auto& [name, row] = tale;
        const int64_t end = record.Occasions["tale " + name];
        if (row.Again && record.Tales[name] >= std::ssize(row.Parts) && moment.Now - end >= Days(row.Again))
            record.Tales[name] = 0;
        const auto part = static_cast<size_t>(record.Tales[name]);
        const bool isTold = part >= row.Parts.size()
            || std::ranges::find(record.TalesToday, name) != record.TalesToday.end();
        const int earliest = part < row.Days.size() ? row.Days[part] : 0;
        if (isTold || mCommunity.Dates().DayOfMonth(moment.Now) < earliest) continue;
        if (!CanTalk(moment, row, row.Parts[part], ANY_HOUR)) continue;
        tales.push_back(&tale);
        if (part > 0) begun.push_back(tales.back());
    }
    const auto hasTime = [](const auto* one) { return one->second.Days.empty(); };
    if (!std::ranges::all_of(tales, hasTime)) std::erase_if(tales, hasTime), begun.clear();  // others have their day
    const std::vector<std::string>* say = nullptr;
    std::string_view in, tale;
    if (!tales.empty() && (count < TALES_FIRST || moment.Chance.Unit() < 0.5f)) {
        const bool goesOn = !begun.empty() && moment.Chance.Unit() < 0.8f;
        const auto& [name, row] = *AnyOf(moment.Chance, goesOn ? begun : tales);
        say = &row.Parts[static_cast<size_t>(record.Tales[name]++)];
        in = row.In, tale = name;
        record.Occasions["tale " + name] = moment.Now;
        record.TalesToday.push_back(name);
    } else {
        const double hour = mCommunity.Dates().HourOf(moment.Now);
        const bool isNight = hour < 6 || hour >= 22;
        std::vector<const ChatBook::Talk*> talks;
        for (const ChatBook::Talk& talk : Book().Talks)
            if ((isNight || !talk.IsNight) && CanTalk(moment, talk, talk.Say, NEAR)) talks.push_back(&talk);
        if (talks.empty()) return false;
        const auto isOther = [&](const ChatBook::Talk* talk) {
            return !IsInSeason(talk->Say[0], mCommunity.Dates(), moment.Now);
        };
        if (!std::ranges::all_of(talks, isOther)) std::erase_if(talks, isOther);
        const ChatBook::Talk& talk = *AnyOf(moment.Chance, talks);
        say = &talk.Say, in = talk.In;
    }
    int64_t at = moment.Now;
    for (const std::string& line : *say) {
        const size_t colon = line.find(": ");
        const Person& who = *mCommunity.Neighbours().Find(std::string_view(line).substr(0, colon));
        const std::string_view channel = in == "planet" || in == "sector" ? in : "alliance";
        at = Plan(moment, at, channel, who, std::string_view(line).substr(colon + 2), {});
        record.Said[KeyOf(line)] = at;
        record.Planned.back().Tale = tale;
    }
    record.Busy = at;
    return true;
}

void Talker::Chatter(Moment& moment) {
    constexpr std::string_view NEWS[] = {"news.win", "news.lost", "news.built"};
    // tales first, then of ten: four talks, four that say something, two that tell what they have done
    const int kind = moment.Record.TalesDay != mCommunity.Dates().DayOf(moment.Now)
            || moment.Record.TalesToday.size() < 2
        ? 0
        : moment.Chance.Range(0, 10);
    constexpr std::string_view CHANNELS[] = {"planet", "planet", "sector", "alliance", "alliance"};
    const std::string_view channel = CHANNELS[moment.Chance.Range(0, moment.To.Social.Alliance ? 5 : 3)];
    const std::string_view occasion = kind < 8 ? "idle" : AnyOf(moment.Chance, NEWS);
    const bool isSaid = (kind < 4 && TalkAmongThemselves(moment))
        || Speak(moment, {0, std::string(occasion), std::string(channel)}) || Speak(moment, {0, "idle", "planet"});
    const std::vector<double>& quiet = Book().Rules.QuietMinutes;
    moment.Record.Next = isSaid
        ? moment.Record.Busy + Minutes(moment.Chance.Range(static_cast<float>(quiet[0]), static_cast<float>(quiet[1])))
        : moment.Now + MINUTE;
}

// ---- What players say ----

void Talker::Answer(Player& player, std::string_view channel, std::string_view text, int64_t now) {
    if (!mCommunity.AreNeighboursAwake()) return;
    Moment moment(player, now);
    const auto& rules = Book().Rules.Answers;
    const Person* about = nullptr;
    const ChatBook::Intent* intent = Book().Understand(text, mCommunity.Neighbours(), about);
    if (!intent) return;
    std::erase_if(moment.Record.Answered, [now](const auto& one) { return one.second < now - 10 * MINUTE; });
    std::vector<const Person*> there = There(player, channel, now);
    if (there.empty() && intent->IsAlways)  // somebody wakes up for that
        for (const Person& person : mCommunity.Neighbours().All()) there.push_back(&person);
    if (there.empty()) return;
    const bool isNamedThere = about && std::ranges::find(there, about) != there.end();
    const bool isSame = moment.Record.Answered.contains(intent->Id) && !isNamedThere;
    const bool isMuch = static_cast<double>(moment.Record.Answered.size()) >= rules.InTenMinutes;
    if ((isSame || isMuch) && !intent->IsAlways) return;
    const bool isOfOthers = intent->Occasion == "where" || intent->Id == "who";  // they speak of who was named
    if (isNamedThere && isOfOthers && there.size() > 1) std::erase(there, about);
    const bool isAsked = isNamedThere && !isOfOthers;
    int64_t at = now;
    std::string first;
    for (int voice = 0; voice < 2 && !there.empty(); ++voice) {
        if (voice == 1 && (intent->IsAlways || moment.Chance.Unit() >= rules.SecondVoice)) break;
        const Person& who = voice == 0 && isAsked ? *about : *AnyOf(moment.Chance, there);
        std::erase(there, &who);
        const std::string line = AnswerOf(moment, *intent, who, about, isNamedThere);
        if (line.empty() || line == first) continue;
        first = line;
        const auto after = moment.Chance.Range(
            static_cast<float>(rules.Seconds[0]), static_cast<float>(rules.Seconds[1]));
        at += std::llround(after * 1000);
        at = std::max(at, Plan(moment, at, channel, who, line, {}));
    }
    moment.Record.Answered[intent->Id] = now;
    moment.Record.Busy = std::max(moment.Record.Busy, at);
    if (intent->IsAlways) {  // nobody jokes after that for a while
        moment.Record.Next = std::max(moment.Record.Next, at + 10 * MINUTE);
        moment.Record.Reactions.clear();
    }
    mCommunity.SaveSoon(player);
    mCommunity.FollowSoon();
}

std::string Talker::AnswerOf(
    Moment& moment, const ChatBook::Intent& intent, const Person& who, const Person* about, bool isAboutThere) {
    const People& people = mCommunity.Neighbours();
    const Calendar& dates = mCommunity.Dates();
    const std::string_view voice = VoiceOf(who);
    const std::vector<std::string>* lines = nullptr;
    std::vector<std::string> known;
    if (!intent.Knows.empty()) {
        const Facts facts = FactsFor(mCommunity, moment.To, moment.Now, Book().Events);
        const auto* own = Book().Of(intent.Knows, voice);
        for (const auto& [whose, all] : intent.Knows)
            for (const std::string& line : all) {
                std::string whole = Filled(line, facts);
                const bool isKnown = whole.find('[') == whole.npos;
                if (isKnown && (whose == "any" || &all == own)) known.push_back(std::move(whole));
            }
    }
    if (!known.empty()) lines = &known;
    else if (about == &who && !intent.Self.empty()) lines = Book().Of(intent.Self, voice);
    else if (about && !isAboutThere && !intent.Absent.empty()) {
        const bool isAway = !people.IsOnline(*about, dates, moment.Now);
        for (const std::string& line : *Book().Of(intent.Absent, voice))
            if (isAway || line.find("[hour]") == line.npos) known.push_back(line);
        lines = &known;
    } else if (intent.Occasion == "where")
        lines = about && people.IsOnline(*about, dates, moment.Now) ? &intent.Here : &intent.Away;
    else if (const auto said = Book().Lines.find(intent.Occasion); said != Book().Lines.end())
        lines = Book().Of(said->second, voice);
    else lines = Book().Of(intent.Says, voice);
    if (!lines || lines->empty()) return {};
    std::vector<std::string_view> fresh;  // not what was said a moment ago, if there is another one
    for (const std::string& line : *lines)
        if (IsFresh(moment.To, line, moment.Now, 1)) fresh.push_back(line);
    const std::string line(fresh.empty() ? AnyOf(moment.Chance, *lines) : AnyOf(moment.Chance, fresh));
    moment.Record.Said[KeyOf(line)] = moment.Now;
    if (!about) return line;
    return Filled(line,
        {{"name", about->Name}, {"is", about->Is},
            {"hour", fmt::format("{:.0f}:00", std::floor(dates.HourOf(people.NextDate(*about, dates, moment.Now))))}});
}

std::string Talker::AnswerLetter(Player& player, const Person& person, std::string_view text, int64_t now) {
    Moment moment(player, now);
    const Person* about = nullptr;
    const ChatBook::Intent* intent = Book().Understand(text, mCommunity.Neighbours(), about);
    std::string line = intent ? AnswerOf(moment, *intent, person, about) : std::string();
    if (line.empty() && now - moment.Record.LastLost >= DAY) {
        moment.Record.LastLost = now;
        if (const auto* lines = Book().Of(Book().Lost, VoiceOf(person))) line = AnyOf(moment.Chance, *lines);
    }
    return Filled(line, {{"player", std::string(PlayerName(player.Base))}});
}

// ---- Time ----

// What was about to be said when the player left is told another time.
void Talker::ForgetPlans(ChatRecord& record) {
    std::set<std::string> tales;
    for (const PlannedLine& line : record.Planned)
        if (!line.Tale.empty()) tales.insert(line.Tale);
    for (const std::string& name : tales) {
        const auto tale = Book().Tales.find(name);
        int& part = record.Tales[name];
        if (tale == Book().Tales.end() || part < 1) continue;
        for (const std::string& line : tale->second.Parts[static_cast<size_t>(--part)]) record.Said.erase(KeyOf(line));
        std::erase(record.TalesToday, name);
        record.Occasions.erase("tale " + name);
    }
    record.Planned.clear();
    record.Reactions.clear();
}

void Talker::Arrive(Player& player, int64_t now) {
    ChatRecord& record = player.Social.Chat;
    const auto isLate = [now](const PlannedLine& line) { return line.At < now - 2 * MINUTE; };
    if (!record.Planned.empty() && !std::ranges::any_of(record.Planned, isLate)) return;  // back at once: it goes on
    ForgetPlans(record);
    const int64_t forgotten = now - Days(Book().Rules.SameAgainAfterDays + 1);
    std::erase_if(record.Said, [&](const auto& one) { return one.second < forgotten; });
    const bool isFirst = player.Social.LastSeen == 0;
    record.Busy = now;  // something that has just happened may be spoken of
    record.Next = now + (isFirst ? 5 : 1) * MINUTE;
    const bool wasLongAway = now - player.Social.LastSeen > 2 * DAY;
    if (player.Social.Alliance) React(player, wasLongAway ? "hello.long" : "hello", "alliance", {0.2f, 0.7f});
}

// What the calendar brings is news, once each time.
void Talker::NoteEvents(Player& player, int64_t now) {
    constexpr struct {
        std::string_view Event, Open, Last;
    } EVENTS[] = {{"table", "table.open", "table.last"}, {"war", "war.begins", "war.last"},
        {"campaign", "campaign.open", ""}, {"hunt", "hunt.open", "hunt.last"}};
    const auto note = [&](std::string_view occasion, int64_t date, std::string_view channel) {
        int64_t& told = player.Social.Chat.Events[std::string(occasion)];
        if (told != date) React(player, occasion, channel, {1, 4});
        told = date;
    };
    for (const auto& row : EVENTS) {
        if (!mCommunity.IsOn(row.Event, player, now)) continue;
        const EventTime time = mCommunity.TimeOf(row.Event, player, now);
        const std::string_view channel = row.Event == "hunt" ? "planet" : "alliance";
        const bool isLast = !row.Last.empty() && time.End - now < 3 * HOUR;
        note(isLast ? row.Last : row.Open, time.Begin, channel);
    }
    if (player.Social.Alliance) NoteWar(player, now), NoteVote(player, now);
    const EventTime coming = mCommunity.Dates().Next("war", now);
    if (player.Social.Alliance && coming.Begin && coming.Begin - now < DAY)
        note("war.declared", coming.Begin, "alliance");
}

// Who is ahead, once a visit, and how it ended.
void Talker::NoteWar(Player& player, int64_t now) {
    constexpr int TOLD_FROM = 20;
    const EventTime war = mCommunity.Dates().Latest("war", now);
    if (!war.IsOpen(now) || player.Social.Alliance == mCommunity.GetEfforts().Enemy()) return;
    std::map<std::string, int64_t>& told = player.Social.Chat.Events;
    int64_t& last = war.IsOn(now) ? told["war.lead"] : told["war.end"];
    const int64_t moment = war.IsOn(now) ? player.Social.Visits : war.Begin;
    if (std::exchange(last, moment) == moment) return;
    const auto [ours, theirs] = mCommunity.GetEfforts().War(player.Social.Alliance, now);
    const Fill points{{"n", ToText(std::abs(ours - theirs))}};
    if (!war.IsOn(now)) {
        player.Social.Reached[ours > theirs ? "war won" : "war lost"] = now;
        return React(player, ours > theirs ? "war.won" : "war.lost", "alliance", {0.1f, 0.6f}, points);
    }
    if (std::abs(ours - theirs) >= TOLD_FROM)
        React(player, ours > theirs ? "war.ahead" : "war.behind", "alliance", {6, 15}, points);
    React(player, "war.enemy", "planet", {15, 25});
}

// That there is one, each visit how it stands, and how it ended.
void Talker::NoteVote(Player& player, int64_t now) {
    const AllianceRecord* own = mCommunity.Get<Alliances>().Find(player.Social.Alliance);
    std::map<std::string, int64_t>& told = player.Social.Chat.Events;
    const auto count = [&](int vote) {
        return ToText(std::ranges::count(own->Votes, vote, &std::pair<const int, int>::second));
    };
    if (own && own->LastVote) {
        int64_t& last = told["vote"];
        if (std::exchange(last, own->LastVote) != own->LastVote)
            React(player, player.Social.Reached.contains("vote over") ? "vote.again" : "vote", "alliance", {0.3f, 2});
        else if (!own->Votes.contains(player.Id)
            && std::exchange(told["vote.count"], player.Social.Visits) != player.Social.Visits)
            React(player, "vote.count", "alliance", {2, 5}, {{"stay", count(0)}, {"go", count(1)}});
        return;
    }
    const auto over = player.Social.Reached.find("vote over");
    if (over == player.Social.Reached.end() || std::exchange(told["vote.end"], over->second) == over->second) return;
    if (now - over->second > 2 * DAY) return;
    React(player, "vote.end", "alliance", {0.1f, 1});
    const int64_t stay = told["vote.stay"], go = told["vote.go"];
    React(player, stay >= go ? "vote.waits" : "vote.chose", "alliance", {1, 4},
        {{"stay", ToText(stay)}, {"go", ToText(go)}});
}

int64_t Talker::Follow(Player& player, int64_t now) {
    constexpr int64_t LOOK_AGAIN = 5000, SOON = 2 * MINUTE;
    Moment moment(player, now);
    ChatRecord& record = moment.Record;
    if (mCommunity.IsBusy(player)) {  // whoever fights or learns isn't disturbed
        for (PlannedLine& line : record.Planned) line.At = std::max(line.At + LOOK_AGAIN, now + LOOK_AGAIN);
        record.Busy = std::max(record.Busy, now + LOOK_AGAIN);
        return now + LOOK_AGAIN;
    }
    NoteEvents(player, now);
    std::ranges::stable_sort(record.Planned, {}, &PlannedLine::At);
    while (!record.Planned.empty() && record.Planned.front().At <= now) {
        const PlannedLine line = std::move(record.Planned.front());
        record.Planned.erase(record.Planned.begin());
        mChat.Say(player, line);
        mCommunity.SaveSoon(player);
    }
    std::erase_if(record.Heard, [now](int64_t date) { return date < now - HOUR; });
    std::ranges::stable_sort(record.Reactions, {}, &ChatReaction::At);
    if (!record.Reactions.empty() && record.Reactions.front().At <= now && record.Busy <= now) {
        const ChatReaction reaction = std::move(record.Reactions.front());
        record.Reactions.erase(record.Reactions.begin());
        Speak(moment, reaction);
        return now;
    }
    const bool hasNews = !record.Reactions.empty() && record.Reactions.front().At < now + SOON;
    if (now >= record.Next && now >= record.Busy && !hasNews) return Chatter(moment), now;
    int64_t next = std::max({record.Next, record.Busy, now + 1000});
    if (!record.Planned.empty()) next = std::min(next, record.Planned.front().At);
    if (!record.Reactions.empty()) next = std::min(next, std::max(record.Reactions.front().At, record.Busy));
    return next;
}

}  // namespace qd::server
