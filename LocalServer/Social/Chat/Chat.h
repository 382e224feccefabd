#pragma once
#include "LocalServer/Social/Chat/CaptainChat.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

struct Profile;

// The channels in which people talk: that of a planet, a sector, an alliance, and groups that players create.
//     chat base map_101 Hello  →  chat client map_101 say ID@1001:Ada:LAMP@0:DATE@en@@Hello
// Players can only write to, and read, channels that they are in.
class Chat : public SocialService {
public:
    explicit Chat(Community& community) : SocialService(community, {"chat", "chatlang"}), mCaptains(community, *this) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnConnected(Player& player) override;
    void OnDisconnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;

    void Say(Player& player, const PlannedLine& line);  // a captain says this line in the player's channel
    // Shows a line that was said before the player connected.
    void ShowEarlierLine(const Player& player, const PlannedLine& line);
    void OnDeed(Player& player, const Deed& deed) override;
    void Announce(int alliance, int from, std::string_view text);
    // Shows a new member the alliance's announcement.
    void AnnounceTo(const Player& player, const AllianceRecord& alliance);
    // Moves the player from the old alliance's channel to the new one's.
    void ChangeAlliance(Player& player, int from, int to);
    // Moves the player from the old planet's channels to the new one's.
    void ChangePlanet(const Player& player, int from);
    void TellMembers(
        int alliance, std::string_view verb, int who);  // sends "mjoin" or "mleave", when a person has joined or left
    CaptainChat& Captains() { return mCaptains; }

    static bool IsIgnored(const Player& player, int id);
    static std::string PlayerText(const Profile& profile);  // id, name and alliance: "1001:Ada:LAMP"
private:
    friend struct ChatVerbs;
    enum Attribute { PLAIN = 0, PRIVATE = 1, ANNOUNCEMENT = 2 };
    struct Message {
        int From = 0;
        std::string_view Text;
        std::string_view Language = "en";
        int Attributes = PLAIN;
        int64_t Date = 0;
        std::string_view English = {};  // the English translation of a text in another language, if there is one
    };
    struct Original {
        std::string Text, Language;
    };
    const Original* FindOriginal(int who, std::string_view english);  // a captain's line in their own language, or null
    std::vector<std::string> ChannelsOf(const Player& player) const;
    static std::string ChannelFor(const Player& player, std::string_view kind);  // "map_101" for the kind "planet"
    bool IsIn(const Player& player, std::string_view channel) const;
    void SayTo(const Player& to, std::string_view channel, const Message& message, const std::string& id);
    void Say(std::string_view channel, const Message& message);
    void SayAsPlayer(Player& player, std::string_view channel, std::string_view text);
    bool IsMuted(Player& player, std::string_view channel);
    void Tell(const Player& player, std::string_view channel, std::string_view verb, std::string_view what);
    std::string NextId();

    CaptainChat mCaptains;
    std::map<std::string, std::vector<int>, std::less<>> mGroups;  // by channel: the ids of the group's members
    struct Pace {
        std::vector<int64_t> Said = {};
        int64_t MutedUntil = 0;
    };
    std::map<int, Pace> mPaces;
    std::map<std::pair<int, std::string>, Original> mOriginals;
    int64_t mLastId = 0;
};

}  // namespace qd::server
