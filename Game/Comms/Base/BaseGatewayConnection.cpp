/*
 * Carries text lines between the game and the base server. A line that is sent once passes through
 * `SendUnlogged`, which counts it; `Out` and `SendPrivate` differ only in what they log before
 * that. Repeating lines go straight to the gateway provider and aren't counted. Answers arrive in
 * `Dispatch`, which splits them into tokens for `OnLine`. `RequestTutorialVersion` and `NoteAck`
 * keep the two counters that show how far the server has got.
 */
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Json.h"
#include "QDProto/Enumerations.h"

namespace qd {

static constexpr Logger baseLog = Log::GetLoggerForClass<BaseGatewayConnection>();

BaseGatewayConnection::BaseGatewayConnection(GameServiceProvider& gatewayComms) : GameGatewayConnection(gatewayComms) {
    gatewayComms.OnBaseMessage.Add<&BaseGatewayConnection::OnBaseMessage>(this);
    doors::RootView::BaseComms.SetObject(this);
}

// Lines with one of the two prefixes are passed on whole and never reach `OnLine`.
void BaseGatewayConnection::Dispatch(Text line, int) {
    // Answers about private conversations and friends may come over this channel, too.
    if (line.starts_with("conv client ") || line.starts_with("friend client "))
        return mGatewayProvider->OnPelorixMessage.Raise(line);
    const Tokens tokens = GetAsTokens(line, Strings::NAMED);
    // A standard exception from the handler ends the work on this line only. It is reported
    // together with the tokens, and the caller doesn't see it.
    try {
        OnLine(tokens);
    } catch (const std::exception& error) {
        ReportFault("base", tokens, error);
    }
}

void BaseGatewayConnection::Out(Text line) {
    if (mGatewayProvider) baseLog.Info("BaseGatewayConnection: ", line);
    SendUnlogged(line);
}

void BaseGatewayConnection::SendPrivate(Text what, Text line) {
    if (mGatewayProvider) baseLog.Info(what, ": out ", line.size(), " bytes");
    SendUnlogged(line);
}

void BaseGatewayConnection::SendUnlogged(Text line) {
    // The line is counted even if the gateway is gone and the line can't be sent.
    ++mSent;
    if (mGatewayProvider) mGatewayProvider->SendBaseMessage(line);
    else baseLog.Warn("Comms have been disposed");
}

int BaseGatewayConnection::OutRepeating(Text line, float interval) {
    if (!mGatewayProvider) {
        baseLog.Warn("Comms have been disposed");
        return GameServiceProvider::NOT_REPEATED;
    }
    baseLog.Info("BaseGatewayConnection(Repeating): ", line, "  Freq: ", interval);
    return mGatewayProvider->SendBaseMessageRepeating(line, interval);
}

void BaseGatewayConnection::ClearRepeatingMessage(int handleId) {
    if (mGatewayProvider) mGatewayProvider->ClearRepeatingMessage(handleId);
}

int BaseGatewayConnection::RequestTutorialVersion() {
    SendUnlogged("gettut");  // not logged: it follows each order, and would fill the log
    // The first call returns 1, and `HasAck(1)` becomes true with the first answer.
    return ++mAckRequests;
}

void BaseGatewayConnection::NoteAck() {
    // A script on the server can send this answer without a request. Such an answer must not acknowledge a later
    // request, so there are never more answers than requests.
    mAcks = std::min(mAcks + 1, mAckRequests);
    // This is raised even if the count stayed the same: after 2 requests and 2 answers, a further
    // answer leaves `mAcks` at min(3, 2) = 2.
    OnAck.Raise();
}

void BaseGatewayConnection::ConnectToBase(Text playerId) {
    // `exchange` sets the flag before the line is sent and yields its old value, so only the first
    // call sends.
    if (!std::exchange(mConnected, true)) Send('c', playerId);
}

void BaseGatewayConnection::DebugCommand(Text debugMsg) {
    baseLog.Info("DebugCommand: ", debugMsg);
    Out(debugMsg);
}

void BaseGatewayConnection::DeleteAccount(Text banMessage) {
    const Json payload = {
        {"userID", Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerId", "")},
        {"banMessage", banMessage},
        {"appleSessionToken", doors::Accounts::AuthDataOf(proto::AuthPlatform::aso)},
    };
    // Base64 lets the message keep its blanks and quotes inside a single word. The line isn't
    // logged, because it holds a session token.
    SendUnlogged(Words("delacc", ToBase64(WriteJson(payload))));
}

void BaseGatewayConnection::GetFleetTemplates(Text id, int respId, std::span<const std::string> templates) {
    std::string list;
    // The first name gets a comma before it and each later one a colon. With `respId` 7, the names
    // A and B give "7,A:B", and an empty list gives just "7".
    for (const std::string& name : templates) (list += list.empty() ? ',' : ':') += name;
    Command(id, "gft", ToText(respId) + list);
}

void BaseGatewayConnection::SendPrivateConversationMessage(Text convoId, Text recipientId, Text recipientName,
    Text recipientAllianceId, Text /*recipientAllianceTag*/, Text text, Text lang) {
    const std::string& chatLanguage = Config::Inst().ChatLanguage();
    // The text's own language goes inside the encoded body, as in "en:hello", while the player's
    // chat language follows it as a separate word.
    const std::string body = Joined(
        ':', lang.empty() ? chatLanguage : lang, StringUtil::SanitiseUserStringForDisplay(text));
    SendUnlogged(Words("conv base", convoId, "send",
        Make_ConverstationPlayerInfo(recipientId, recipientName, recipientAllianceId), ToBase64(body), chatLanguage));
}

void BaseGatewayConnection::SendPrivateMessage(Text convMgrId, Text recipientId, Text recipientName,
    Text recipientAllianceId, Text recipientAllianceTag, Text text) {
    Command(convMgrId, "sm", recipientId, recipientName, recipientAllianceId, recipientAllianceTag, ToBase64(text));
}

void BaseGatewayConnection::SendPrivateMessage(Text convMgrId, Text text) { Command(convMgrId, "sm", ToBase64(text)); }

std::string BaseGatewayConnection::Underscored(Text text, char replaced) {
    std::string result(text);
    std::ranges::replace(result, replaced, '_');
    return result;
}

}  // namespace qd
