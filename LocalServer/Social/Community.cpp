#include "LocalServer/Social/Community.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Social/Gifts.h"
#include "LocalServer/Social/Profiles.h"
#include "LocalServer/Social/Shop.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <ctime>

namespace qd::server {
namespace {

template <class Service> std::unique_ptr<SocialService> Make(Community& community) {
    return std::make_unique<Service>(community);
}

// Whoever adds a service adds it here.
constexpr std::unique_ptr<SocialService> (*SERVICES[])(Community&) = {&Make<Profiles>, &Make<Shop>, &Make<Gifts>};

int64_t LastMidnight(int64_t date) {  // by the clock of this device
    const std::time_t seconds = date / 1000;
    std::tm day{};
    localtime_r(&seconds, &day);
    return date - date % 1000 - 1000 * (day.tm_hour * 3600 + day.tm_min * 60 + day.tm_sec);
}

}  // namespace

Community::Community(LocalServer& server) : mServer(server) {
    for (const auto make : SERVICES) mServices.push_back(make(*this));
}

Community::~Community() = default;

bool Community::Load(const std::string& folder, std::string& problem) {
    mFolder = folder;
    try {
        mPeople.Load(Read("People"));
        mCalendar.Load(Read("Calendar"));
    } catch (const std::exception& error) {  // a part is missing or of another kind
        return problem = folder + ": " + error.what(), false;
    }
    int64_t& begin = Record().Begin;
    if (begin == 0) begin = LastMidnight(Clock::UnixMilliseconds());
    mCalendar.SetBegin(begin);
    return true;
}

Json Community::Read(std::string_view name) const {
    const std::string path = fmt::format("{}/{}.json", mFolder, name);
    std::string text, problem;
    Json json;
    if (!ReadFile(path, text, &problem) || !ParseJson(text, json, &problem))
        Console::Problem(path + " can't be read: " + problem);
    return json;
}

void Community::Clear() {
    mNext.Clear();
    mHere.clear();
}

void Community::SetDay(int day, double hour) {
    const int64_t since = mCalendar.Date(day, hour) - mCalendar.Begin();
    mCalendar.SetBegin(Record().Begin = Clock::UnixMilliseconds() - since);
    SaveSoon();
    FollowSoon();
}

// ---- What clients say ----

bool Community::Hear(Player& player, std::string_view line) {
    const Words words = Split(line, ' ');
    for (const auto& service : mServices) {
        if (!service->Knows(words[0])) continue;
        service->Hear(player, words, line);
        return true;
    }
    return false;
}

bool Community::Obey(Player& player, std::string_view line) {
    const Words words = Split(line, ' ');
    int id = 0;
    if (words.size() != 3 || words[0] != "c" || !FromText(words[1], id)) return false;
    BaseObject* object = player.Base.Find(id);
    if (!object) return false;
    BaseChange base(player.Base, mServer.GetDefinitions());
    for (const auto& service : mServices) {
        const char* reason = service->Obey(player, base, *object, Split(words[2], ','));
        if (reason == SocialService::NOT_MINE) continue;
        if (reason) base.Tell('v', id, "ad", reason);
        if (!base.Lines.empty()) TellBase(player, base.Lines);
        SaveSoon(player);
        return true;
    }
    return false;
}

// ---- Who is there ----

void Community::Arrive(Player& player) {
    if (player.Social.Since == 0) player.Social.Since = Clock::UnixMilliseconds();
    ++mHere[player.Id];
    for (const auto& service : mServices) service->Arrive(player);
    FollowSoon();
}

void Community::Depart(Player& player) {
    const auto here = mHere.find(player.Id);
    if (here == mHere.end() || --here->second > 0) return;
    mHere.erase(here);
    player.Social.LastSeen = Clock::UnixMilliseconds();
    SaveSoon(player);
    for (const auto& service : mServices) service->Depart(player);
}

std::vector<Player*> Community::Here() {
    std::vector<Player*> players;
    for (const auto& [id, connections] : mHere) players.push_back(mServer.GetWorld().Find(id));
    return players;
}

bool Community::AreNeighboursAwake() const { return mServer.GetRules().HasNeighbours; }

Profile Community::ProfileOf(int id, const Player& viewer) const {
    const int64_t now = Clock::UnixMilliseconds();
    if (const Player* player = mServer.GetWorld().Find(id)) {
        Profile profile{.Id = id, .Name = std::string(PlayerName(player->Base)), .Home = player->HomePlanet};
        if (const BaseObject* info = player->Base.Find("PlayerInfo")) {
            profile.VipRank = TextIn(info->Values, "vipRank");
            profile.Level = NumberIn(info->Values, "playerLevel");
        }
        profile.Medals = player->Social.Medals;
        profile.IsOnline = IsHere(*player);
        profile.LastSeen = profile.IsOnline ? now : player->Social.LastSeen;
        return profile;
    }
    const Person* person = mPeople.Find(id);
    if (!person) return {};
    Profile profile{.Id = id, .Name = person->Name, .Home = viewer.HomePlanet};
    profile.Level = mServer.GetMaps().LevelOfCaptain(viewer.HomePlanet, id);
    profile.Medals = mPeople.MedalsOf(*person, mCalendar, now);
    profile.IsOnline = mPeople.IsOnline(*person, mCalendar, now);
    profile.LastSeen = mPeople.LastSeen(*person, mCalendar, now);
    return profile;
}

std::string PlainName(std::string_view name) {
    constexpr std::string_view SIGNS = ",:;|@~";
    std::string plain(name);
    for (char& letter : plain)
        if (static_cast<unsigned char>(letter) < ' ' || SIGNS.find(letter) != SIGNS.npos) letter = '.';
    return plain;
}

std::string WordOf(std::string_view name) {
    std::string word = PlainName(name);
    std::ranges::replace(word, ' ', '_');
    return word.empty() ? "_" : word;
}

// ---- What services do ----

CommunityRecord& Community::Record() { return mServer.GetWorld().Community; }
void Community::SaveSoon() { mServer.SaveSoon(); }
void Community::SaveSoon(Player& player) { mServer.SaveSoon(player); }
void Community::TellBase(Player& player, const std::string& lines) { mServer.TellPlayer(player, lines); }

void Community::Tell(const Player& player, std::string_view line) {
    if (OnTold) OnTold(player, line);
    mServer.TellSocial(player, line);
}

void Community::FollowSoon() {
    mNext.Clear();
    mNext.Set(0, [this] { Follow(); });
}

void Community::Follow() {
    const int64_t now = Clock::UnixMilliseconds();
    int64_t next = SocialService::NEVER;
    for (const auto& service : mServices) next = std::min(next, service->Follow(now));
    mNext.Clear();
    if (next == SocialService::NEVER) return;
    mNext.Set(static_cast<double>(std::max<int64_t>(next - now, 0)) / 1000, [this] { Follow(); });
}

}  // namespace qd::server
