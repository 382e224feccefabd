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

// The connection of one client to the gateway. The client first signs in, then joins its base. Unknown messages, and
// messages in a wrong order, are logged and not answered. Used only on the network's thread.
class GatewaySession : public ClientConnection {
public:
    using ClientConnection::ClientConnection;
    ~GatewaySession() override;
    bool IsKnown() const override { return mPlayer != nullptr; }
    bool ShowsBaseOf(const Player& player) const { return mPlayer == &player && mBase.IsShown(); }
    void SendLines(std::string_view lines);  // sends lines about the base
    // like `SendLines`, but for lines that may contain news
    void SendChanges(const std::string& lines) { mBase.Tell(lines); }
    void SendMapLines(int map, std::string_view lines);
    void SendSocialLine(std::string_view line);  // sends a line about chat, alliances or other players
    // Types of broadcasts: a text, and the oldest client version that may still play.
    static constexpr int MESSAGE = 1, OLDEST_VERSION = 2;
    void SendBroadcast(int type, std::string_view text);
    // Answers are only sent after a save. If saving fails, this tells the waiting player the reason. An empty `why`
    // says that saving works again.
    void Explain(std::string_view why);

    // ---- For its channels, which exist for who has signed in ----

    LocalServer& Server() { return mServer; }
    Player& GetPlayer() const { return *mPlayer; }
    LessonRunner& Lessons() { return mLessons; }
    void OnBaseShown();  // tells the `Community` that the player is online
    const MapChannel& GetMaps() const { return mMaps; }
    void Log(std::string_view what);
    // Stores changed settings; returns false if they are too long.
    bool Keep(std::string& settings, const Json& changed);
    std::optional<int> ComparedWith;  // the player with whom this player was last compared; 0: none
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
    LessonRunner mLessons{*this};
    MapChannel mMaps{*this};
    Requests mRequests{*this};
};

}  // namespace qd::server
