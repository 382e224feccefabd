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

// The connection of one client to the gateway. The client may ping before it signs in. Then it joins its base, and gets
// the base's lines when it asks for that view. Messages that are unknown or come in another order are logged and not
// answered. Network's thread.
class GatewaySession : public ClientConnection {
public:
    using ClientConnection::ClientConnection;
    ~GatewaySession() override;
    bool IsKnown() const override { return mPlayer != nullptr; }
    bool Sees(const Player& player) const { return mPlayer == &player && mBase.IsShown(); }
    void SendLines(std::string_view lines);                            // lines of the base's channel
    void SendChanges(const std::string& lines) { mBase.Tell(lines); }  // changes of the base that the client shows
    void SendMapLines(int map, std::string_view lines);
    void SendSocialLine(std::string_view line);  // a line about chat, alliances or other players
    // Types of broadcasts: a text, and the oldest client version that may play.
    static constexpr int MESSAGE = 1, OLDEST_VERSION = 2;
    void SendBroadcast(int type, std::string_view text);
    // Tells the player why requests aren't answered, once for each request that waits. Empty: answers are sent again.
    void Explain(std::string_view why);

    // ---- For its channels, which exist for who has signed in ----

    LocalServer& Server() { return mServer; }
    Player& GetPlayer() const { return *mPlayer; }
    LessonScript& Lessons() { return mLessons; }
    void OnBaseShown();  // tells the `Community` that the player is online
    const MapChannel& GetMaps() const { return mMaps; }
    void Log(std::string_view what);
    // Stores changed settings; returns false if they are too long.
    bool Keep(std::string& settings, const Json& changed);
    std::optional<int> ComparedWith;  // the player with whom this one has last compared themselves; 0: none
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
