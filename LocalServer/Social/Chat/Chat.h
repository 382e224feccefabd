#pragma once
#include "LocalServer/Social/Chat/CaptainChat.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

struct Profile;

// The channels in which people talk: one for each planet, sector and alliance, and groups that players create. Players
// can read and write only in channels to which they belong.
class Chat : public SocialService {
public:
    explicit Chat(Community& community) : SocialService(community, {"chat", "chatlang"}), mCaptains(community, *this) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnConnected(Player& player) override;
    void OnDisconnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;

    void Say(Player& player, const PlannedLine& line);
    // Shows a line as if it had been said before the player connected.
    void ShowEarlierLine(const Player& player, const PlannedLine& line);
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void Announce(int alliance, int from, std::string_view text);
    void AnnounceTo(const Player& player, const AllianceRecord& alliance);
    void ChangeAlliance(Player& player, int from, int to);
    void ChangePlanet(const Player& player, int from);
    // Tells the members that a person has joined (`verb` is "mjoin") or left ("mleave").
    void TellMembers(int alliance, std::string_view verb, int who);
    CaptainChat& Captains() { return mCaptains; }

    static bool IsIgnored(const Player& player, int id);
    // Returns the player's channel of the kind "planet", "sector" or "alliance", such as "map_101". Empty: the player
    // has no alliance.
    static std::string ChannelFor(const Player& player, std::string_view kind);
    static std::string PlayerText(const Profile& profile);  // ID, name and alliance, such as "1001:Ada:LAMP"
private:
    friend struct ChatVerbs;
    enum Attribute { PLAIN = 0, PRIVATE = 1, ANNOUNCEMENT = 2 };
    struct Message {
        int From = 0;
        std::string_view Text;
        std::string_view Language = "en";
        int Attributes = PLAIN;
        int64_t Date = 0;
        // The English translation if the text is in another language and a translation exists.
        std::string_view English = {};
    };
    struct Original {
        std::string Text, Language;
    };
    // The line in the computer player's own language; null if it has only an English text.
    const Original* FindOriginal(int who, std::string_view english);
    std::vector<std::string> ChannelsOf(const Player& player) const;
    bool IsIn(const Player& player, std::string_view channel) const;
    void SayTo(const Player& to, std::string_view channel, const Message& message, const std::string& id);
    void Say(std::string_view channel, const Message& message);
    void SayAsPlayer(Player& player, std::string_view channel, std::string_view text);
    bool IsMuted(Player& player, std::string_view channel);
    void Tell(const Player& player, std::string_view channel, std::string_view verb, std::string_view what);
    std::string NextId();

    CaptainChat mCaptains;
    // For each channel of a group, the IDs of its members.
    std::map<std::string, std::vector<int>, std::less<>> mGroups;
    struct MuteState {
        std::vector<int64_t> Said = {};
        int64_t MutedUntil = 0;
    };
    std::map<int, MuteState> mMuteStates;
    std::map<std::pair<int, std::string>, Original> mOriginals;
    int64_t mLastId = 0;
};

}  // namespace qd::server
