/*
 * Sends framework requests through the `GameServiceProvider` and matches each answer to its
 * callback by the request's id. `Out` stores the callback under a new id and sends;
 * `OnFrameworkMessage` later finds it, removes it and runs it. Requests that may need a newer
 * Google login first pass `WaitsForGoogleLogin`, which can put them off until a follow-up call
 * sends them. `Dispose` drops the provider and all waiting callbacks, after which `Out` only logs
 * a warning.
 */
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "QDProto/Enumerations.h"

namespace qd {

static constexpr Logger frameworkLog = Log::GetLoggerForClass<FrameworkGatewayConnection>();
// returned in place of a request's id, while the request waits for a new Google login
static constexpr std::string_view WAITS_FOR_LOGIN = "Google login refresh";

std::string CorrelationIdManager::GetUnique() {
    static int current = 0;
    return ToText(++current);
}

FrameworkGatewayConnection::FrameworkGatewayConnection(GameServiceProvider& gatewayComms)
    : mGatewayProvider(&gatewayComms) {
    gatewayComms.OnFrameworkMessage.Add<&FrameworkGatewayConnection::OnFrameworkMessage>(this);
    doors::Session::FrameworkComms.SetObject(this);
}

void FrameworkGatewayConnection::Dispose() {
    mGatewayProvider = nullptr;
    mPendingRequests.clear();
    Disposable::Dispose();
}

std::string FrameworkGatewayConnection::Out(Text endPoint, const Parameters& parameters, Text data, Callback callback) {
    if (!mGatewayProvider) {
        frameworkLog.Warn("Comms have been disposed");
        return {};
    }
    std::string id = CorrelationIdManager::GetUnique();
    // The callback is stored before the request is sent, so an answer finds it however early it
    // comes. Without a callback nothing is stored, and the answer is ignored.
    if (callback) mPendingRequests.push_back({id, callback});
    mGatewayProvider->SendFrameworkMessage(id, endPoint, parameters, data);
    return id;
}

int FrameworkGatewayConnection::OutRepeating(float interval, Text endPoint) {
    if (mGatewayProvider) return mGatewayProvider->SendFrameworkMessageRepeating(interval, endPoint);
    frameworkLog.Warn("Comms have been disposed");
    return GameServiceProvider::NOT_REPEATED;
}

void FrameworkGatewayConnection::CancelRequest(Text correlationId) {
    // Only the callback is removed; a request that was sent isn't recalled. An unknown id changes
    // nothing.
    std::erase_if(
        mPendingRequests, [&](const IdToCallback& request) { return request.CorrelationId == correlationId; });
}

void FrameworkGatewayConnection::OnFrameworkMessage(Text correlationId, bool successful, Text data) {
    const auto found = std::ranges::find(mPendingRequests, correlationId, &IdToCallback::CorrelationId);
    if (found == mPendingRequests.end()) return;
    // The entry is taken out before the callback runs, because the callback may send a new
    // request, and the `push_back` in `Out` would make `found` invalid. It also means that a
    // second answer with the same id finds nothing.
    const Callback callback = std::move(found->Callback);
    mPendingRequests.erase(found);
    try {
        callback->Process({successful, data});
    } catch (const std::exception& error) {
        // only the callback's name is logged, as its bound values may be secrets
        const std::string called = ToText(callback);
        // Cuts the text at the first bracket, where the bound values begin. Without a bracket,
        // `find` returns `npos` and `substr` keeps the whole text.
        frameworkLog.Error("Failed processing framework response. Callback: ", Text(called).substr(0, called.find('(')),
            " Successful: ", successful, ", Exception: ", error);
        frameworkLog.Remote("CRITICAL.OnFrameworkMessage",
            "Failed processing framework message. Stack Top: ", ExceptionUtil::GetTopLineForLog(error),
            " Exception: ", error);
    }
}

// ---- Requests for which a sign-in may be too old ----

bool FrameworkGatewayConnection::WaitsForGoogleLogin(Ref<Call> then) {
    // On true the caller must not send the request itself, as that is left to `then`; on false it
    // sends at once.
    return doors::Accounts::HandleGoogleLoginRefresh(std::move(then));
}

std::string FrameworkGatewayConnection::OutForPlayer(Text endPoint, Callback callback) {
    // If the request is put off, the caller gets a fixed text instead of a number. `CancelRequest`
    // matches no request with it, and the id that `Out` creates later isn't passed on.
    if (WaitsForGoogleLogin(Call::Make<&FrameworkGatewayConnection::OnGoogleLoginRefreshed>(this, endPoint, callback)))
        return std::string(WAITS_FOR_LOGIN);
    return Out(endPoint, {Config::Inst().AUTH_DATA}, callback);
}

std::string FrameworkGatewayConnection::GetPlayerAvatarURL(Text playerID, Callback callback) {
    // The follow-up sends the same end point and player ID as the direct way below, so this
    // request needs no new credential in its parameters.
    if (WaitsForGoogleLogin(Call::Make<&FrameworkGatewayConnection::SendGetPlayerAvatarURL>(this, playerID, callback)))
        return std::string(WAITS_FOR_LOGIN);
    return Out("get_playeravatarurl", {playerID}, callback);
}

void FrameworkGatewayConnection::OnGoogleLoginRefreshed(Text endPoint, Callback callback) {
    frameworkLog.Info("OnGoogleLoginRefreshed: ", endPoint);
    // Reads the credential from the accounts after the refresh, whereas `OutForPlayer` sends the
    // one in `Config` when there is no wait. If it is empty, the error is logged and the request
    // still goes out with an empty parameter.
    const std::string authData = doors::Accounts::AuthDataOf(proto::AuthPlatform::gpl);
    if (authData.empty())
        frameworkLog.Error("Error.FrameworkGatewayConnection.OnGoogleLoginRefreshed. GoogleAuthData is null");
    Out(endPoint, {authData}, callback);
}

}  // namespace qd
