#include "LocalServer/World/World.h"
#include "LocalServer/Battle/BattleDefinitions.h"
#include "LocalServer/World/Record.h"
#include "LocalServer/World/Start.h"
#include "Platform/Base/AppendToFile.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Workers.h"
#include <filesystem>
#include <fmt/format.h>
#include <openssl/evp.h>

namespace qd::server {
namespace {

// The ID of the first part in new players' ships, far above all IDs that are given later.
constexpr int FIRST_PART = 100000;

// Creates the parts of the ships that new players have, from values such as "parts": {"LB_01": "GunA"}.
void AddParts(Base& base, const Json& objects) {
    int part = FIRST_PART;
    for (const Json& one : objects) {
        const Json parts = one.value("parts", Json::object());
        for (const auto& [slot, type] : parts.items()) {
            base.Objects.push_back({.Id = part, .Type = type});
            BaseObject& ship = *base.Find(one.at("id").get<int>());
            ship.Slots.push_back(slot);
            ship.Fitted.push_back(part++);
        }
    }
}

void MendNextId(Base& base) {
    for (const BaseObject& object : base.Objects)
        if (object.Id < FIRST_PART) base.NextId = std::max(base.NextId, object.Id + 1);
}

// Converts old saves, in which the experience of commanders was stored as a 32-bit number.
void MendExperience(Base& base) {
    for (BaseObject& object : base.Objects)
        for (auto& [key, value] : object.Values)
            if (int64_t experience = 0; key == "xp" && value.Read(experience)) value = experience;
}

// Converts old saves, in which a fleet could carry only one resource: "cargo": "Ore", "loaded": 30.
void MendCargo(Json& player) {
    Json& base = player.at("base");
    if (!base.contains("voyages")) return;
    for (Json& voyage : base["voyages"])
        if (voyage.contains("loaded")) voyage["cargo"] = {{voyage["cargo"], voyage["loaded"]}};
}

constexpr int VERSION = 2;

// Returns the home planet of the player with this number. The first player has the number 0. There are six home sectors
// with 99 planets each: the first one is sector 100 with the planets 101 to 199.
int HomeOf(int number) { return 100 + number % 99 + 1 + number / 99 * 100; }

std::string DigestOf(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), digest, &size, EVP_sha256(), nullptr);
    return fmt::format("{:02x}", fmt::join(digest, digest + size, ""));
}

// ---- The two files of what players have done: the last one, and the one before it ----

// A save begins with `SUM` and a checksum of all that follows, except for the first comma.
constexpr std::string_view BEFORE = ".before", SUM = "{\"sum\":\"";
constexpr size_t FEW_PLAYERS = 3;  // with up to this many players, the whole file is written each time
// Each save is added to the end of the file, until the file has become this many times longer. Then the whole file is
// written again, since a long file takes long to read.
constexpr size_t MOST_ADDED = 8;

// A file with the complete world in its first line. Each further line is a later save with the players who had changed.
struct SavedFile {
    bool IsThere = false, HasDamage = false;
    // The last save comes first. `Others`: saves that can be read although their checksum is wrong.
    std::vector<Json> Saves, Others;

    [[nodiscard]] bool Read(const std::string& path, std::string& problem) {
        std::error_code error;
        IsThere = std::filesystem::exists(path, error);
        if (error) return problem = path + ": " + error.message(), false;
        std::string text;
        if (!IsThere) return true;
        if (!ReadFile(path, text, &problem)) return false;
        for (size_t at = 0, end = 0; at != text.npos; at = end) {
            end = text.find(SUM, at + 1);  // where the next save begins; this one may have been cut short
            // If the program was killed while it wrote, the last save is incomplete.
            const bool isCut = end == text.npos && at > 0 && !text.ends_with('\n');
            if (!Add(std::string_view(text).substr(at, end - at)) && !isCut) HasDamage = true;
        }
        return true;
    }
private:
    bool Add(std::string_view text) {
        Json save;
        if (!ParseJson(text, save) || !save.is_object() || save.value("version", Json()) != VERSION
            || !save.value("players", Json()).is_array())
            return false;
        const size_t end = text.starts_with(SUM) ? text.find(',') : text.npos;
        const std::string_view sum = end == text.npos ? "" : text.substr(SUM.size(), end - SUM.size() - 1);
        std::string_view summed = text.substr(end + 1);
        // Somebody who edits the file by hand can remove the checksum.
        bool isWhole = sum.empty() || sum == DigestOf(summed);
        if (!isWhole && summed.ends_with('\n')) {  // some old versions left the line break out of the checksum
            summed.remove_suffix(1);
            isWhole = sum == DigestOf(summed);
        }
        std::vector<Json>& saves = isWhole ? Saves : Others;
        saves.insert(saves.begin(), std::move(save));
        return isWhole;
    }
};

// Removes incomplete files of programs that were killed while they wrote.
void RemoveTemporaryFiles(const std::string& path) {
    const std::filesystem::path whole(path);
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(whole.parent_path(), ignored))
        if (const std::string name = entry.path().filename();
            name.starts_with(whole.filename().string() + ".") && name.ends_with(".new"))
            std::filesystem::remove(entry.path(), ignored);
}

// Renames a damaged file. Files that were damaged earlier are kept.
std::string PutAside(const std::string& path) {
    std::string aside = path + ".broken";
    for (int i = 2; std::filesystem::exists(aside); ++i) aside = fmt::format("{}.broken-{}", path, i);
    std::error_code error;
    std::filesystem::rename(path, aside, error);
    return error ? path : aside;
}

// Replaces a file by a new one, and keeps the old one as a copy. The previous copy is removed last, so there are always
// two complete files.
bool Replace(const std::string& path, const std::string& text, std::string& problem) {
    const std::string before = path + std::string(BEFORE), held = before + ".new";
    std::error_code error, ignored;
    std::filesystem::remove(held, ignored);
    std::filesystem::create_hard_link(path, held, error);
    if (error) std::filesystem::copy_file(path, held, error);  // some disks don't support links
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
    mWhole = mAdded = 0;
    Beaten.clear();
    Community = {};
    Damage.clear();
    LastDate = {};
    try {
        const Json document = battle::ReadDocument(world);
        mStarter = ReadRecord<Base>(document);
        MendNextId(mStarter);
        AddParts(mStarter, document.at("objects"));
    } catch (const std::exception& error) {  // a part of the document is missing or has a wrong type
        return problem = "The base in " + world + " can't be used: " + error.what(), false;
    }
    return progress.empty() || LoadProgress(problem);
}

size_t World::Take(std::vector<Json>& saves) {
    size_t damaged = 0;
    const auto read = [&](const auto& part) {
        try {
            part();
        } catch (const std::exception& error) {  // a part of the save is missing or has a wrong type
            Console::Warning(fmt::format("A part of what was saved can't be read: {}", error.what()));
            ++damaged;
        }
    };
    for (Json& saved : saves) {
        for (Json& one : saved["players"])
            read([&] {
                if (mTexts.contains(one.at("id").get<int>())) return;
                MendCargo(one);
                Player player = ReadRecord<Player>(one);
                MendNextId(player.Base);
                MendExperience(player.Base);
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
    }
    return damaged;
}

bool World::LoadProgress(std::string& problem) {
    RemoveTemporaryFiles(mProgress);
    SavedFile last, before;
    if (!last.Read(mProgress, problem)) return false;
    size_t lost = Take(last.Saves);
    const bool isWhole = last.IsThere && !last.HasDamage && lost == 0;
    if (!isWhole) {
        if (!before.Read(mProgress + std::string(BEFORE), problem)) return false;
        lost = 1;
        for (std::vector<Json>* saves : {&before.Saves, &last.Others, &before.Others})
            if (lost > 0 && !saves->empty()) lost = Take(*saves);
    }
    std::ranges::sort(mPlayers, {}, [](const auto& player) { return player->Id; });
    if (isWhole || !last.IsThere) return true;
    std::string_view rest = "You go on from the save before it.";
    if (!before.IsThere) rest = "It was read as far as possible.";
    if (lost > 0) rest = "What can't be read begins anew.";
    if (mPlayers.empty()) rest = "Nothing of it can be read, so all begins anew.";
    Damage = fmt::format("The saved game was damaged. {} The damaged file is kept: {}", rest, PutAside(mProgress));
    Console::Warning(Damage);
    return true;
}

void World::CorrectDates() {
    const int64_t now = Clock::UnixMilliseconds();
    for (const auto& player : mPlayers) {
        for (BaseObject& object : player->Base.Objects) {
            object.Since = std::min(object.Since, now);
            object.Stopped = std::min(object.Stopped, now);
            object.Work.End = std::min(object.Work.End, now + static_cast<int64_t>(object.Work.Seconds * 1000));
        }
        player->Base.Today.Day = std::min(player->Base.Today.Day, now / DailyProgress::LENGTH);
    }
}

bool World::Save() {
    if (mProgress.empty()) return true;
    if (IsWriting()) return false;
    // Copies the players who have changed. A player who changes again meanwhile is copied again, so the save has the
    // present state of all players.
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(2);
    for (const auto& player : mPlayers) {
        if (std::exchange(player->IsSaved, true)) continue;
        mChanged.insert_or_assign(player->Id, WriteRecord(*player));
        if (!Workers::ArePaused() && std::chrono::steady_clock::now() > end) return false;
    }
    const MonotonicDate::Moment date = LastDate.Date ? LastDate : MonotonicDate::Now();
    std::erase_if(Beaten, [&](const auto& one) { return one.second < date.Date - 3'600'000; });
    mSaving = std::async(Workers::ArePaused() ? std::launch::deferred : std::launch::async,
        [this, date, changed = std::exchange(mChanged, {}), beaten = WriteRecord(Beaten),
            community = WriteRecord(Community)]() mutable {
            Write(date, std::move(changed), beaten, std::move(community));
            if (OnWritten) OnWritten();
        });
    return true;
}

// Answers to clients wait until the file is written, so this function usually appends only the players who have
// changed. It writes the whole file from time to time, and if another program has changed the file.
void World::Write(
    const MonotonicDate::Moment& date, PlayerTexts changed, const std::string& beaten, std::string community) {
    const auto write = [&](const PlayerTexts& players, bool hasCommunity) {
        // A placeholder for the checksum, which is known only at the end.
        std::string text = fmt::format("{}{}\",", SUM, DigestOf({}));
        const size_t begin = text.size();
        size_t size = begin + beaten.size() + mCommunity.size() + 200;
        for (const auto& [id, player] : players) size += player.size() + 2;
        text.reserve(size);
        text += fmt::format("\"version\":{},\"date\":[{},{}],\"players\":[", VERSION, date.Device, date.Date);
        for (const auto& [id, player] : players) (text += player) += ",\n";
        if (!players.empty()) text.resize(text.size() - 2);
        (text += "],\"beaten\":") += beaten;
        if (hasCommunity) (text += ",\"community\":") += mCommunity;
        text += "}\n";  // old versions include the line break in the checksum
        const std::string sum = DigestOf(std::string_view(text).substr(begin));
        text.replace(SUM.size(), sum.size(), sum);
        return text;
    };
    const bool isCommunityNew = mCommunity != community;
    mCommunity = std::move(community);
    const std::string news = mTexts.size() > FEW_PLAYERS && mAdded < mWhole * MOST_ADDED
        ? write(changed, isCommunityNew)
        : std::string();
    for (auto& [id, player] : changed) mTexts[id] = std::move(player);
    mProblem.clear();
    if (!news.empty() && AppendToFile(mProgress, mWhole + mAdded, news)) {
        mAdded += news.size();
        return;
    }
    const std::string whole = write(mTexts, true);
    const bool isWritten = Replace(mProgress, whole, mProblem);
    mWhole = isWritten ? whole.size() : 0;
    mAdded = 0;
    if (!isWritten) Console::Problem("What players have done can't be saved: " + mProblem);
}

bool World::IsWriting() const {
    return mSaving.valid() && mSaving.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void World::FinishSaving() {
    if (mSaving.valid()) mSaving.wait();
}

int SecondsWithoutRaids(const Player& player) {
    return static_cast<int>((player.Social.Shop.NoRaidsUntil - Clock::UnixMilliseconds()) / 1000);
}

bool World::IsBeaten(const std::string& id) const {
    const auto found = Beaten.find(id);
    return found != Beaten.end() && found->second > Clock::UnixMilliseconds();
}

std::string World::DigestCredential(std::string_view kind, std::string_view credential) {
    return DigestOf(std::string(kind) + ":" + std::string(credential));
}

Player* World::Find(std::string_view kind, std::string_view credential) {
    const std::string digest = DigestCredential(kind, credential);
    for (const auto& player : mPlayers)
        if (std::ranges::find(player->Credentials, digest) != player->Credentials.end()) return player.get();
    return nullptr;
}

Player* World::Find(int id) {
    const auto found = std::ranges::find(mPlayers, id, &Player::Id);
    return found == mPlayers.end() ? nullptr : found->get();
}

void World::AddWhatIsNew(Base& base) const {
    for (const BaseObject& object : mStarter.Objects) {
        BaseObject* present = base.Find(object.Type);
        // Only the world's file decides which features exist, so its values replace the saved ones.
        if (present && object.Type == "GameFeatures") present->Values = object.Values;
        if ((object.Id >= Start::FIRST_OWN && object.Id <= Start::LAST_OWN) || present) continue;
        base.Objects.push_back(object);
        base.Objects.back().Id = base.NextId++;
    }
    for (const auto& type : mStarter.Types)
        if (std::ranges::find(base.Types, type.first, &std::pair<std::string, Properties>::first) == base.Types.end())
            base.Types.push_back(type);
}

// Moves the player's base, and the fleets on its planet, if the size of planets has changed since the player was saved.
void World::MoveHome(Player& player) const {
    Base& base = player.Base;
    if (base.Home.Size == mStarter.Home.Size) return;
    const Vector2 way(mStarter.Home.At[0] - base.Home.At[0], mStarter.Home.At[1] - base.Home.At[1]);
    for (Voyage& voyage : base.Voyages)
        if (!IsSector(voyage.Map)) {
            voyage.Course.From += way;
            voyage.Course.To += way;
        }
    base.Home.At = mStarter.Home.At;
    base.Home.Size = mStarter.Home.Size;
}

Player* World::Add(std::string_view kind, std::string_view credential) {
    // Clients use the ID 1000 before they have signed in. Lower IDs don't belong to players.
    static constexpr int FIRST_PLAYER = 1001;
    if (mPlayers.size() >= MAX_PLAYERS) return nullptr;
    const int number = mPlayers.empty() ? 0 : mPlayers.back()->Id - FIRST_PLAYER + 1;
    Player& player = *mPlayers.emplace_back(std::make_unique<Player>());
    player.Id = FIRST_PLAYER + number;
    player.HomePlanet = HomeOf(number);
    player.InstallTime = Clock::UnixMilliseconds() / 1000;
    player.Credentials = {DigestCredential(kind, credential)};
    player.Base = mStarter;
    if (BaseObject* info = player.Base.Find("PlayerInfo"))
        for (auto& [key, value] : info->Values)
            if (key == "playerId") value = ToText(player.Id);
    return &player;
}

void World::Link(Player& player, std::string_view kind, std::string_view credential) {
    const std::string digest = DigestCredential(kind, credential);
    for (const auto& one : mPlayers)
        if (std::erase(one->Credentials, digest)) one->IsSaved = false;
    player.Credentials.push_back(digest);
    player.IsSaved = false;
}

std::string World::FindLostGuest() {
    // A player without credentials has given up the account. A new token would open it again.
    if (mPlayers.size() != 1 || mPlayers.front()->Credentials.empty()) return {};
    std::string token = MakeGuid();
    Link(*mPlayers.front(), "guestid", token);
    return token;
}

// ---- Lines ----

void AppendValueLine(std::string& lines, std::string_view owner, std::string_view key, const Value& value) {
    const std::string_view text = value.Text();
    // Values can't be quoted. A text with characters that separate values is sent as Base64.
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

// Appends the line that says how many players have helped with the object's work. Clients subtract the last number from
// the remaining time. It is 0, since the server has already subtracted the time that the help saves.
void AppendHelp(std::string& lines, const BaseObject& object) {
    AppendLine(lines, 'h', object.Id, object.Work.Tag, object.Work.Help.Helpers.size(), 0);
}

std::string JsonForLine(std::string json) {
    // Characters with a meaning in server lines are written as JSON escapes.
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
    AppendLine(lines, "mid", player.HomePlanet, base.Home.At[0], base.Home.At[1], base.Home.Size[0], base.Home.Size[1],
        base.Home.Look);
}

std::string BaseLines(const Player& player, std::string_view more) {
    const Base& base = player.Base;
    std::string lines;
    for (const BaseObject& object : base.Objects)
        if (!object.DraftOf) AppendObject(lines, object);
    for (const auto& [type, properties] : base.Types)
        for (const auto& [key, value] : properties) AppendValueLine(lines, type, key, value);
    // Clients must know an object before it can be fitted into another one.
    for (const BaseObject& object : base.Objects)
        for (size_t slot = 0; !object.DraftOf && slot < object.Fitted.size(); ++slot) AppendFitted(lines, object, slot);
    lines += more;
    AppendLine(lines, 'd', base.PowerDistance);
    AppendHomePlace(lines, player);
    return lines += "hs\n";
}

}  // namespace qd::server
