#pragma once
#include "LocalServer/BaseChannel.h"
#include "LocalServer/ClientConnection.h"
#include "LocalServer/Lessons.h"
#include "LocalServer/MapChannel.h"
#include "LocalServer/Requests.h"
#include "LocalServer/World/World.h"
#include "QDProto/Framing.h"
#include "QDProto/GameService.h"

namespace qd::server {

// One client at the gateway: it may ping, must sign in, then join its base, and gets the base's lines when it asks for
// that view. What comes in another order, or is unknown, is noted and left unanswered. Network's thread.
class GatewaySession : public ClientConnection {
public:
    using ClientConnection::ClientConnection;
    ~GatewaySession() override;
    bool IsKnown() const override { return mPlayer != nullptr; }
    bool Sees(const Player& player) const { return mPlayer == &player && mBase.IsShown(); }
    void SendLines(std::string_view lines);                            // of the base's channel
    void SendChanges(const std::string& lines) { mBase.Tell(lines); }  // of the base that it sees
    void SendMapLines(int map, std::string_view lines);
    void SendSocialLine(std::string_view line);            // of chat, alliances and what is known of other players
    static constexpr int MESSAGE = 1, OLDEST_VERSION = 2;  // broadcasts: a text, and the oldest version that may play
    void SendBroadcast(int type, std::string_view text);
    // Tells the player why no answer comes, once for each request that waits. Empty: answers come again.
    void Explain(std::string_view why);

    // ---- For its channels, which exist for who has signed in ----

    LocalServer& Server() { return mServer; }
    Player& GetPlayer() const { return *mPlayer; }
    LessonScript& Lessons() { return mLessons; }
    void OnBaseShown();  // tells the `Community` that the player is online
    const MapChannel& GetMaps() const { return mMaps; }
    void Log(std::string_view what);
    bool Keep(std::string& settings, const Json& changed);  // false when the settings are too long to be kept
    std::optional<int> ComparedWith;  // whose base the player has last compared with their own; 0: nobody's
    static constexpr size_t MAX_LINE = 64 << 10;
private:
    static constexpr FrameLimits LIMITS{256 << 10, 256 << 10};
    static constexpr const char* REFUSED = "INVALID_LOGIN";

    void Receive(std::string_view bytes) override;
    void Handle(const proto::Action& action);
    void HandleGateway(const proto::Action& action);
    void HandleSocialLine(std::string_view line);
    void NoteAsked(std::string_view what);
    void SignIn(const proto::UserInfo& user);
    std::string FindPlayer(const proto::UserInfo& user, proto::AuthenticationResponse& response);

    template <class Message> bool Read(const proto::Action& action, Message& message);
    template <class Message> void Answer(proto::OBActions id, const Message& message);
    void SendAction(proto::ActionHandler handler, int id, std::string_view payload);

    FrameReader mFrames{LIMITS};
    proto::Action mReceived;
    Player* mPlayer = nullptr;
    bool mHasArrived = false, mHasAsked = false, mKnowsWhy = false;
    BaseChannel mBase{*this};
    LessonScript mLessons{*this};
    MapChannel mMaps{*this};
    Requests mRequests{*this};
};

}  // namespace qd::server
