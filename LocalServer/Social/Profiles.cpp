#include "LocalServer/Social/Profiles.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr size_t MOST_IDS = 300;

// The fields of a player that clients can ask for. Clients expect each one as a text.
constexpr struct {
    std::string_view Name;
    std::string (*Read)(const Profile& profile);
} FIELDS[] = {
    {"playerName", [](const Profile& profile) { return profile.Name; }},
    {"playerVIPRank", [](const Profile& profile) { return profile.VipRank; }},
    {"playerLevel", [](const Profile& profile) { return ToText(profile.Level); }},
    {"playerRatingScore", [](const Profile& profile) { return ToText(profile.Medals); }},
    {"playerLastSeen", [](const Profile& profile) { return ToText(profile.LastSeen); }},
    {"metaId", [](const Profile& profile) { return ToText(profile.Home); }},
    {"allianceId", [](const Profile& profile) { return profile.AllianceId; }},
    {"allianceTag", [](const Profile& profile) { return profile.AllianceTag; }},
    {"allianceName", [](const Profile& profile) { return profile.AllianceName; }},
    {"status", [](const Profile& profile) { return std::string(profile.IsOnline ? "true" : "false"); }},
};

Json Describe(const Profile& profile, const Words& fields) {
    Json described = Json::object();
    for (const auto& field : FIELDS)
        if (std::ranges::find(fields, field.Name) != fields.end()) described[field.Name] = field.Read(profile);
    return described;
}

}  // namespace

void Profiles::HandleLine(Player& player, const Words& words, std::string_view) {
    if (words.size() < 6 || words[1] != "clreq") return;
    const Words fields = Split(words[4], ','), ids = Split(words[5], ',');
    Json answer = Json::object();
    std::string unknown;
    for (const std::string_view text : std::span(ids).first(std::min(ids.size(), MOST_IDS))) {
        int id = 0;
        const Profile profile = FromText(text, id) ? mCommunity.ProfileOf(id, player) : Profile();
        if (profile.Id) answer[std::string(text)] = Describe(profile, fields);
        else (unknown += unknown.empty() ? "" : ",") += text;
    }
    mCommunity.Tell(player, fmt::format("gi resp {} true {} {}", words[2], unknown, WriteJson(answer)));
}

void Profiles::TellStatus(const Player& player, bool isOnline) {
    const Json status = {{ToText(player.Id), {{"status", isOnline ? "true" : "false"}}}};
    for (const Player* other : mCommunity.OnlinePlayers())
        if (other != &player) mCommunity.Tell(*other, "gi notif status " + WriteJson(status));
}

}  // namespace qd::server
