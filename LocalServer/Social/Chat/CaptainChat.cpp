#include "LocalServer/Social/Chat/CaptainChat.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Story.h"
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

// Returns a random entry of the list for which `fits` is true, or null.
template <class T> const T* AnyThat(Random& chance, std::vector<const T*> list, const auto& fits) {
    for (; !list.empty(); list.pop_back()) {
        std::swap(AnyOf(chance, list), list.back());
        if (fits(*list.back())) return list.back();
    }
    return nullptr;
}

std::string Capital(std::string text) {
    if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] += 'A' - 'a';
    return text;
}

void Replace(std::string& text, const std::string& sign, std::string_view with) {
    for (size_t at = 0; (at = text.find(sign, at)) != text.npos; at += with.size()) text.replace(at, sign.size(), with);
}

// Replaces placeholders. "[enemy]" becomes the value as it is, "[Enemy]" the value with a capital letter.
std::string Filled(std::string_view line, const CaptainChat::Fill& fill) {
    std::string text(line);
    for (const auto& [key, value] : fill) {
        Replace(text, "[" + key + "]", value);
        Replace(text, "[" + Capital(key) + "]", Capital(value));
    }
    return text;
}

std::string_view GreetingAt(double hour) {
    if (hour < 5 || hour >= 22) return ".night";
    if (hour < 11) return ".morning";
    return hour < 17 ? "" : ".evening";
}

std::string_view FirstName(const ComputerPlayer& person) {
    const std::string_view name = person.Name;
    return name.substr(0, name.find(' '));
}

}  // namespace

struct CaptainChat::ChatContext {
    Player& To;
    ChatRecord& Record;
    int64_t Now;
    Random Chance;
    ChatContext(Player& player, int64_t now)
        : To(player), Record(player.Social.Chat), Now(now),
          Chance(SeededRandom(fmt::format("chat {} {}", player.Id, now))) {}
};

const ChatTexts& CaptainChat::GetTexts() {
    if (mTexts.Lines.empty()) mTexts.Load(mCommunity);
    return mTexts;
}

uint32_t CaptainChat::KeyOf(std::string_view line) {
    uint32_t key = 2166136261u;
    for (const char letter : line) key = (key ^ static_cast<unsigned char>(letter)) * 16777619u;
    return key;
}

// ---- What may be said ----

bool CaptainChat::IsFresh(const Readers& readers, int64_t now, std::string_view line, double days) {
    return std::ranges::all_of(readers, [&, key = KeyOf(line)](const ChatRecord* reader) {
        const auto said = reader->Said.find(key);
        return said == reader->Said.end() || now - said->second >= Days(days);
    });
}

// The records of all who read this channel now. What was said for one of them mustn't be said again for the others.
CaptainChat::Readers CaptainChat::ReadersOf(Player& player, std::string_view channel) const {
    Readers readers{&player.Social.Chat};
    for (Player* other : mCommunity.OnlinePlayers())
        if (other != &player && Chat::ChannelFor(*other, channel) == Chat::ChannelFor(player, channel))
            readers.push_back(&other->Social.Chat);
    return readers;
}

bool CaptainChat::MaySpeak(const ChatContext& context, int lines) {
    const auto isRecent = [&](int64_t date) { return date > context.Now - HOUR; };
    return std::ranges::count_if(context.Record.Heard, isRecent) + lines <= GetTexts().Rules.LinesAnHour;
}

std::vector<const ComputerPlayer*> CaptainChat::CaptainsIn(
    const Player& player, std::string_view channel, int64_t now) const {
    std::vector<const ComputerPlayer*> there;
    for (const ComputerPlayer& person : mCommunity.GetComputerPlayers().All()) {
        const bool isMember = channel != "alliance" || mCommunity.AllianceOf(person.Id) == player.Social.Alliance;
        if (isMember && mCommunity.GetComputerPlayers().IsOnline(person, mCommunity.GetCalendar(), now)
            && !Chat::IsIgnored(player, person.Id))
            there.push_back(&person);
    }
    return there;
}

std::string_view CaptainChat::VoiceOf(const ComputerPlayer& person) {
    const auto moved = GetTexts().Moved.find({person.Id, mCommunity.AllianceOf(person.Id)});
    return moved == GetTexts().Moved.end() ? std::string_view(person.Voice) : moved->second;
}

// When computer players last told a part of this tale. Saves of older versions don't contain this date, so the player's
// first day is used instead.
static int64_t LastTaleDate(const Player& player, const std::string& tale) {
    const auto last = player.Social.Chat.Occasions.find("tale " + tale);
    return last == player.Social.Chat.Occasions.end() ? player.Social.Since : last->second;
}

int64_t CaptainChat::DateOf(const Player& player, std::string_view what) {
    constexpr std::string_view TOLD = "told ";
    const auto reached = [&](std::string_view name) {
        const auto found = player.Social.StoryDates.find(std::string(name));
        return found == player.Social.StoryDates.end() ? 0 : found->second;
    };
    if (!what.starts_with(TOLD)) {
        // Only the result of the last war counts.
        const int64_t date = reached(what);
        const bool isOver = (what == story::WAR_WON && date < reached(story::WAR_LOST))
            || (what == story::WAR_LOST && date < reached(story::WAR_WON));
        return isOver ? 0 : date;
    }
    const std::string name(what.substr(TOLD.size()));
    const auto parts = player.Social.Chat.Tales.find(name);
    const auto tale = GetTexts().Tales.find(name);
    const bool isTold = parts != player.Social.Chat.Tales.end() && tale != GetTexts().Tales.end()
        && parts->second >= std::ssize(tale->second.Parts);
    return isTold ? LastTaleDate(player, name) : 0;
}

// ---- Saying something ----

// Plans a line that a computer player will say later. Returns the date at which the next line can begin.
int64_t CaptainChat::Plan(ChatContext& context, int64_t at, std::string_view channel, const ComputerPlayer& who,
    std::string_view line, Fill fill) {
    for (const auto& [key, values] : GetTexts().Fill) fill.try_emplace(key, AnyOf(context.Chance, values));
    fill.try_emplace("player", PlayerName(context.To.Base));
    PlannedLine planned{at, std::string(channel), who.Id, Filled(line, fill)};
    const float pause = context.Chance.Range(
        static_cast<float>(GetTexts().Rules.PauseSeconds[0]), static_cast<float>(GetTexts().Rules.PauseSeconds[1]));
    const double seconds = GetTexts().Rules.SecondsALetter * static_cast<double>(planned.Text.size()) + pause;
    context.Record.Heard.push_back(at);
    context.Record.Planned.push_back(std::move(planned));
    return at + std::llround(seconds * 1000);
}

void CaptainChat::Tell(Player& player, std::string_view channel, const ComputerPlayer& who, std::string_view line) {
    ChatContext context(player, Clock::UnixMilliseconds());
    context.Record.Busy = Plan(context, std::max(context.Now, context.Record.Busy), channel, who, line, {});
    mCommunity.SaveSoon(player);
    mCommunity.RunDueWorkSoon();
}

void CaptainChat::React(
    Player& player, std::string_view occasion, std::string_view channel, std::pair<float, float> minutes, Fill fill) {
    if (!mCommunity.HasNeighbours()) return;
    ChatContext context(player, Clock::UnixMilliseconds());
    const auto again = GetTexts().Rules.SameOccasionAfterDays.find(occasion);
    int64_t& last = context.Record.Occasions[std::string(occasion)];
    if (again != GetTexts().Rules.SameOccasionAfterDays.end() && context.Now - last < Days(again->second)) return;
    last = context.Now;
    const int64_t at = context.Now + Minutes(context.Chance.Range(minutes.first, minutes.second));
    context.Record.Reactions.push_back({at, std::string(occasion), std::string(channel), std::move(fill)});
    mCommunity.SaveSoon(player);
    mCommunity.RunDueWorkSoon();
}

bool CaptainChat::Speak(ChatContext& context, const ChatReaction& about) {
    // Computer players sometimes say "good evening" or similar, according to the hour.
    if (about.Occasion == "hello" && context.Chance.Unit() < 0.5f) {
        ChatReaction greeting = about;
        greeting.Occasion += GreetingAt(mCommunity.GetCalendar().HourOf(context.Now));
        if (greeting.Occasion != about.Occasion && Speak(context, greeting)) return true;
    }
    return std::ranges::any_of(
        GetTexts().Rules.SameAgainAfterDays, [&](double days) { return Speak(context, about, days); });
}

// Says a line that nobody has said for `days` days. Returns false if there is none.
bool CaptainChat::Speak(ChatContext& context, const ChatReaction& about, double days) {
    const auto lines = GetTexts().Lines.find(about.Occasion);
    const bool isPossible = about.Channel != "alliance" || context.To.Social.Alliance;
    if (lines == GetTexts().Lines.end() || !isPossible || !MaySpeak(context, 1)) return false;
    const auto named = about.Fill.find("name");
    const Readers readers = ReadersOf(context.To, about.Channel);
    std::vector<std::pair<const ComputerPlayer*, std::vector<std::string_view>>> can;
    for (const ComputerPlayer* person : CaptainsIn(context.To, about.Channel, context.Now)) {
        std::vector<std::string_view> own;
        const std::vector<std::string>* all = GetTexts().Of(lines->second, VoiceOf(*person));
        if (!all || (named != about.Fill.end() && named->second == person->Name)) continue;
        for (const std::string& line : *all)
            if (line.find(FirstName(*person)) == line.npos && IsFresh(readers, context.Now, line, days))
                own.push_back(line);
        if (!own.empty()) can.emplace_back(person, std::move(own));
    }
    if (can.empty()) return false;
    // Chooses a computer player first, then a line. Otherwise, those with many lines would speak more often.
    const auto& [who, own] = AnyOf(context.Chance, can);
    const std::string_view line = AnyOf(context.Chance, own);
    for (ChatRecord* reader : readers) reader->Said[KeyOf(line)] = context.Now;
    context.Record.Busy = Plan(context, context.Now, about.Channel, *who, line, about.Fill);
    return true;
}

// ---- Talks and tales ----

// Whether a conversation suits the present situation, and all its speakers can take part. They must be online now, or
// at most `hours` hours earlier or later.
bool CaptainChat::CanTalk(
    const ChatContext& context, const ChatTexts::Setting& setting, const std::vector<std::string>& say, int hours) {
    const int alliance = context.To.Social.Alliance;
    const std::string& when = setting.When;
    const bool isOwn = alliance && !mCommunity.Get<Alliances>().IsLedByCaptain(alliance);
    const std::string_view table = isOwn ? "own" : mCommunity.TagOf(alliance);
    if (setting.IsForMembers() && table != setting.In) return false;
    // Computer players don't say "we've won a war" during the next war.
    if (when.starts_with("war ") && mCommunity.IsOn("war", context.To, context.Now)) return false;
    if (!when.empty() && !mCommunity.IsOn(when, context.To, context.Now) && DateOf(context.To, when) == 0) return false;
    if (!MaySpeak(context, static_cast<int>(say.size()) + GetTexts().Rules.KeptForAnswers)) return false;
    const ComputerPlayers& people = mCommunity.GetComputerPlayers();
    const Calendar& dates = mCommunity.GetCalendar();
    const auto isThere = [&](const auto& where) {
        const ComputerPlayer* person = people.Find(where.first);
        return person && mCommunity.TagOf(mCommunity.AllianceOf(person->Id)) == where.second;
    };
    if (!std::ranges::all_of(setting.Where, isThere)) return false;
    return std::ranges::all_of(say, [&](std::string_view line) {
        const ComputerPlayer* person = people.Find(line.substr(0, line.find(": ")));
        if (!person || people.IsAway(*person, dates, context.Now) || Chat::IsIgnored(context.To, person->Id))
            return false;
        if (setting.IsForMembers() && mCommunity.AllianceOf(person->Id) != alliance) return false;
        for (int hour = -hours; hour <= hours; ++hour)
            if (people.IsOnline(*person, dates, context.Now + hour * HOUR)) return true;
        return false;
    });
}

void CaptainChat::PlanTalk(ChatContext& context, const ChatTexts::Setting& setting, const std::vector<std::string>& say,
    std::string_view tale) {
    int64_t at = context.Now;
    for (const std::string_view line : say) {
        const size_t colon = line.find(": ");
        const ComputerPlayer& who = *mCommunity.GetComputerPlayers().Find(line.substr(0, colon));
        at = Plan(context, at, setting.Channel(), who, line.substr(colon + 2), {});
        context.Record.Planned.back().Tale = tale;
    }
    context.Record.Busy = at;
}

// The index of the next part of a tale. Some tales start again long after their end.
size_t CaptainChat::NextPart(const ChatContext& context, const std::string& name, const ChatTexts::Tale& tale) const {
    const auto told = context.Record.Tales.find(name);
    if (told == context.Record.Tales.end()) return 0;
    const auto part = static_cast<size_t>(told->second);
    if (part < tale.Parts.size() || !tale.Again) return part;
    return context.Now - LastTaleDate(context.To, name) >= Days(tale.Again) ? 0 : part;
}

// Tells a part of a tale. Tales with fixed days come first, and tales that have begun usually come before new ones.
bool CaptainChat::TellTale(ChatContext& context) {
    constexpr size_t MOST_TALES = 4;
    constexpr int ANY_HOUR = 12;
    constexpr float GOES_ON = 0.8f;
    using Row = std::pair<const std::string, ChatTexts::Tale>;
    ChatRecord& record = context.Record;
    if (record.TalesToday.size() >= MOST_TALES) return false;
    const Calendar& dates = mCommunity.GetCalendar();
    const int playersDay = dates.DayOf(context.Now) - dates.DayOf(context.To.Social.Since) + 1;
    std::vector<const Row*> dated, begun, others;
    for (const Row& row : GetTexts().Tales) {
        const auto& [name, tale] = row;
        const size_t part = NextPart(context, name, tale);
        const int earliest = part < tale.Days.size() ? tale.Days[part] : 0;
        const int today = tale.Where.empty() ? playersDay : dates.DayOfMonth(context.Now);
        if (part >= tale.Parts.size() || today < earliest) continue;
        if (std::ranges::count(record.TalesToday, name)) continue;
        if (!tale.Days.empty()) dated.push_back(&row);
        else (part > 0 ? begun : others).push_back(&row);
    }
    if (context.Chance.Unit() > GOES_ON) std::swap(begun, others);
    for (const auto& list : {dated, begun, others}) {
        const Row* row = AnyThat(context.Chance, list, [&](const Row& one) {
            return CanTalk(context, one.second, one.second.Parts[NextPart(context, one.first, one.second)], ANY_HOUR);
        });
        if (!row) continue;
        const auto& [name, tale] = *row;
        const size_t part = NextPart(context, name, tale);
        PlanTalk(context, tale, tale.Parts[part], name);
        for (ChatRecord* reader : ReadersOf(context.To, tale.Channel())) {
            if (reader->Tales[name] > static_cast<int>(part))
                continue;  // this player has already heard more of the tale
            reader->Tales[name] = static_cast<int>(part) + 1;
            reader->Occasions["tale " + name] = context.Now;
            reader->TalesToday.push_back(name);
        }
        return true;
    }
    return false;
}

// Begins a conversation that nobody has had for `days` days. Returns false if there is none.
bool CaptainChat::Talk(ChatContext& context, double days) {
    constexpr int NEAR = 3;
    const double hour = mCommunity.GetCalendar().HourOf(context.Now);
    const bool isNight = hour < 6 || hour >= 22;
    std::vector<const ChatTexts::Talk*> talks;
    for (const ChatTexts::Talk& talk : GetTexts().Talks)
        if ((isNight || !talk.IsNight)
            && IsFresh(ReadersOf(context.To, talk.Channel()), context.Now, talk.Say[0], days))
            talks.push_back(&talk);
    // Computer players say "we've won a war" only for a short time after the war.
    const auto isOld = [&](const ChatTexts::Talk& one) {
        const int64_t date = one.When.empty() ? 0 : DateOf(context.To, one.When);
        return date && context.Now - date > Days(7);
    };
    const auto* talk = AnyThat(context.Chance, std::move(talks),
        [&](const ChatTexts::Talk& one) { return !isOld(one) && CanTalk(context, one, one.Say, NEAR); });
    if (!talk) return false;
    for (ChatRecord* reader : ReadersOf(context.To, talk->Channel())) reader->Said[KeyOf(talk->Say[0])] = context.Now;
    return PlanTalk(context, *talk, talk->Say), true;
}

// Lets computer players speak when nothing special happens: they tell tales, have conversations, or comment on what a
// player has done. If they have nothing new of one kind, they choose another.
void CaptainChat::SpeakOfAnything(ChatContext& context) {
    constexpr std::string_view CHANNELS[] = {"planet", "planet", "sector", "alliance", "alliance"};
    constexpr std::string_view NEWS[] = {"news.win", "news.lost", "news.built"};
    constexpr size_t TALES_FIRST = 2;
    ChatRecord& record = context.Record;
    const int day = mCommunity.GetCalendar().DayOf(context.Now);
    if (std::exchange(record.TalesDay, day) != day) record.TalesToday.clear();
    const int kind = context.Chance.Range(0, 10);
    const std::string channel(CHANNELS[context.Chance.Range(0, context.To.Social.Alliance ? 5 : 3)]);
    const std::string occasion(kind < 8 ? "idle" : AnyOf(context.Chance, NEWS));
    const bool isTale = record.TalesToday.size() < TALES_FIRST || (kind < 4 && context.Chance.Unit() < 0.5f);
    const auto say = [&](double days) {
        return (kind < 4 && Talk(context, days)) || Speak(context, {0, occasion, channel}, days)
            || Speak(context, {0, "idle", "planet"}, days) || Talk(context, days);
    };
    const bool isTold = (isTale && TellTale(context)) || std::ranges::any_of(GetTexts().Rules.SameAgainAfterDays, say);
    const std::vector<double>& quiet = GetTexts().Rules.QuietMinutes;
    record.Next = isTold
        ? record.Busy + Minutes(context.Chance.Range(static_cast<float>(quiet[0]), static_cast<float>(quiet[1])))
        : context.Now + MINUTE;
}

// ---- Answers to what players say ----

void CaptainChat::Answer(Player& player, std::string_view channel, std::string_view text, int64_t now) {
    if (!mCommunity.HasNeighbours()) return;
    ChatContext context(player, now);
    const auto& rules = GetTexts().Rules.Answers;
    const ComputerPlayer* about = nullptr;
    const ChatTexts::Intent* intent = GetTexts().Understand(text, mCommunity.GetComputerPlayers(), about);
    if (!intent) return;
    std::erase_if(context.Record.Answered, [now](const auto& one) { return one.second < now - 10 * MINUTE; });
    std::vector<const ComputerPlayer*> there = CaptainsIn(player, channel, now);
    // If no computer player in this channel is online, others answer a call for help.
    if (there.empty() && intent->IsCallForHelp) there = CaptainsIn(player, "planet", now);
    if (there.empty()) return;
    const bool isNamedThere = about && std::ranges::find(there, about) != there.end();
    const bool isSame = context.Record.Answered.contains(intent->Id) && !isNamedThere;
    const bool isMuch = static_cast<double>(context.Record.Answered.size()) >= rules.InTenMinutes;
    if ((isSame || isMuch) && intent->IsSmallTalk) return;
    // "Where is Ilse?" and "Who is Ilse?" are questions for the other computer players.
    const bool isOfOthers = intent->Occasion == "where" || intent->Id == "who";
    if (isNamedThere && isOfOthers && there.size() > 1) std::erase(there, about);
    const bool isAsked = isNamedThere && !isOfOthers;
    int64_t at = now, end = now;
    std::string first;
    for (int voice = 0; voice < 2 && !there.empty(); ++voice) {
        if (voice == 1 && (intent->IsCallForHelp || context.Chance.Unit() >= rules.SecondVoice)) break;
        const ComputerPlayer& who = voice == 0 && isAsked ? *about : *AnyOf(context.Chance, there);
        std::erase(there, &who);
        const std::string line = AnswerOf(context, *intent, who, about, isNamedThere);
        if (line.empty() || line == first) continue;
        first = line;
        const std::vector<double>& wait = voice == 0 ? rules.Seconds : rules.SecondAfter;
        at += std::llround(context.Chance.Range(static_cast<float>(wait[0]), static_cast<float>(wait[1])) * 1000);
        end = std::max(end, Plan(context, at, channel, who, line, {}));
        context.Record.Planned.back().IsAnswer = 1;
    }
    if (intent->IsSmallTalk) context.Record.Answered[intent->Id] = now;
    context.Record.Busy = std::max(context.Record.Busy, end);
    if (intent->IsCallForHelp) {  // after a call for help, computer players have no other conversations for a while
        context.Record.Next = std::max(context.Record.Next, end + 10 * MINUTE);
        context.Record.Reactions.clear();
    }
    mCommunity.SaveSoon(player);
    mCommunity.RunDueWorkSoon();
}

std::vector<std::string> CaptainChat::KnownOf(const ChatContext& context, const Voiced& lines, std::string_view voice) {
    if (lines.empty()) return {};
    const Facts facts = FactsFor(mCommunity, context.To, context.Now, GetTexts().Events);
    std::vector<std::string> known;
    const auto add = [&](const std::vector<std::string>& all) {
        for (const std::string& line : all) {
            // A line with a placeholder such as "[enemy]" is left out if the placeholder's value isn't known. The
            // player's name is filled in later, since it may contain a "[" itself.
            std::string whole = Filled(line, facts);
            if (Filled(whole, {{"player", ""}}).find('[') == whole.npos) known.push_back(std::move(whole));
        }
    };
    const auto any = lines.find("any");
    const std::vector<std::string>* own = GetTexts().Of(lines, voice);
    if (any != lines.end()) add(any->second);
    if (own && (any == lines.end() || own != &any->second)) add(*own);
    return known;
}

std::vector<std::string> CaptainChat::WordsFor(const ChatContext& context, const ChatTexts::Intent& intent,
    const ComputerPlayer& who, const ComputerPlayer* about, bool isAboutThere) {
    const std::string_view voice = VoiceOf(who);
    const auto of = [&](const Voiced& lines) {
        const std::vector<std::string>* own = GetTexts().Of(lines, voice);
        return own ? *own : std::vector<std::string>();
    };
    if (std::vector<std::string> known = KnownOf(context, intent.Knows, voice); !known.empty()) return known;
    if (about == &who && !intent.Self.empty()) return of(intent.Self);
    const bool isUp = about && mCommunity.GetComputerPlayers().IsOnline(*about, mCommunity.GetCalendar(), context.Now);
    const bool isMissing = about
        && mCommunity.GetComputerPlayers().IsAway(*about, mCommunity.GetCalendar(), context.Now);
    const Voiced& absent = intent.IsPersonal && intent.Absent.empty() ? GetTexts().Absent : intent.Absent;
    const bool isOfThem = !absent.empty() || intent.Occasion == "where";
    if (isMissing && !isAboutThere && isOfThem) return GetTexts().Missing;
    if (about && !isAboutThere && !absent.empty()) {
        std::vector<std::string> lines = of(absent);
        const auto saysWhen = [](std::string_view line) { return line.find("[hour]") != line.npos; };
        if (isUp) std::erase_if(lines, saysWhen);
        return lines;
    }
    if (intent.Occasion == "where" && !isUp) return intent.Away;
    if (intent.Occasion == "where") return isAboutThere ? intent.Here : intent.Elsewhere;
    const auto occasion = GetTexts().Lines.find(intent.Occasion);
    return of(occasion == GetTexts().Lines.end() ? intent.Says : occasion->second);
}

std::string CaptainChat::AnswerOf(ChatContext& context, const ChatTexts::Intent& intent, const ComputerPlayer& who,
    const ComputerPlayer* about, bool isAboutThere) {
    std::vector<std::string> lines = WordsFor(context, intent, who, about, isAboutThere);
    const auto isNew = [&](std::string_view line) { return IsFresh({&context.Record}, context.Now, line, 1); };
    if (std::ranges::any_of(lines, isNew)) std::erase_if(lines, std::not_fn(isNew));
    if (lines.empty()) return {};
    const std::string& line = AnyOf(context.Chance, lines);
    context.Record.Said[KeyOf(line)] = context.Now;
    if (!about) return line;
    const Calendar& dates = mCommunity.GetCalendar();
    const double back = dates.HourOf(mCommunity.GetComputerPlayers().NextDate(*about, dates, context.Now));
    return Filled(
        line, {{"name", about->Name}, {"is", about->Is}, {"hour", fmt::format("{:.0f}:00", std::floor(back))}});
}

std::string CaptainChat::AnswerLetter(
    Player& player, const ComputerPlayer& person, std::string_view text, int64_t now, std::string_view before) {
    ChatContext context(player, now);
    const ComputerPlayer* about = nullptr;
    const ChatTexts::Intent* intent = GetTexts().Understand(text, mCommunity.GetComputerPlayers(), about);
    const bool isQuestion = text.find('?') != text.npos;
    const auto theirs = GetTexts().Letters.find(before);
    const bool isToTheirs = theirs != GetTexts().Letters.end();
    const std::string_view reply = GetTexts().ReplyIn(text);
    // The player's text counts as an answer to the computer player's letter, unless it is clearly about something else.
    const bool isReply = !intent || (!intent->IsCallForHelp && reply != "any") || (intent->IsSmallTalk && !isQuestion);
    const auto anyOf = [&](const Voiced& lines) {
        const std::vector<std::string>* own = GetTexts().Of(lines, VoiceOf(person));
        return own ? AnyOf(context.Chance, *own) : std::string();
    };
    std::string line;
    if (isToTheirs && isReply && !theirs->second.empty()) line = theirs->second.find(reply)->second;
    else if (intent) line = AnswerOf(context, *intent, person, about, about == &person);
    else if (isToTheirs && !isQuestion) line = anyOf(GetTexts().Read);
    else if ((isQuestion || before.empty()) && now - context.Record.LastLost >= DAY) {
        context.Record.LastLost = now;
        line = anyOf(GetTexts().Lost);
    }
    return Filled(line, {{"player", std::string(PlayerName(player.Base))}});
}

bool CaptainChat::IsUrgent(std::string_view text) {
    const ComputerPlayer* about = nullptr;
    const ChatTexts::Intent* intent = GetTexts().Understand(text, mCommunity.GetComputerPlayers(), about);
    return intent && intent->IsCallForHelp;
}

// ---- Visits, and what changes with time ----

// Drops the lines that were still planned when the player left. A tale that was interrupted is told another time.
static void ForgetPlans(ChatRecord& record) {
    std::set<std::string> tales;
    for (const PlannedLine& line : record.Planned)
        if (!line.Tale.empty()) tales.insert(line.Tale);
    for (const std::string& name : tales) {
        if (const auto told = record.Tales.find(name); told != record.Tales.end() && told->second > 0) --told->second;
        std::erase(record.TalesToday, name);
    }
    record.Planned.clear();
    record.Reactions.clear();
}

// Shows new players some lines as if they had just been said, since an empty channel would look as if nobody played.
void CaptainChat::ShowEarlierLines(ChatContext& context) {
    constexpr double AGO = 20;  // minutes
    const auto hasPlaces = [](std::string_view line) { return line.find('[') != line.npos; };
    std::vector<const ChatTexts::Talk*> talks;
    for (const ChatTexts::Talk& talk : GetTexts().Talks)
        if (talk.In == "sector" && talk.When.empty() && talk.Where.empty() && !talk.IsNight
            && std::ranges::none_of(talk.Say, hasPlaces))
            talks.push_back(&talk);
    if (talks.empty()) return;
    const ChatTexts::Talk& talk = *AnyOf(context.Chance, talks);
    context.Record.Said[KeyOf(talk.Say[0])] = context.Now;
    int64_t at = context.Now - Minutes(AGO);
    for (const std::string_view line : talk.Say) {
        const size_t colon = line.find(": ");
        const ComputerPlayer* who = mCommunity.GetComputerPlayers().Find(line.substr(0, colon));
        if (who) mChat.ShowEarlierLine(context.To, {at, "sector", who->Id, std::string(line.substr(colon + 2))});
        at += Minutes(context.Chance.Range(0.2f, 1.f));
    }
}

void CaptainChat::OnConnected(Player& player, int64_t now) {
    ChatRecord& record = player.Social.Chat;
    const auto isLate = [now](const PlannedLine& line) { return line.At < now - 2 * MINUTE; };
    // If the player was away for only a moment, the planned conversations continue.
    if (!record.Planned.empty() && !std::ranges::any_of(record.Planned, isLate)) return;
    ForgetPlans(record);
    const int64_t forgotten = now - Days(GetTexts().Rules.SameAgainAfterDays[0] + 1);
    std::erase_if(record.Said, [&](const auto& one) { return one.second < forgotten; });
    const bool isFirst = player.Social.LastSeen == 0;
    record.Busy = now;
    record.Next = now + (isFirst ? 5 : 1) * MINUTE;
    if (ChatContext context(player, now); isFirst && mCommunity.HasNeighbours()) ShowEarlierLines(context);
    const bool wasLongAway = now - player.Social.LastSeen > 2 * DAY;
    if (player.Social.Alliance) React(player, wasLongAway ? "hello.long" : "hello", "alliance", {0.2f, 0.7f});
    else if (!isFirst) React(player, wasLongAway ? "wave.long" : "wave", "planet", {0.5f, 2});
}

// Computer players speak once of the start of each event, and once before its end.
void CaptainChat::NoteEvents(Player& player, int64_t now) {
    constexpr struct {
        std::string_view Event, Open, Last;
        int LastHours = 0;
    } EVENTS[] = {{"table", "table.open", "table.last", 12}, {"war", "war.begins", "war.last", 1},
        {"campaign", "campaign.open", ""}, {"hunt", "hunt.open", "hunt.last", 3}};
    const auto note = [&](std::string_view occasion, int64_t date, std::string_view channel, Fill fill = {}) {
        int64_t& told = player.Social.Chat.Events[std::string(occasion)];
        if (told != date) React(player, occasion, channel, {1, 4}, std::move(fill));
        told = date;
    };
    for (const auto& row : EVENTS) {
        if (!mCommunity.IsOn(row.Event, player, now)) continue;
        const EventTime time = mCommunity.TimeOf(row.Event, player, now);
        const std::string_view channel = row.Event == "hunt" ? "planet" : "alliance";
        const int64_t untilLast = time.End - now - row.LastHours * HOUR;
        // Computer players will speak of the event's end within an hour. So it is too late to speak of its beginning.
        if (row.LastHours && untilLast >= 0 && untilLast < HOUR) continue;
        note(untilLast < 0 ? row.Last : row.Open, time.Begin, channel);
    }
    if (player.Social.Alliance) NoteWar(player, now), NoteVote(player, now);
    const Calendar& dates = mCommunity.GetCalendar();
    const EventTime coming = dates.Next("war", now);
    if (!player.Social.Alliance || !coming.Begin || coming.Begin - now >= DAY) return;
    const bool isToday = dates.DayOf(coming.Begin) == dates.DayOf(now);
    note("war.declared", coming.Begin, "alliance",
        {{"eight", isToday ? "eight this evening" : "eight tomorrow evening"}});
}

// During a war, computer players say which side is ahead, once in each visit of the player. After the war, they say who
// has won.
void CaptainChat::NoteWar(Player& player, int64_t now) {
    constexpr int TOLD_FROM = 20;
    const EventTime war = mCommunity.GetCalendar().Latest("war", now);
    if (!war.IsOpen(now) || player.Social.Alliance == mCommunity.GetAllianceScores().Enemy()) return;
    std::map<std::string, int64_t>& told = player.Social.Chat.Events;
    int64_t& last = war.IsOn(now) ? told["war.lead"] : told["war.end"];
    const int64_t moment = war.IsOn(now) ? player.Social.Visits : war.Begin;
    if (std::exchange(last, moment) == moment) return;
    const auto [ours, theirs] = mCommunity.GetAllianceScores().WarPoints(player.Social.Alliance, now);
    const Fill points{{"n", ToText(std::abs(ours - theirs))}};
    if (!war.IsOn(now)) {
        player.Social.StoryDates[ours > theirs ? story::WAR_WON : story::WAR_LOST] = now;
        return React(player, ours > theirs ? "war.won" : "war.lost", "alliance", {0.1f, 0.6f}, points);
    }
    if (std::abs(ours - theirs) >= TOLD_FROM)
        React(player, ours > theirs ? "war.ahead" : "war.behind", "alliance", {6, 15}, points);
    React(player, "war.enemy", "planet", {15, 25});
}

// Computer players speak of a vote on their leader: of its beginning, the votes until now, and the result.
void CaptainChat::NoteVote(Player& player, int64_t now) {
    const AllianceRecord* own = mCommunity.Get<Alliances>().Find(player.Social.Alliance);
    std::map<std::string, int64_t>& told = player.Social.Chat.Events;
    const auto isNews = [&](const char* what, int64_t date) { return std::exchange(told[what], date) != date; };
    const auto points = [](int64_t stay, int64_t go) { return Fill{{"stay", ToText(stay)}, {"go", ToText(go)}}; };
    const auto over = player.Social.StoryDates.find(story::VOTE_OVER);
    const bool isKnown = over != player.Social.StoryDates.end();
    if (own && own->LastVote == mCommunity.GetComputerPlayers().VoteTime(mCommunity.GetCalendar(), now).Begin) {
        const auto count = [&](int vote) {
            return std::ranges::count(own->Votes, vote, &std::pair<const int, int>::second);
        };
        if (own->Votes.contains(player.Id)) return;
        if (isNews("vote", own->LastVote)) React(player, isKnown ? "vote.again" : "vote", "alliance", {0.3f, 2});
        else if (isNews("vote.count", player.Social.Visits))
            React(player, "vote.count", "alliance", {2, 5}, points(count(0), count(1)));
        return;
    }
    if (!isKnown || !isNews("vote.end", over->second)) return;
    if (player.Social.Joined > over->second || now - over->second > 2 * DAY) return;
    React(player, "vote.end", "alliance", {0.1f, 1});
    if (!told.contains("vote.stay")) return;  // older versions didn't save the numbers of votes
    const int64_t stay = told["vote.stay"], go = told["vote.go"];
    const char* how = stay >= go ? "vote.waits" : "vote.late";
    React(player, told["vote.led"] ? "vote.chose" : how, "alliance", {1, 4}, points(stay, go));
}

int64_t CaptainChat::RunDueWork(Player& player, int64_t now) {
    constexpr int64_t LOOK_AGAIN = 5000, SOON = 2 * MINUTE;
    ChatContext context(player, now);
    ChatRecord& record = context.Record;
    // During a battle or a lesson, computer players only answer the player.
    const bool isBusy = mCommunity.IsBusy(player);
    if (isBusy) {
        for (PlannedLine& line : record.Planned)
            if (!line.IsAnswer) line.At = std::max(line.At + LOOK_AGAIN, now + LOOK_AGAIN);
        record.Busy = std::max(record.Busy, now + LOOK_AGAIN);
    } else NoteEvents(player, now);
    std::ranges::stable_sort(record.Planned, {}, &PlannedLine::At);
    while (!record.Planned.empty() && record.Planned.front().At <= now) {
        const PlannedLine line = std::move(record.Planned.front());
        record.Planned.erase(record.Planned.begin());
        mChat.Say(player, line);
        mCommunity.SaveSoon(player);
    }
    if (isBusy) return now + LOOK_AGAIN;
    std::erase_if(record.Heard, [now](int64_t date) { return date < now - HOUR; });
    // Comments on a raid, such as "They ran!", are dropped if the player was busy for a minute after the raid.
    std::erase_if(record.Reactions, [now](const ChatReaction& reaction) {
        return reaction.Occasion.starts_with("raid.") && reaction.At < now - MINUTE;
    });
    std::ranges::stable_sort(record.Reactions, {}, &ChatReaction::At);
    if (!record.Reactions.empty() && record.Reactions.front().At <= now && record.Busy <= now) {
        const ChatReaction reaction = std::move(record.Reactions.front());
        record.Reactions.erase(record.Reactions.begin());
        Speak(context, reaction);
        return now;
    }
    const bool hasNews = !record.Reactions.empty() && record.Reactions.front().At < now + SOON;
    if (now >= record.Next && now >= record.Busy && !hasNews) return SpeakOfAnything(context), now;
    int64_t next = std::max({record.Next, record.Busy, now + 1000});
    if (!record.Planned.empty()) next = std::min(next, record.Planned.front().At);
    if (!record.Reactions.empty()) next = std::min(next, std::max(record.Reactions.front().At, record.Busy));
    return next;
}

}  // namespace qd::server
