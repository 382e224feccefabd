#include "LocalServer/Fights/BattleGallery.h"
#include "LocalServer/Fights/Snapshots.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "QDProto/Codec.h"
#include <cstring>

namespace qd::server {

// ---- A message from JSON with the names of its fields ----

// A moment within an entry of BattleGallery.json, which describes a part of the battle. `Progress`: how much of the
// entry's time has passed, from 0 to 1. `Player`: the ID of the player who watches.
struct GalleryMoment {
    double Progress;
    int Player;
};

static void AppendNumber(std::string& to, uint64_t value) {
    for (; value > 0x7f; value >>= 7) to += static_cast<char>(value | 0x80);
    to += static_cast<char>(value);
}

static void AppendMessage(
    std::string& to, const wire::MessageType& type, const Json& json, const GalleryMoment& moment);

static void AppendValue(std::string& to, const wire::Field& field, const Json& json, const GalleryMoment& moment) {
    using wire::Kind;
    if (field.Type == Kind::MESSAGE || field.Type == Kind::STRING) {
        std::string text;
        if (field.Type == Kind::STRING) text = json.get<std::string>();
        else AppendMessage(text, *field.Message, json, moment);
        AppendNumber(to, text.size());
        to += text;
        return;
    }
    double number = 0;
    // A pair of numbers means that the value changes evenly from the first to the second, while the entry lasts.
    if (json.is_array()) number = std::lerp(json.at(0).get<double>(), json.at(1).get<double>(), moment.Progress);
    else number = json.is_boolean() ? json.get<bool>() : json.get<double>();
    if (field.Name == "userid" && number == BattleGallery::PLAYER) number = moment.Player;
    if (field.Type != Kind::FLOAT) return AppendNumber(to, static_cast<uint64_t>(static_cast<int64_t>(number)));
    const auto real = static_cast<float>(number);
    char bytes[sizeof real];
    std::memcpy(bytes, &real, sizeof real);
    to.append(bytes, sizeof bytes);
}

static void AppendMessage(
    std::string& to, const wire::MessageType& type, const Json& json, const GalleryMoment& moment) {
    for (const auto& [name, value] : json.items()) {
        const auto field = std::ranges::find(type.Fields, std::string_view(name), &wire::Field::Name);
        if (field == type.Fields.end()) throw std::runtime_error(fmt::format("{} has no {}", type.Name, name));
        const bool isList = field->Presence == wire::Label::Repeated;
        for (const Json& item : isList ? value : Json::array({value})) {
            to.append(reinterpret_cast<const char*>(field->Key), field->KeySize);
            AppendValue(to, *field, item, moment);
        }
    }
}

// ---- The list ----

BattleGallery::BattleGallery() = default;
BattleGallery::~BattleGallery() = default;

bool BattleGallery::Load(const std::string& path, std::string& problem) {
    std::string text;
    auto rows = std::make_unique<Json>();
    if (!ReadFile(path, text, &problem) || !ParseJson(text, *rows, &problem)) return false;
    mRows = std::move(rows);
    try {
        double end = 0;
        for (const Json& row : *mRows) end = std::max(end, row.at("at").get<double>() + row.at("for").get<double>());
        mCount = static_cast<int>(std::lround(end * 1000 / Snapshots::STEP));
        comms::BattleState state;
        for (int index = 0; index < mCount; ++index) Write(index, PLAYER, state);
        return true;
    } catch (const std::exception& error) {
        mRows = nullptr;
        problem = path + ": " + error.what();
        return false;
    }
}

void BattleGallery::Write(int index, int player, comms::BattleState& state) const {
    const double now = index * Snapshots::STEP / 1000.0;
    std::string bytes, problem;
    for (const Json& row : *mRows) {
        const double since = now - row.at("at").get<double>(), lasts = row.at("for");
        if (since < -0.001 || since > lasts - 0.001) continue;
        // An entry can last for several messages to the client. Its values in "state" are in all of these messages,
        // those in "begin" only in the first one, and those in "then" only in the later ones.
        const std::string_view once = since < Snapshots::STEP / 1000.0 - 0.001 ? "begin" : "then";
        for (const std::string_view part : {std::string_view("state"), once})
            if (row.contains(part))
                AppendMessage(bytes, wire::TypeOf<comms::BattleState>(), row.at(std::string(part)),
                    {since / std::max(lasts, 0.2), player});
    }
    if (!Decode(bytes, state, &problem)) throw std::runtime_error(fmt::format("after {} seconds: {}", now, problem));
    state.time = Snapshots::STEP, state.frameNum = index + 1,
    state.serverTime = static_cast<uint32_t>((index + 1) * Snapshots::STEP);
}

}  // namespace qd::server
