#include "Game/Comms/GameServiceProvider.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "QDProto/Codec.h"
#include "QDProto/GameService.h"

namespace qd {

static constexpr Logger providerLog = Log::GetLoggerForClass<GameServiceProvider>();
using proto::OBActions;

GameServiceProvider::GameServiceProvider() : mGateway(New<GatewayConnection>()) {
    mGateway->OnConnected.Add<&GameServiceProvider::OnConnected>(this);
    mGateway->OnAuthenticated.Add<&GameServiceProvider::ResponseOnAuthenticate>(this);
    mGateway->OnPingResponse.Add<&GameServiceProvider::ResponseOnPing>(this);
    mGateway->OnActionEvent.Add<&GameServiceProvider::DispatchAction>(this);
    mGateway->OnErrorResponse.Add<&GameServiceProvider::OnGatewayError>(this);
    CommsEvents::OnCommsDisconnection.Add<&GameServiceProvider::OnCommsDisconnection>(this);
}

GameServiceProvider::~GameServiceProvider() = default;

void GameServiceProvider::Dispose() {
    // comes first: a disposed object gets no events, and closing the connection would raise some
    Disposable::Dispose();
    SafeDispose(mGateway);
}

void GameServiceProvider::Connect(std::string_view hostname, std::string_view ip, std::vector<int> ports) {
    mIsLossKnown = false;
    if (mGateway) mGateway->ConnectToServer(ip, hostname, std::move(ports));
}

void GameServiceProvider::Authenticate(proto::DevicePlatform devicePlatform, proto::AuthPlatform authPlatform,
    proto::DistributionPlatform distributionPlatform, std::string_view authType, std::string_view authData,
    std::string_view clientIP) {
    providerLog.Info("Sending authentication action");
    if (mGateway)
        mGateway->Authenticate(devicePlatform, authPlatform, distributionPlatform, authType, authData, clientIP);
}

void GameServiceProvider::Update() {
    if (mGateway) mGateway->Update();
}

bool GameServiceProvider::IsConnected() const { return mGateway && mGateway->IsConnected(); }

bool GameServiceProvider::IsAuthenticated() const { return mGateway && mGateway->IsAuthenticated(); }

bool GameServiceProvider::GatewayConnectionStable() const { return IsConnected() && mGateway->NetworkStable; }

std::string GameServiceProvider::ConnectionDetails() const { return mGateway ? mGateway->ConnectionDetails() : ""; }

std::string GameServiceProvider::ServerIP() const { return mGateway ? mGateway->RemoteIP() : ""; }

int64_t GameServiceProvider::TimeOffsetMilli() const { return mGateway ? mGateway->TimeOffsetMilli() : 0; }

bool GameServiceProvider::UserTriggeredDisconnect() const { return mGateway && mGateway->UserTriggeredDisconnect; }

void GameServiceProvider::SetUserTriggeredDisconnect(bool isTriggered) {
    providerLog.Info("UserTriggeredDisconnect:", isTriggered);
    if (mGateway) mGateway->UserTriggeredDisconnect = isTriggered;
}

// ---- Sending ----

bool GameServiceProvider::CanSendOrDie() {
    if (CanSend()) return true;
    const std::string problem = IsConnected() ? "Not Authenticated" : "Not Connected";
    providerLog.Info(problem);
    if (!mIsLossKnown) CommsEvents::OnCommsDisconnection.Raise("GameServiceProvider: " + problem, "dc");
    return false;
}

template <class T> void GameServiceProvider::Send(OBActions action, const T& message) {
    if (CanSendOrDie())
        mGateway->SendMessageWithPayload(proto::ActionHandler::ORBIVANE, static_cast<int>(action), message);
}

template <class T> int GameServiceProvider::SendRepeating(float interval, OBActions action, const T& message) {
    if (!CanSendOrDie()) return NOT_REPEATED;
    return mGateway->SendMessageWithPayloadRepeating(
        interval, proto::ActionHandler::ORBIVANE, static_cast<int>(action), message);
}

void GameServiceProvider::SendBaseMessage(std::string_view text) {
    proto::OBBaseMessage message;
    message.msg = text;
    Send(OBActions::OB_BASE_MESSAGE, message);
}

int GameServiceProvider::SendBaseMessageRepeating(std::string_view text, float interval) {
    proto::OBBaseMessage message;
    message.msg = text;
    return SendRepeating(interval, OBActions::OB_BASE_MESSAGE, message);
}

void GameServiceProvider::SendSectorMessage(int mapId, std::string_view text) {
    proto::OBSectorMessage message;
    message.mapId = mapId;
    message.msg = text;
    Send(OBActions::OB_SECTOR_MESSAGE, message);
}

void GameServiceProvider::SendPelorixMessage(std::string_view taskType, std::string_view text) {
    proto::OBPelorixMessage message;
    message.taskType = taskType;
    message.msg = text;
    Send(OBActions::OB_PELORIX_MESSAGE, message);
}

void GameServiceProvider::SendFrameworkMessage(std::string_view correlationId, std::string_view endPoint,
    std::span<const std::string_view> parameters, std::string_view data) {
    proto::OBFrameworkApiMessage message;
    message.correlationId = correlationId;
    message.endpointId = endPoint;
    for (std::string_view parameter : parameters) message.params.Add(parameter);
    if (data.data()) message.data = data;
    Send(OBActions::OB_FRAMEWORK_API_MESSAGE, message);
}

int GameServiceProvider::SendFrameworkMessageRepeating(float interval, std::string_view endPoint) {
    proto::OBFrameworkApiMessage message;
    message.correlationId = "-1";  // the answers to these messages are ignored
    message.endpointId = endPoint;
    return SendRepeating(interval, OBActions::OB_FRAMEWORK_API_MESSAGE, message);
}

void GameServiceProvider::LogGenericEvent(std::string_view tag, std::string_view jsonBlob) {
    proto::OBLogGenericEventMessage message;
    message.tag = tag;
    message.data = jsonBlob;
    Send(OBActions::OB_LOG_GENERIC_EVENT, message);
}

int GameServiceProvider::SendPingRepeating(float interval) {
    providerLog.Trace("SendPingRepeating Interval: ", interval, ", IsConnected: ", IsConnected());
    if (!IsConnected()) return NOT_REPEATED;
    return mGateway->SendMessageRepeating(
        interval, proto::ActionHandler::ORBIVANE, static_cast<int>(OBActions::OB_GATEWAY_PING));
}

bool GameServiceProvider::SendPing() {
    if (!CanSendOrDie()) return false;
    mGateway->PingServer(GameConnection::PingType::KEEPALIVE);
    return true;
}

void GameServiceProvider::SendSamplePing() {
    if (CanSend()) mGateway->PingServer(GameConnection::PingType::SAMPLE);
}

void GameServiceProvider::SendDisconnectToGateway() {
    if (CanSend()) mGateway->SendMessage(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::DISCONNECT));
}

void GameServiceProvider::ClearRepeatingMessage(int handleId) {
    if (mGateway) mGateway->ClearRepeatingMessage(handleId);
}

void GameServiceProvider::ClearAllRepeatingMessages() {
    if (mGateway) mGateway->ClearAllRepeatingMessages();
}

// ---- Messages from the gateway ----

void GameServiceProvider::OnConnected() {
    providerLog.Info("OnConnectedEvent");
    OnConnectionChanged.Raise(true);
}

void GameServiceProvider::ResponseOnAuthenticate(const proto::AuthenticationResponse& response) {
    if (response.authenticated) mUserId = response.playerid;
    OnAuthenticated.Raise(response);
    if (response.authenticated) OnEnableGenericEventLog.Raise();
}

void GameServiceProvider::OnGatewayError(proto::ErrorCodes code, std::string_view message) {
    providerLog.Remote("CRITICAL.GameServicesProvider.onGatewayError", "Error code: ", code, ", Message: ", message);
    if (code == proto::ErrorCodes::NOT_CONNECTED_TO_MAP) providerLog.Error("Not connected to a map");
}

// Returns the text in the player's language, or else the message's general text, or else a text in any language.
static std::string_view TextInPlayerLanguage(const proto::OBPlayerBroadcastMessage& message) {
    for (const auto& text : message.localisation)
        if (text.lang == Config::Inst().DEFAULT_LANGUAGE) return text.text;
    return message.text->empty() && !message.localisation.empty() ? *message.localisation.begin()->text : *message.text;
}

void GameServiceProvider::DispatchAction(const proto::Action& action) {
    if (action.handler != proto::ActionHandler::ORBIVANE) return;
    static proto::OBBaseResponse base;  // the two most frequent messages are reused, to save allocations
    static proto::OBSectorResponse sector;
    // Decodes a message only if its event has a handler. A message that can't be decoded is dropped.
    const auto read = [&](const auto& event, auto& message) {
        std::string problem;
        if (event.IsEmpty()) return false;
        message.Clear();
        if (action.payload->empty()
            || DecodeMessage(*action.payload, Packing::FLAGGED, GATEWAY_LIMITS, message, &problem))
            return true;
        providerLog.Error("A message of the game can't be read: ", problem);
        return false;
    };
    switch (const auto id = static_cast<OBActions>(*action.actionId)) {
        case OBActions::OB_BASE_RESPONSE:
            if (read(OnBaseMessage, base)) OnBaseMessage.Raise(base.msg);
            break;
        case OBActions::OB_SECTOR_RESPONSE:
            if (read(OnMetaMessage, sector)) OnMetaMessage.Raise(sector.msg, sector.mapId);
            break;
        case OBActions::OB_PLAYER_BROADCAST_MESSAGE:
            if (proto::OBPlayerBroadcastMessage message; read(OnBroadcastMessage, message))
                OnBroadcastMessage.Raise(message.type, TextInPlayerLanguage(message));
            break;
        case OBActions::OB_GATEWAY_PONG: providerLog.Info("GP_GATEWAY_PONG received"); break;
        case OBActions::OB_FRAMEWORK_API_RESPONSE:
            if (proto::OBFrameworkApiResponse message; read(OnFrameworkMessage, message))
                OnFrameworkMessage.Raise(message.correlationId, message.success,
                    message.data.Specified() ? std::string_view(message.data) : std::string_view());
            break;
        case OBActions::OB_PELORIX_RESPONSE:
            if (proto::OBPelorixResponse message; read(OnPelorixMessage, message)) OnPelorixMessage.Raise(message.msg);
            break;
        default: providerLog.Error("Unhandled GP Action: ", id);
    }
}

}  // namespace qd
