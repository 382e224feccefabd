#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include "QDProto/Codec.h"
#include "QDProto/Lines.h"
#include <fmt/format.h>

namespace qd::server {

using proto::ActionHandler;
using proto::OBActions;

GatewaySession::~GatewaySession() {
    if (!mHasArrived) return;
    mBase.DropDesigns();
    mServer.GetCommunity().OnDisconnected(*mPlayer);
}

void GatewaySession::OnBaseShown() {
    // If the client opens its base again, it has forgotten all that it received about other players.
    const bool isAgain = std::exchange(mHasArrived, true);
    mServer.GetCommunity().OnConnected(
        *mPlayer, isAgain ? Community::Connecting::AGAIN : Community::Connecting::FIRST_TIME);
}

void GatewaySession::Receive(std::string_view bytes) {
    if (mServer.GetOptions().IsSilent) return;
    const ServerCore::Hold answers(mServer);
    mFrames.Add(bytes);
    while (!IsCut()) {
        std::string problem;
        switch (DecodeDelimited(mFrames, Packing::PLAIN, mReceived, &problem)) {
            case FrameResult::MESSAGE: Handle(mReceived); break;
            case FrameResult::DROPPED: Log("a message can't be read: " + problem); break;
            case FrameResult::INCOMPLETE: return;
            case FrameResult::BROKEN: Log("the stream is broken: " + problem); return Cut();
        }
    }
}

void GatewaySession::Log(std::string_view what) {
    mServer.GetTranscript().Add(fmt::format("- {}: {}", mPlayer ? mPlayer->Id : 0, what));
}

// ---- Messages ----

template <class Message> bool GatewaySession::Read(const proto::Action& action, Message& message) {
    std::string problem;
    if (!Decode(*action.payload, message, &problem)) {
        Log("a payload can't be read: " + problem);
        return false;
    }
    mServer.GetTranscript().Add("> " + ToText(message));
    return true;
}

template <class Message> void GatewaySession::Answer(OBActions id, const Message& message) {
    std::string bytes, packed, problem;
    if (!Encode(message, bytes, &problem)) return Log("an answer can't be written: " + problem);
    Pack(bytes, packed);
    for (int times = mServer.GetOptions().RepeatsAnswers ? 2 : 1; times > 0; --times)
        SendAction(ActionHandler::ORBIVANE, static_cast<int>(id), packed);
    mServer.GetTranscript().Add("< " + ToText(message));
}

void GatewaySession::SendAction(ActionHandler handler, int id, std::string_view payload) {
    proto::Action action;
    action.handler = handler;
    action.actionId = id;
    if (!payload.empty()) action.payload = payload;
    action.timestamp = static_cast<uint64_t>(Clock::UnixMilliseconds());
    // Most answers wait until the world is saved, so that they are still true if the server crashes. Pongs and
    // broadcasts don't depend on the saved world, so they are sent at once.
    const auto is = [&](ActionHandler other, auto one) { return handler == other && id == static_cast<int>(one); };
    const bool isSentNow = is(ActionHandler::GATEWAY, proto::Actions::PONG)
        || is(ActionHandler::ORBIVANE, OBActions::OB_GATEWAY_PONG)
        || is(ActionHandler::ORBIVANE, OBActions::OB_PLAYER_BROADCAST_MESSAGE);
    std::string frame;
    if (!EncodeDelimited(action, frame)) return;
    if (isSentNow) Send(frame);
    else SendOnceSaved(frame);
}

void GatewaySession::SendLines(std::string_view lines) {
    proto::OBBaseResponse response;
    std::string said(lines);
    if (const auto& reorder = mServer.GetOptions().Reorder) reorder(said);
    response.msg = said;
    Answer(OBActions::OB_BASE_RESPONSE, response);
}

void GatewaySession::SendMapLines(int map, std::string_view lines) {
    proto::OBSectorResponse response;
    response.mapId = map;
    response.msg = lines;
    Answer(OBActions::OB_SECTOR_RESPONSE, response);
}

void GatewaySession::SendSocialLine(std::string_view line) {
    proto::OBPelorixResponse response;
    response.msg = line;
    Answer(OBActions::OB_PELORIX_RESPONSE, response);
}

void GatewaySession::SendBroadcast(int type, std::string_view text) {
    proto::OBPlayerBroadcastMessage message;
    message.type = type;
    message.text = text;
    Answer(OBActions::OB_PLAYER_BROADCAST_MESSAGE, message);
}

void GatewaySession::Explain(std::string_view why) {
    if (why.empty() ? !mKnowsWhy : !mHasAsked || !IsAnyHeld()) return;
    mHasAsked = false;
    mKnowsWhy = !why.empty();
    SendBroadcast(MESSAGE, why);
}

// Notes that a player waits for an answer. Requests in `AUTOMATIC_REQUESTS` don't count, because clients send them by
// themselves.
void GatewaySession::NoteAsked(std::string_view what) {
    constexpr std::string_view AUTOMATIC_REQUESTS[] = {"ping", "gettut", "get_keepalive", "f", "dif", "cbvi", "bcn"};
    if (std::ranges::find(AUTOMATIC_REQUESTS, what) == std::end(AUTOMATIC_REQUESTS)) mHasAsked = true;
}

void GatewaySession::Handle(const proto::Action& action) {
    if (action.handler == ActionHandler::GATEWAY) return HandleGateway(action);
    if (action.handler != ActionHandler::ORBIVANE || !mPlayer) return Log("this is for nobody here, or too early");
    switch (static_cast<OBActions>(*action.actionId)) {
        case OBActions::OB_BASE_MESSAGE:
            if (proto::OBBaseMessage message; Read(action, message)) {
                mServer.SetAsking(this);
                ForEachLine(*message.msg, [this](std::string_view line) { NoteAsked(line), mBase.Handle(line); });
                mServer.SetAsking(nullptr);
            }
            break;
        case OBActions::OB_SECTOR_MESSAGE:
            if (proto::OBSectorMessage message; Read(action, message))
                ForEachLine(
                    *message.msg, [&](std::string_view line) { NoteAsked(line), mMaps.Handle(*message.mapId, line); });
            break;
        case OBActions::OB_PELORIX_MESSAGE:
            if (proto::OBPelorixMessage message; Read(action, message))
                ForEachLine(*message.msg, [this](std::string_view line) { HandleSocialLine(line); });
            break;
        case OBActions::OB_FRAMEWORK_API_MESSAGE:
            if (proto::OBFrameworkApiMessage request;
                Read(action, request) && mServer.GetOptions().Unanswered != *request.endpointId)
                NoteAsked(*request.endpointId), Answer(OBActions::OB_FRAMEWORK_API_RESPONSE, mRequests.Handle(request));
            break;
        case OBActions::OB_GATEWAY_PING: Answer(OBActions::OB_GATEWAY_PONG, proto::OBGatewayPong()); break;
        case OBActions::OB_LOG_GENERIC_EVENT: break;  // statistics
        default: Log("nobody answers action " + ToText(*action.actionId));
    }
}

void GatewaySession::HandleSocialLine(std::string_view line) {
    NoteAsked(line);
    if (line.size() > MAX_LINE) return Log("a line is too long");
    if (mServer.GetOptions().Unanswered == line.substr(0, line.find(' '))) return;
    if (!mServer.GetCommunity().HandleLine(*mPlayer, line)) Log("nobody answers " + std::string(line.substr(0, 20)));
}

void GatewaySession::HandleGateway(const proto::Action& action) {
    switch (static_cast<proto::Actions>(*action.actionId)) {
        case proto::Actions::PING:
            return SendAction(ActionHandler::GATEWAY, static_cast<int>(proto::Actions::PONG), {});
        case proto::Actions::DISCONNECT: return Close();
        case proto::Actions::AUTHENTICATE:
            if (proto::UserInfo user; Read(action, user)) SignIn(user);
            return;
        default: Log("nobody answers the gateway's action " + ToText(*action.actionId));
    }
}

// ---- Signing in ----

void GatewaySession::SignIn(const proto::UserInfo& user) {
    if (mServer.GetOptions().Unanswered == "sign-in") return;
    proto::AuthenticationResponse response;
    const ServerOptions& options = mServer.GetOptions();
    // A client that has signed in can't become another player.
    if (options.LoginAnswer.empty() || options.IsLoginAccepted)
        response.code = mPlayer ? REFUSED : FindPlayer(user, response);
    if (!options.LoginAnswer.empty()) response.code = options.LoginAnswer;
    std::string payload;
    if (Encode(response, payload))
        SendAction(ActionHandler::GATEWAY, static_cast<int>(proto::Actions::AUTHENTICATE_RESPONSE), payload);
    mServer.GetTranscript().Add("< " + ToText(response));
}

// Returns the code for the response. A player who isn't known yet is created.
std::string GatewaySession::FindPlayer(const proto::UserInfo& user, proto::AuthenticationResponse& response) {
    World& world = mServer.GetWorld();
    const bool isGuest = *user.authType == "guestid";
    std::string credential = *user.authData;
    mPlayer = world.Find(*user.authType, credential);
    if (!mPlayer) {
        // A guest with an unknown token becomes a new player. If the server refused the token, the guest could never
        // sign in again, since clients keep it.
        if (isGuest) credential = MakeGuid();
        if (!credential.empty()) mPlayer = world.Add(*user.authType, credential);
        if (!mPlayer) return REFUSED;
        response.isNew = true;
        mPlayer->Base.Home.Look = mServer.GetPlan().LookOf(mPlayer->HomePlanet);
        mServer.GetMaps().TellMove(*mPlayer);
        mServer.SaveSoon(*mPlayer);
    }
    if (mPlayer->Networks.insert(ToText(*user.authPlatform)).second) mServer.SaveSoon(*mPlayer);
    response.authenticated = true;
    response.playerid = ToText(mPlayer->Id);
    response.sessionId = MakeGuid();
    response.installTime = static_cast<int32_t>(mPlayer->InstallTime);
    if (const std::string node = mServer.TakeRedirect(); !node.empty()) response.redirectNodeId = node;
    return isGuest ? "LOGIN_SUCCESS_GUEST|" + credential : "LOGIN_SUCCESS";
}

bool GatewaySession::Keep(std::string& settings, const Json& changed) {
    std::string text = WriteJson(changed);
    if (text.size() > MAX_LINE) return false;
    settings = std::move(text);
    mServer.SaveSoon(*mPlayer);
    return true;
}

}  // namespace qd::server
