/*
 * Speaks the gateway's protocol on top of `GameConnection`. Outgoing actions are built in one
 * reused message and encoded into one reused buffer. Incoming ones update the clock offset, and
 * are then handled here if they belong to the gateway itself, or raised as an event for other
 * code. The sign-in flags start anew with each `Connect`, and when the connection is lost they
 * help decide whether the stored server id is forgotten.
 */
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Platform/Device/Preferences.h"

namespace qd {

using proto::ActionHandler, proto::Actions;

static constexpr Logger gatewayLog = Log::GetLoggerForClass<GatewayConnection>();
static constexpr std::string_view CLIENT_TECHNOLOGY = "native", NODE_KEY = "gatewayNodeId", DISCONNECTED = "dc";

// ---- Sending ----

void GatewayConnection::WarnOfUnsent(std::string_view problem) { gatewayLog.Warn("Cannot Send Message. ", problem); }

// Leaves the finished frame in `mFrame`, which the next call overwrites, so callers must pass it
// on at once. On failure it logs the problem and returns false, and nothing may be sent.
bool GatewayConnection::BuildFrame(ActionHandler handler, int actionId, std::string_view payload) {
    mOutgoing.Clear();
    mOutgoing.handler = handler;
    mOutgoing.actionId = actionId;
    if (!payload.empty()) mOutgoing.payload = payload;
    mFrame.clear();
    std::string problem;
    // A socket counts as connected even before its first pong, which lets the discovery ping
    // through this check.
    if (!IsConnected()) problem = "mConnection is null";
    else if (EncodeDelimited(mOutgoing, mFrame, &problem)) return true;
    WarnOfUnsent(problem);
    return false;
}

void GatewayConnection::SendPayload(ActionHandler handler, int actionId, std::string_view payload) {
    if (BuildFrame(handler, actionId, payload)) mConnection->Send(mFrame);
}

int GatewayConnection::SendPayloadRepeating(
    float interval, ActionHandler handler, int actionId, std::string_view payload) {
    // If no frame could be built, the caller gets the id of the `Empty` handle and nothing is
    // repeated.
    return (BuildFrame(handler, actionId, payload) ? mConnection->SendRepeating(mFrame, interval)
                                                   : RepeatingSendHandle::Empty)
        .mId;
}

void GatewayConnection::ClearRepeatingMessage(int handleId) {
    if (mConnection) mConnection->ClearRepeating({handleId});
}

void GatewayConnection::ClearAllRepeatingMessages() {
    if (mConnection) mConnection->ClearAllRepeating();
}

void GatewayConnection::PingServerInternal() { SendMessage(ActionHandler::GATEWAY, static_cast<int>(Actions::PING)); }

void GatewayConnection::Authenticate(proto::DevicePlatform devicePlatform, proto::AuthPlatform authPlatform,
    proto::DistributionPlatform distributionPlatform, std::string_view authType, std::string_view authData,
    std::string_view clientIP) {
    const Config& config = Config::Inst();
    proto::UserInfo login;
    login.authType = authType;
    login.authData = authData;
    login.clientIp = clientIP;
    login.trackingIds = Services::TrackingIds();
    login.clientVersion = config.CLIENT_VERSION;
    login.clientTechnology = CLIENT_TECHNOLOGY;
    login.authPlatform = authPlatform;
    login.devicePlatform = devicePlatform;
    // A hard version of 3 and a soft version of 12 give "v3.v12".
    login.clientBuildVersion = fmt::format("v{}.v{}", config.CLIENT_HARD_VERSION, config.CLIENT_SOFT_VERSION);
    // The list is empty if too many attempts were logged. The sign-in is then sent without this
    // information.
    for (const auto& stage : mConnectionAnalytics.GetData()) login.connectInfo.Add(stage);
    login.distributionPlatform = distributionPlatform;
    SendMessageWithPayload(ActionHandler::GATEWAY, static_cast<int>(Actions::AUTHENTICATE), login);
    // Stays set until the response has been read or `Connect` starts anew.
    mAwaitsLogin = true;
}

void GatewayConnection::Update() {
    GameConnection::Update();
    const double allowed = CommsEvents::GameTimeoutSeconds(), away = CommsEvents::SecondsSinceInput();
    const bool isAway = IsConnected() && allowed > 0 && away > allowed;
    // Raises the event only on the change to being away, and not in each frame. With 300 seconds
    // allowed, it comes in the first frame above 300, and again only after `isAway` has been false
    // in between. A limit of 0 turns this off. Closing the connection is left to the event's
    // handlers.
    if (!std::exchange(mIsPlayerAway, isAway) && isAway) {
        gatewayLog.Info("Input not received for ", away, " seconds. Disconnecting from server");
        CommsEvents::OnUserInputGameTimeout.Raise();
    }
}

// ---- Receiving ----

bool GatewayConnection::HandleMessage(std::string_view bytes) {
    // Returning false makes the base class call `OnBadMessage`, and the message doesn't count as
    // progress of the server.
    if (!Decode(bytes, mIncoming)) return false;
    if (mIncoming.timestamp.Specified()) {
        constexpr int64_t ON_ITS_WAY = 20;
        // How far the server's clock is ahead of this device's, in milliseconds. A timestamp of
        // 10000 received at the local time 9500 gives 10000 - 9500 + 20 = 520.
        mTimeOffset = static_cast<int64_t>(*mIncoming.timestamp) - OSTime::GetUTCTimeMilli() + ON_ITS_WAY;
    }
    // An exception in a handler ends the work on this message only. The method still returns true,
    // as the message itself could be read and shows that the server works.
    try {
        if (*mIncoming.handler == ActionHandler::GATEWAY) HandleGatewayAction(mIncoming);
        else OnActionEvent.Raise(mIncoming);
    } catch (const std::exception& error) {
        // The message may contain a password or token, so only its length is logged.
        gatewayLog.Error("Failed processing network message. Handler: ", *mIncoming.handler,
            ", Action: ", *mIncoming.actionId, ", Timestamp: ", *mIncoming.timestamp, ", Payload: len ",
            mIncoming.payload->size(), ". Exception: ", error);
        gatewayLog.Remote("CRITICAL.GatewayConnection.Update",
            "Failed processing network message (See log for info). Stack Top: ", ExceptionUtil::GetTopLineForLog(error),
            " Exception: ", error.what());
    }
    return true;
}

void GatewayConnection::OnBadMessage() { gatewayLog.Error("A message can't be read, and was dropped"); }

void GatewayConnection::HandleGatewayAction(const proto::Action& action) {
    // Decodes the payload into whichever type the case needs. If it is missing or unreadable, this
    // is logged and the case returns without raising its event, while the connection stays open.
    auto read = [&](auto& message) {
        std::string problem = "payload is null";
        if (action.payload.Specified() && Decode(*action.payload, message, &problem)) return true;
        gatewayLog.Error("Received ", static_cast<Actions>(*action.actionId), " but ", problem);
        return false;
    };
    switch (static_cast<Actions>(*action.actionId)) {
        case Actions::AUTHENTICATE_RESPONSE: {
            proto::AuthenticationResponse response;
            if (!read(response)) return;
            // Set even if the sign-in was refused, unlike `mIsAuthenticated`. A refusal still
            // proves that the server exists, so `ReportLoss` keeps its id.
            mHasAnsweredLogin = true;
            mAwaitsLogin = false;
            mIsAuthenticated = response.authenticated;
            gatewayLog.Info("Request to authenticate successful: ", mIsAuthenticated);
            CommsEvents::OnItemFinishedLoading.Raise(0.5f);
            return OnAuthenticated.Raise(response);
        }
        // Doesn't touch the sign-in flags: only `AUTHENTICATE_RESPONSE` counts as an answer to the
        // sign-in.
        case Actions::ERROR_RESPONSE: {
            proto::ErrorResponse response;
            if (!read(response)) return;
            gatewayLog.Error(
                "Received error response. Error: ", response.errorCode, ", Message: ", response.errorMessage);
            return OnErrorResponse.Raise(response.errorCode, response.errorMessage);
        }
        case Actions::GENERIC_RESPONSE: {
            proto::GenericResponse response;
            if (!read(response)) return;
            gatewayLog.Info("[GENERIC_RESPONSE] Success: ", response.success, ", Message: ", response.message);
            return OnGenericResponse.Raise(response.success, response.message);
        }
        case Actions::PONG: return HandlePong();
        case Actions::DEV_INFO: {
            proto::DevInfo info;
            // An empty name is ignored, so that it can't replace the host that is already
            // configured.
            if (!read(info) || info.battleHostname->empty()) return;
            gatewayLog.Info("Battle hostname: ", info.battleHostname);
            return Config::Inst().SetCombatHost(info.battleHostname);
        }
        default: gatewayLog.Warn("Received unhanded gateway message: ", static_cast<Actions>(*action.actionId));
    }
}

void GatewayConnection::HandlePong() {
    // Must run first, as it stops the ping timer and so completes the sample that is read below.
    GameConnection::HandlePong();
    PerformanceManager::Inst().AddPingSample(
        PingKind::GATEWAY, static_cast<int>(mAveragePingTimer.GetMostRecentSample()));
}

// ---- Ending the connection ----

void GatewayConnection::Connect() {
    NetworkStable = true;
    // Reset before the search starts. An answer from an earlier session would otherwise make
    // `ReportLoss` keep the id of a server that no longer responds.
    mIsAuthenticated = mHasAnsweredLogin = mAwaitsLogin = false;
    GameConnection::Connect();
}

void GatewayConnection::ReportLoss(std::string_view message) {
    // While the client is already disconnecting, the loss is neither reported nor a reason to
    // forget the server.
    if (CommsEvents::IsDisconnecting()) return;
    // The client connects first to the server that it used last time. It forgets that server if the sign-in wasn't
    // answered, as the server may no longer exist.
    if (!mHasAnsweredLogin && !UserTriggeredDisconnect && !GetGatewayNodeId().empty()) ClearGatewayNodeId();
    CommsEvents::OnCommsDisconnection.Raise(message, DISCONNECTED);
}

void GatewayConnection::HandleConnectionFailed() { ReportLoss("GatewayConnection. Connection failed"); }

void GatewayConnection::OnConnectionError(std::string_view problem) {
    gatewayLog.Remote("ERROR.GatewayConnection.OnConnectionError", problem);
    ReportLoss("GatewayConnection" + std::string(problem));
}

void GatewayConnection::OnDisconnect() {
    // The base class only writes the log, so the loss has to be reported separately.
    GameConnection::OnDisconnect();
    ReportLoss("OnDisconnect");
}

void GatewayConnection::SetGatewayNodeId(std::string_view id) {
    gatewayLog.Info("SetGatewayNodeId: ", id);
    Preferences::SetText(NODE_KEY, id);
    Preferences::Save();
}

// `ReportLoss` takes an empty text to mean that no server is stored.
std::string GatewayConnection::GetGatewayNodeId() { return Preferences::GetText(NODE_KEY); }

void GatewayConnection::ClearGatewayNodeId() {
    gatewayLog.Info("ClearGatewayNodeId");
    Preferences::Remove(NODE_KEY);
    Preferences::Save();
}

}  // namespace qd
