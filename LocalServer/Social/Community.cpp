#include "LocalServer/Social/Community.h"
#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"

namespace qd::server {

Community::Community(ServerCore& core, Battles& battles, Maps& maps, std::span<const MakeService> services)
    : mCore(core), mBattles(battles), mMaps(maps) {
    for (const auto make : services) mServices.push_back(make(*this));
    mAlliances = &Get<Alliances>();
}

Community::~Community() = default;

bool Community::Load(const std::string& folder, std::string& problem) {
    mFolder = folder;
    try {
        const Json people = Read("People"), calendar = Read("Calendar");
        mPeople.Load(people);
        mCalendar.Load(calendar);
        mAllianceScores.Load(calendar);
        mAlliances->Load(people);
    } catch (const std::exception& error) {  // a part of the document is missing or has a wrong type
        return problem = folder + ": " + error.what(), false;
    }
    int64_t& begin = Record().Begin;
    if (begin == 0) begin = Calendar::MidnightBefore(Clock::UnixMilliseconds());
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
    mConnections.clear();
}

void Community::SetDay(int day, double hour) {
    mCalendar.SetDay(day, hour, Clock::UnixMilliseconds());
    const int64_t before = std::exchange(Record().Begin, mCalendar.Begin());
    for (const auto& player : mCore.GetWorld().Players())
        if (player->Social.Since) player->Social.Since += Record().Begin - before;
    SaveSoon();
    RunDueWorkSoon();
}

// ---- What clients say ----

bool Community::HandleLine(Player& player, std::string_view line) {
    const Words words = Split(line, ' ');
    for (const auto& service : mServices) {
        if (!service->Knows(words[0])) continue;
        service->HandleLine(player, words, line);
        return true;
    }
    return false;
}

bool Community::HandleOrder(Player& player, std::string_view line) {
    const Words words = Split(line, ' ');
    int id = 0;
    if (words.size() != 3 || words[0] != "c" || !FromText(words[1], id)) return false;
    BaseObject* object = player.Base.Find(id);
    if (!object) return false;
    BaseChange base = Change(player);
    for (const auto& service : mServices) {
        const char* reason = service->HandleOrder(player, base, *object, Split(words[2], ','));
        if (reason == SocialService::NOT_HANDLED) continue;
        if (reason) base.Tell('v', id, "ad", reason);
        TellBase(player, base);
        SaveSoon(player);
        return true;
    }
    return false;
}

// ---- Who is there ----

void Community::OnConnected(Player& player, Connecting how) {
    if (player.Social.Since == 0) player.Social.Since = Clock::UnixMilliseconds();
    if (how == Connecting::FIRST_TIME && mConnections[player.Id]++ == 0) ++player.Social.Visits;
    for (const auto& service : mServices) service->OnConnected(player);
    RunDueWorkSoon();
}

void Community::OnDisconnected(Player& player) {
    const auto count = mConnections.find(player.Id);
    if (count == mConnections.end() || --count->second > 0) return;
    mConnections.erase(count);
    player.Social.LastSeen = Clock::UnixMilliseconds();
    SaveSoon(player);
    for (const auto& service : mServices) service->OnDisconnected(player);
}

void Community::Rename(Player& player) {
    for (const auto& service : mServices) service->Rename(player);
}

std::vector<Player*> Community::OnlinePlayers() const {
    std::vector<Player*> players;
    for (const auto& [id, connections] : mConnections) players.push_back(mCore.GetWorld().Find(id));
    return players;
}

bool Community::HasNeighbours() const { return mCore.GetOptions().HasNeighbours; }

static void SetAlliance(Profile& profile, const AllianceRecord* alliance) {
    if (!alliance) return;
    profile.AllianceId = ToText(alliance->Id);
    profile.AllianceTag = alliance->Tag;
    profile.AllianceName = alliance->Name;
}

int Community::AllianceOf(int person) const { return mAlliances->AllianceOf(person); }

std::string_view Community::TagOf(int alliance) const {
    const AllianceRecord* known = mAlliances->Find(alliance);
    return known ? std::string_view(known->Tag) : std::string_view();
}

Profile Community::FindPerson(std::string_view idOrName, const Player& viewer) const {
    if (int id = 0; FromText(idOrName, id)) return ProfileOf(id, viewer);
    const auto isMeant = [&](std::string_view name) { return EqualIgnoringCase(NameWithUnderscores(name), idOrName); };
    for (const auto& player : mCore.GetWorld().Players())
        if (isMeant(PlayerName(player->Base))) return ProfileOf(player->Id, viewer);
    for (const ComputerPlayer& person : mPeople.All())
        if (isMeant(person.Name)) return ProfileOf(person.Id, viewer);
    return {};
}

bool Community::IsBusy(const Player& player) const {
    const auto isGoingOn = [](const Fight& fight) { return fight.BattleId != 0; };
    return std::ranges::any_of(player.Base.Fights, isGoingOn) || mCore.IsLearning(player);
}

EventTime Community::TimeOf(std::string_view event, const Player& player, int64_t now) const {
    if (event == "vote") return mPeople.VoteTime(mCalendar, now);
    const HuntTime& hunt = player.Base.LastHunt;
    return event == "hunt" ? EventTime{hunt.Begin, hunt.End, hunt.Closes} : mCalendar.Latest(event, now);
}

// Whether the player can take part in the event now.
bool Community::IsOn(std::string_view event, const Player& player, int64_t now) const {
    if (!TimeOf(event, player, now).IsOn(now)) return false;
    const int bridge = BaseChange(const_cast<Player&>(player).Base, mCore.GetDefinitions()).BridgeLevel();
    if (bridge < (event == "campaign" ? 4 : 3)) return false;
    return event == "hunt" || event == "campaign" || player.Social.Alliance != 0;
}

void Community::OnPlayerAction(Player& player, const PlayerAction& action) {
    const ServerCore::Hold answers(mCore);
    mAllianceScores.OnPlayerAction(player, action);
    for (const auto& service : mServices) service->OnPlayerAction(player, action);
}

void Community::EndFight(Player& player, const Fight& fight, int outcome) {
    for (const auto& service : mServices) service->EndFight(player, fight, outcome);
}

void Community::NoteFight(Player& player, const Fight& fight, const battle::Battle& battle, int captain) {
    const auto own = std::ranges::find(battle.Fleets, player.Id, &battle::Fleet::Player);
    const int outcome = own == battle.Fleets.end() ? 2 : battle.OutcomeFor(own->Side);
    if (outcome == 2 || (fight.Fleet && outcome == 0)) return;
    const BaseChange base(player.Base, mCore.GetDefinitions());
    PlayerAction action{.Enemy = fight.Enemy, .Captain = captain, .Battle = ToText(fight.BattleId)};
    if (!fight.Fleet) action.Is = outcome == 1 ? PlayerAction::Kind::RAID_WON : PlayerAction::Kind::RAID_LOST;
    action.IsBase = fight.Fleet && base.Known.FindBase(fight.Enemy);
    action.Medals = own->Medals;
    OnPlayerAction(player, action);
}

Profile Community::ProfileOf(int id, const Player& viewer, int planet) const {
    const int64_t now = Clock::UnixMilliseconds();
    if (const Player* player = mCore.GetWorld().Find(id)) {
        Profile profile{.Id = id, .Name = std::string(PlayerName(player->Base)), .Home = player->HomePlanet};
        if (const BaseObject* info = player->Base.Find("PlayerInfo")) {
            profile.VipRank = TextIn(info->Values, "vipRank");
            profile.Level = NumberIn(info->Values, "playerLevel");
        }
        profile.Medals = player->Social.Medals;
        SetAlliance(profile, mAlliances->Find(player->Social.Alliance));
        profile.IsOnline = IsOnline(*player);
        profile.LastSeen = profile.IsOnline ? now : player->Social.LastSeen;
        return profile;
    }
    const ComputerPlayer* person = mPeople.Find(id);
    if (!person) return {};
    Profile profile{.Id = id, .Name = person->Name, .Home = planet ? planet : viewer.HomePlanet};
    profile.Level = mMaps.LevelOfCaptain(profile.Home, id);
    profile.Medals = mPeople.MedalsOf(*person, mCalendar, now);
    SetAlliance(profile, mAlliances->Find(AllianceOf(id)));
    profile.IsOnline = mPeople.IsOnline(*person, mCalendar, now);
    profile.LastSeen = mPeople.LastSeen(*person, mCalendar, now);
    return profile;
}

int Community::PlaceOf(const Player& player) const {
    const int64_t now = Clock::UnixMilliseconds();
    int place = 1;
    for (const ComputerPlayer& person : mPeople.All())
        place += mPeople.MedalsOf(person, mCalendar, now) >= player.Social.Medals;
    for (const auto& other : mCore.GetWorld().Players()) place += other->Social.Medals > player.Social.Medals;
    return place;
}

std::string PlainName(std::string_view name) {
    constexpr std::string_view SIGNS = ",:;|@~";
    std::string plain(name);
    for (char& letter : plain)
        if (static_cast<unsigned char>(letter) < ' ' || SIGNS.find(letter) != SIGNS.npos) letter = '.';
    return plain;
}

std::string NameWithUnderscores(std::string_view name) {
    std::string word = PlainName(name);
    std::ranges::replace(word, ' ', '_');
    return word.empty() ? "_" : word;
}

// ---- What services do ----

CommunityRecord& Community::Record() const { return mCore.GetWorld().Community; }
void Community::SaveSoon() { mCore.SaveAtOnce(); }
void Community::SaveSoon(Player& player) {
    mCore.SaveSoon(player);
    mCore.SaveAtOnce();
}
void Community::TellBase(Player& player, const std::string& lines) { mCore.TellPlayer(player, lines); }
void Community::TellBase(Player& player, const BaseChange& base) {
    if (!base.Lines.empty()) TellBase(player, base.Lines);
}
BaseChange Community::Change(Player& player) const { return {player.Base, mCore.GetDefinitions()}; }

void Community::Tell(const Player& player, std::string_view line, ServerCore::Devices devices) {
    if (OnLineSent) OnLineSent(player, line);
    mCore.TellSocial(player, line, devices);
}

void Community::RunDueWorkSoon() {
    mNext.Clear();
    mNext.Set(0, [this] { RunDueWork(); });
}

int64_t Community::RunDueWork() {
    const ServerCore::Hold answers(mCore);
    const int64_t now = Clock::UnixMilliseconds();
    int64_t next = SocialService::NEVER;
    for (const auto& service : mServices) next = std::min(next, service->RunDueWork(now));
    mNext.Clear();
    if (next != SocialService::NEVER)
        mNext.Set(static_cast<double>(std::max<int64_t>(next - now, 0)) / 1000, [this] { RunDueWork(); });
    return next;
}

}  // namespace qd::server
