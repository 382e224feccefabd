#include "LocalServer/World/World.h"
#include "LocalServer/Battle/Armoury.h"
#include "LocalServer/World/Record.h"
#include "LocalServer/World/Start.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include <filesystem>
#include <fmt/format.h>
#include <openssl/evp.h>

namespace qd::server {
namespace {

// The wire's letter for each kind of value.
constexpr std::pair<char, Value::Kind> KINDS[] = {{'b', Value::Kind::BOOL}, {'i', Value::Kind::INT},
    {'l', Value::Kind::LONG}, {'f', Value::Kind::FLOAT}, {'s', Value::Kind::TEXT}};

char LetterOf(const Value& value) {
    return std::ranges::find(KINDS, value.GetKind(), &std::pair<char, Value::Kind>::second)->first;
}

Value ReadWireValue(const Json& json) {  // ["i", 5]
    const Json& value = json.at(1);
    switch (json.at(0).get_ref<const std::string&>().at(0)) {
        case 'b': return value.get<bool>();
        case 'i': return value.get<int>();
        case 'l': return Value(value.get<int64_t>());
        case 'f': return value.get<float>();
        case 's': return value.get<std::string>();
        default: throw std::runtime_error("there is no such kind of value: " + json.dump());
    }
}

Properties ReadProperties(const Json& json) {
    Properties properties;
    for (const auto& [key, value] : json.items()) properties.emplace_back(key, ReadWireValue(value));
    return properties;
}

Json WriteProperties(const Properties& properties) {
    Json json = Json::object();
    for (const auto& [key, value] : properties) json[key] = {std::string(1, LetterOf(value)), ToJson(value)};
    return json;
}

std::map<std::string, int> ReadCargo(const Json& voyage) {
    if (!voyage.contains("loaded")) return voyage.value("cargo", std::map<std::string, int>());
    return {{voyage.at("cargo"), voyage["loaded"]}};  // there was one kind at a time
}

Voyage ReadVoyage(const Json& json) {
    const std::vector<float> way = json.at("way");
    return {json.at("fleet"), json.at("map"),
        {{way.at(0), way.at(1)}, {way.at(2), way.at(3)}, json.at("begin"), json.at("end")}, json.at("warpsTo"),
        json.at("order"), json.at("wish"), json.at("battle"), json.at("against"), json.at("safeUntil"),
        json.at("stays"), ReadCargo(json), json.value("digs", false)};
}

Json WriteVoyage(const Voyage& voyage) {
    const Way& way = voyage.Course;
    return {{"fleet", voyage.Fleet}, {"map", voyage.Map}, {"way", {way.From.x, way.From.y, way.To.x, way.To.y}},
        {"begin", way.Begin}, {"end", way.End}, {"warpsTo", voyage.WarpsTo}, {"order", voyage.Order},
        {"wish", voyage.Wish}, {"battle", voyage.Battle}, {"against", voyage.Against}, {"safeUntil", voyage.SafeUntil},
        {"stays", voyage.IsStaying}, {"cargo", voyage.Cargo}, {"digs", voyage.IsDigging}};
}

// what new players' ships have in their slots: far from all that comes later
constexpr int FIRST_PART = 100000;

Base ReadBase(const Json& json) {
    Base base;
    const Json& home = json.at("home");
    home.at("at").get_to(base.HomeAt);
    home.at("size").get_to(base.HomeSize);
    home.at("look").get_to(base.HomeLook);
    if (base.HomeAt.size() != 2 || base.HomeSize.size() != 2)
        throw std::runtime_error("a home has two numbers for its place and two for its size");
    json.at("powerDistance").get_to(base.PowerDistance);
    for (const Json& one : json.at("objects")) {
        BaseObject object{one.at("id"), one.at("type"), one.value("at", std::vector<int>()), {},
            one.value("fitted", std::vector<int>())};
        if (one.contains("work")) {
            const Json& work = one["work"];
            object.Work = {work.at(0), work.at(1), work.at(2)};
            if (work.size() > 4) {
                work[3].get_to(object.Work.About);
                work[4].get_to(object.Work.Paid);
            }
            if (work.size() > 5) RecordReader::Read(work[5], object.Work.Help);
        }
        object.Slots = one.value("slots", std::vector<std::string>());
        object.Rotation = one.value("rotation", 0);
        object.Since = one.value("since", int64_t());
        object.Stopped = one.value("stopped", int64_t());
        object.IsToPlace = one.value("toPlace", false);
        if (one.contains("props")) object.Values = ReadProperties(one.at("props"));
        if (object.Id < FIRST_PART) base.NextId = std::max(base.NextId, object.Id + 1);
        base.Objects.push_back(std::move(object));
    }
    base.NextId = std::max(base.NextId, json.value("nextId", 100));
    base.NextRaid = json.value("nextRaid", int64_t());
    base.RaidWave = json.value("raidWave", 0);
    base.IsRaidSeen = json.value("isRaidSeen", true);
    if (const Json hunted = json.value("hunted", Json()); hunted.size() == 3)
        base.Hunted = {hunted[0], hunted[1], hunted[2]};
    if (const Json stirred = json.value("stirred", Json()); stirred.size() == 3)
        base.Stirred = {stirred[0], stirred[1], stirred[2]};
    if (const Json today = json.value("today", Json()); today.size() == 2) base.Today = {today[0], today[1]};
    for (const Json& fight : json.value("fights", Json::array()))
        base.Fights.push_back({fight.at(0), fight.at(1), fight.at(2), 0,
            fight.size() > 3 ? fight[3].get<std::string>() : "", fight.size() > 4 ? fight[4].get<int>() : 0});
    for (const Json& voyage : json.value("voyages", Json::array())) base.Voyages.push_back(ReadVoyage(voyage));
    base.Reports = json.value("reports", base.Reports);
    int partId = FIRST_PART;
    for (const Json& one : json.at("objects"))  // new ships: "parts": {"LB_01": "GunA"}
        if (one.contains("parts"))
            for (const auto& [slot, part] : one["parts"].items()) {
                base.Objects.push_back({partId, part, {}, {}, {}});
                BaseObject& ship = *base.Find(one.at("id").get<int>());
                ship.Slots.push_back(slot);
                ship.Fitted.push_back(partId++);
            }
    for (const auto& [type, properties] : json.at("types").items())
        base.Types.emplace_back(type, ReadProperties(properties));
    return base;
}

Json WriteBase(const Base& base) {
    Json json{{"home", {{"at", base.HomeAt}, {"size", base.HomeSize}, {"look", base.HomeLook}}},
        {"powerDistance", base.PowerDistance}, {"nextId", base.NextId}, {"nextRaid", base.NextRaid},
        {"raidWave", base.RaidWave}, {"isRaidSeen", base.IsRaidSeen}, {"reports", base.Reports},
        {"hunted", {base.Hunted.Begin, base.Hunted.End, base.Hunted.Closes}},
        {"stirred", {base.Stirred.Phase, base.Stirred.Victories, base.Stirred.End}},
        {"today", {base.Today.Day, base.Today.Done}}, {"objects", Json::array()}, {"types", Json::object()}};
    for (const BaseObject& object : base.Objects) {
        if (object.DraftOf) continue;
        json["objects"].push_back({{"id", object.Id}, {"type", object.Type}, {"at", object.At},
            {"props", WriteProperties(object.Values)}, {"fitted", object.Fitted}});
        Json& written = json["objects"].back();
        if (const Activity& work = object.Work; !work.Tag.empty() || !work.About.empty())
            written["work"] = {work.Tag, work.Seconds, work.End, work.About, work.Paid, WriteRecord(work.Help)};
        if (!object.Slots.empty()) written["slots"] = object.Slots;
        if (object.Rotation) written["rotation"] = object.Rotation;
        if (object.Since) written["since"] = object.Since;
        if (object.Stopped) written["stopped"] = object.Stopped;
        if (object.IsToPlace) written["toPlace"] = true;
    }
    for (const Fight& fight : base.Fights)
        json["fights"].push_back({fight.Fleet, fight.Enemy, fight.Seed, fight.Whose, fight.Captain});
    for (const Voyage& voyage : base.Voyages) json["voyages"].push_back(WriteVoyage(voyage));
    for (const auto& [type, properties] : base.Types) json["types"][type] = WriteProperties(properties);
    return json;
}

Player ReadPlayer(const Json& json) {
    return {json.at("id"), json.at("home"), json.at("installed"), json.at("credentials"), json.at("accountSettings"),
        json.at("clientSettings"), ReadBase(json.at("base")), json.value("invitedBy", 0),
        json.value("news", std::vector<std::string>()), ReadRecord<SocialRecord>(json.value("social", Json::object()))};
}

Json WritePlayer(const Player& player) {
    return {{"id", player.Id}, {"home", player.HomePlanet}, {"installed", player.InstallTime},
        {"credentials", player.Credentials}, {"accountSettings", player.AccountSettings},
        {"clientSettings", player.ClientSettings}, {"base", WriteBase(player.Base)}, {"invitedBy", player.InvitedBy},
        {"news", player.News}, {"social", WriteRecord(player.Social)}};
}

constexpr int VERSION = 2;

// Planets are numbered within their sector, whose own map has the round number. There are six such sectors.
int HomeOf(int number) { return 100 + number % 99 + 1 + number / 99 * 100; }

std::string DigestOf(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr);
    return fmt::format("{:02x}", fmt::join(digest, digest + size, ""));
}

// ---- The two files of what players have done: the last one, and the one before it ----

constexpr std::string_view BEFORE = ".before", SUM = "{\"sum\":\"";  // of all that follows the sum and its comma

struct SavedFile {
    bool IsThere = false, IsWhole = false;
    Json Document = Json::object();  // empty when it can't be read

    // False when it can't be opened.
    [[nodiscard]] bool Read(const std::string& path, std::string& problem) {
        std::error_code error;
        IsThere = std::filesystem::exists(path, error);
        if (error) return problem = path + ": " + error.message(), false;
        std::string text;
        if (!IsThere) return true;
        if (!ReadFile(path, text, &problem)) return false;
        if (!ParseJson(text, Document) || !Document.is_object() || Document.value("version", Json()) != VERSION
            || !Document.value("players", Json()).is_array())
            return Document = Json::object(), true;
        const size_t end = text.starts_with(SUM) ? text.find(',') : text.npos;
        // one that was written by hand has none
        IsWhole = end == text.npos
            || text.compare(SUM.size(), end - SUM.size() - 1, DigestOf(text.substr(end + 1))) == 0;
        return true;
    }
};

// What killed programs were writing.
void RemoveRests(const std::string& path) {
    const std::filesystem::path whole(path);
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(whole.parent_path(), ignored))
        if (const std::string name = entry.path().filename();
            name.starts_with(whole.filename().string() + ".") && name.ends_with(".new"))
            std::filesystem::remove(entry.path(), ignored);
}

// Nothing is ever put in the place of another one.
std::string PutAside(const std::string& path) {
    std::string aside = path + ".broken";
    for (int i = 2; std::filesystem::exists(aside); ++i) aside = fmt::format("{}.broken-{}", path, i);
    std::error_code error;
    std::filesystem::rename(path, aside, error);
    return error ? path : aside;
}

// Writes the new file in the place of the last one, which becomes the one before. Either of them stays as it is until
// the new one is whole: two names of one file would be lost together.
bool Replace(const std::string& path, const std::string& text, std::string& problem) {
    const std::string before = path + std::string(BEFORE), held = before + ".new";
    std::error_code error, ignored;
    std::filesystem::remove(held, ignored);
    std::filesystem::create_hard_link(path, held, error);
    if (error) std::filesystem::copy_file(path, held, error);  // not every disk has links
    const bool isWritten = WriteFile(path, text, &problem);
    if (isWritten && !error) std::filesystem::rename(held, before, ignored);
    else std::filesystem::remove(held, ignored);
    return isWritten;
}

}  // namespace

BaseObject* Base::Find(std::string_view type) {
    const auto found = std::ranges::find(Objects, type, &BaseObject::Type);
    return found == Objects.end() ? nullptr : &*found;
}

BaseObject* Base::Find(int id) {
    const auto found = std::ranges::find(Objects, id, &BaseObject::Id);
    return found == Objects.end() ? nullptr : &*found;
}

Voyage* Base::FindVoyage(int fleet) {
    const auto found = std::ranges::find(Voyages, fleet, &Voyage::Fleet);
    return found == Voyages.end() ? nullptr : &*found;
}

bool World::Load(const std::string& world, const std::string& progress, std::string& problem) {
    mProgress = progress;
    FinishSaving();
    mPlayers.clear();
    mTexts.clear();
    Beaten.clear();
    Community = {};
    Damage.clear();
    LastDate = {};
    try {
        mStarter = ReadBase(battle::ReadDocument(world));
    } catch (const std::exception& error) {  // a part is missing or of another kind
        return problem = "The base in " + world + " can't be used: " + error.what(), false;
    }
    return progress.empty() || LoadProgress(problem);
}

size_t World::Take(const Json& saved) {
    size_t damaged = 0;
    const auto read = [&](const auto& part) {
        try {
            part();
        } catch (const std::exception& error) {  // something is missing or of another kind
            Console::Warning(fmt::format("A part of what was saved can't be read: {}", error.what()));
            ++damaged;
        }
    };
    for (const Json& one : saved.value("players", Json::array()))
        read([&] {
            Player player = ReadPlayer(one);
            if (mTexts.contains(player.Id)) return;
            AddWhatIsNew(player.Base);
            MoveHome(player);
            player.IsSaved = true;
            mTexts[player.Id] = WriteJson(one);
            mPlayers.push_back(std::make_unique<Player>(std::move(player)));
        });
    if (Beaten.empty()) read([&] { Beaten = saved.value("beaten", Beaten); });
    if (Community.Begin == 0)
        read([&] { Community = ReadRecord<CommunityRecord>(saved.value("community", Json::object())); });
    read([&] {
        const std::vector<int64_t> date = saved.value("date", std::vector<int64_t>{0, 0});
        if (date.at(1) > LastDate.Date) LastDate = {date[0], date[1]};
    });
    return damaged;
}

bool World::LoadProgress(std::string& problem) {
    RemoveRests(mProgress);
    SavedFile last, before;
    if (!last.Read(mProgress, problem)) return false;
    if (last.IsWhole && Take(last.Document) == 0) return true;
    if (!before.Read(mProgress + std::string(BEFORE), problem)) return false;
    const bool isLastBetter = last.IsWhole || (!before.IsWhole && !last.Document.empty());
    const SavedFile &better = isLastBetter ? last : before, &other = isLastBetter ? before : last;
    size_t lost = last.IsWhole ? 1 : Take(better.Document);
    if (lost > 0 && !other.Document.empty()) lost = Take(other.Document);
    std::ranges::sort(mPlayers, {}, [](const auto& player) { return player->Id; });
    if (!last.IsThere) return true;
    std::string_view rest = "You go on from the save before it.";
    if (!before.IsThere) rest = "It was read as far as possible.";
    if (lost > 0) rest = "What can't be read begins anew.";
    if (mPlayers.empty()) rest = "Nothing of it can be read, so all begins anew.";
    Damage = fmt::format("The saved game was damaged. {} The damaged file is kept: {}", rest, PutAside(mProgress));
    Console::Warning(Damage);
    return true;
}

void World::MendDates() {
    const int64_t now = Clock::UnixMilliseconds();
    for (const auto& player : mPlayers) {
        for (BaseObject& object : player->Base.Objects) {
            object.Since = std::min(object.Since, now);
            object.Stopped = std::min(object.Stopped, now);
            object.Work.End = std::min(object.Work.End, now + static_cast<int64_t>(object.Work.Seconds * 1000));
        }
        player->Base.Today.Day = std::min(player->Base.Today.Day, now / Today::LENGTH);
    }
}

bool World::Save() {
    if (mProgress.empty()) return true;
    if (IsWriting()) return false;
    // Who changes again meanwhile is copied again, so in the end all are as they are now.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(2);
    for (const auto& player : mPlayers) {
        if (std::exchange(player->IsSaved, true)) continue;
        mCopies.insert_or_assign(player->Id, *player);
        if (std::chrono::steady_clock::now() > end) return false;
    }
    std::erase_if(Beaten, [](const auto& one) { return one.second < Clock::UnixMilliseconds() - 3'600'000; });
    mSaving = std::async(
        std::launch::async, [this, changed = std::exchange(mCopies, {}), beaten = Beaten, community = Community] {
            Write(changed, beaten, community);
            if (OnWritten) OnWritten();
        });
    return true;
}

void World::Write(const std::map<int, Player>& changed, const std::map<std::string, int64_t>& beaten,
    const CommunityRecord& community) {
    for (const auto& [id, player] : changed) mTexts[id] = WriteJson(WritePlayer(player));
    const LastingDate::Moment now = LastingDate::Now();
    std::string text = fmt::format("\"version\":{},\"date\":[{},{}],\"players\":[", VERSION, now.Device, now.Date);
    for (const auto& [id, player] : mTexts) (text += player) += ",\n";
    if (!mTexts.empty()) text.resize(text.size() - 2);
    text += "],\"beaten\":" + WriteJson(beaten) + ",\"community\":" + WriteJson(WriteRecord(community)) + "}";
    mProblem.clear();
    if (!Replace(mProgress, fmt::format("{}{}\",", SUM, DigestOf(text)) + text, mProblem))
        Console::Problem("What players have done can't be saved: " + mProblem);
}

bool World::IsWriting() const {
    return mSaving.valid() && mSaving.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void World::FinishSaving() {
    if (mSaving.valid()) mSaving.wait();
}

int RestSeconds(const Player& player) {
    return static_cast<int>((player.Social.Shop.RestUntil - Clock::UnixMilliseconds()) / 1000);
}

bool World::IsBeaten(const std::string& id) const {
    const auto found = Beaten.find(id);
    return found != Beaten.end() && found->second > Clock::UnixMilliseconds();
}

std::string World::Seal(std::string_view kind, std::string_view credential) {
    return DigestOf(std::string(kind) + ":" + std::string(credential));
}

Player* World::Find(std::string_view kind, std::string_view credential) {
    const std::string sealed = Seal(kind, credential);
    for (const auto& player : mPlayers)
        if (std::ranges::find(player->Credentials, sealed) != player->Credentials.end()) return player.get();
    return nullptr;
}

Player* World::Find(int id) {
    const auto found = std::ranges::find(mPlayers, id, &Player::Id);
    return found == mPlayers.end() ? nullptr : found->get();
}

void World::AddWhatIsNew(Base& base) const {
    for (const BaseObject& object : mStarter.Objects) {
        BaseObject* present = base.Find(object.Type);
        // Features are the world's, not the player's.
        if (present && object.Type == "GameFeatures") present->Values = object.Values;
        if ((object.Id >= Start::FIRST_OWN && object.Id <= Start::LAST_OWN) || present) continue;
        base.Objects.push_back(object);
        base.Objects.back().Id = base.NextId++;
    }
    for (const auto& type : mStarter.Types)
        if (std::ranges::find(base.Types, type.first, &std::pair<std::string, Properties>::first) == base.Types.end())
            base.Types.push_back(type);
}

// Planets may have another size since then: all that a player has there moves along with the base.
void World::MoveHome(Player& player) const {
    Base& base = player.Base;
    if (base.HomeSize == mStarter.HomeSize) return;
    const Vector2 way(mStarter.HomeAt[0] - base.HomeAt[0], mStarter.HomeAt[1] - base.HomeAt[1]);
    for (Voyage& voyage : base.Voyages)
        if (!IsSector(voyage.Map)) {
            voyage.Course.From += way;
            voyage.Course.To += way;
        }
    base.HomeAt = mStarter.HomeAt;
    base.HomeSize = mStarter.HomeSize;
}

Player* World::Add(std::string_view kind, std::string_view credential) {
    // a client that hasn't signed in calls itself 1000; lower ones aren't players
    static constexpr int FIRST_PLAYER = 1001;
    if (mPlayers.size() >= MAX_PLAYERS) return nullptr;
    const int number = mPlayers.empty() ? 0 : mPlayers.back()->Id - FIRST_PLAYER + 1;
    Player& player = *mPlayers.emplace_back(std::make_unique<Player>());
    player.Id = FIRST_PLAYER + number;
    player.HomePlanet = HomeOf(number);
    player.InstallTime = Clock::UnixMilliseconds() / 1000;
    player.Credentials = {Seal(kind, credential)};
    player.Base = mStarter;
    if (BaseObject* info = player.Base.Find("PlayerInfo"))
        for (auto& [key, value] : info->Values)
            if (key == "playerId") value = ToText(player.Id);
    return &player;
}

void World::Link(Player& player, std::string_view kind, std::string_view credential) {
    const std::string sealed = Seal(kind, credential);
    for (const auto& one : mPlayers)
        if (std::erase(one->Credentials, sealed)) one->IsSaved = false;
    player.Credentials.push_back(sealed);
    player.IsSaved = false;
}

std::string World::FindLostGuest() {
    if (mPlayers.size() != 1) return {};
    std::string token = MakeGuid();
    Link(*mPlayers.front(), "guestid", token);
    return token;
}

// ---- Lines ----

void AppendValueLine(std::string& lines, std::string_view owner, std::string_view key, const Value& value) {
    const std::string_view text = value.Text();
    // Lines have no quotes: what could be taken for a sign of theirs travels as Base64.
    if (text.find_first_of(",~\r\n") != text.npos || text.starts_with(' '))
        return AppendLine(lines, "s64", owner, key, ToBase64(text));
    if (value.GetKind() == Value::Kind::BOOL) return AppendLine(lines, 'b', owner, key, value == Value(true) ? 1 : 0);
    AppendLine(lines, LetterOf(value), owner, key, value);
}

std::string ActivityLines(const BaseObject& object) {
    const double left = static_cast<double>(object.Work.End - Clock::UnixMilliseconds()) / 1000,
                 done = std::clamp(1 - left / object.Work.Seconds, 0.0, 1.0);
    std::string lines;
    if (object.Work.Tag == Activity::BLITZ)
        AppendLine(lines, 'i', object.Id, "remaining", std::max(static_cast<int>(left), 1));
    else if (object.Work.Tag == Activity::MINED)
        AppendLine(lines, 'a', object.Id, "update", done, object.Work.Seconds, 0);
    else if (object.Work.Tag == Activity::USED_UP) AppendLine(lines, 'a', object.Id, "update", 1, -1, 0);
    else AppendLine(lines, 'a', object.Id, object.Work.Tag, done, object.Work.Seconds, 0);
    if (!object.Work.Paid.empty()) AppendLine(lines, "rf", object.Id, object.Work.Seconds, done);
    if (object.Work.Help.Id) AppendHelp(lines, object);
    return lines;
}

// The seconds that help has saved are gone from the activity already, so none are to be taken off its price.
void AppendHelp(std::string& lines, const BaseObject& object) {
    AppendLine(lines, 'h', object.Id, object.Work.Tag, object.Work.Help.Helpers.size(), 0);
}

std::string JsonForLine(std::string json) {
    // Signs that have a meaning in lines are written otherwise.
    for (const auto& [sign, written] :
        {std::pair<std::string_view, std::string_view>{"~", "\\u007e"}, {", ", "\\u002c "}})
        for (size_t at = 0; (at = json.find(sign, at)) != json.npos;) json.replace(at, sign.size(), written);
    return json;
}

void AppendObject(std::string& lines, const BaseObject& object) {
    if (object.Rotation) AppendLine(lines, 't', object.Id, object.Type, object.Rotation);
    else AppendLine(lines, object.IsToPlace ? 'n' : 't', object.Id, object.Type);
    if (object.At.size() == 2) AppendLine(lines, 'p', object.Id, object.At[0], object.At[1]);
    for (const auto& [key, value] : object.Values) AppendValueLine(lines, ToText(object.Id), key, value);
}

void AppendFitted(std::string& lines, const BaseObject& object, size_t slot) {
    if (slot < object.Slots.size()) AppendLine(lines, 'e', object.Id, object.Slots[slot], object.Fitted[slot]);
    else AppendLine(lines, 'e', object.Id, slot, object.Fitted[slot]);
}

void AppendHomePlace(std::string& lines, const Player& player) {
    const Base& base = player.Base;
    AppendLine(lines, "mid", player.HomePlanet, base.HomeAt[0], base.HomeAt[1], base.HomeSize[0], base.HomeSize[1],
        base.HomeLook);
}

std::string BaseLines(const Player& player, std::string_view more) {
    const Base& base = player.Base;
    std::string lines;
    for (const BaseObject& object : base.Objects) AppendObject(lines, object);
    for (const auto& [type, properties] : base.Types)
        for (const auto& [key, value] : properties) AppendValueLine(lines, type, key, value);
    for (const BaseObject& object : base.Objects)  // both ends exist by now
        for (size_t slot = 0; slot < object.Fitted.size(); ++slot) AppendFitted(lines, object, slot);
    lines += more;
    AppendLine(lines, 'd', base.PowerDistance);
    AppendHomePlace(lines, player);
    return lines += "hs\n";
}

}  // namespace qd::server
