#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/JsonForward.h"
#include "QDProto/Forward.h"

namespace qd {

class GatewaySession;
struct FrameworkResponse;
struct LoginData;
enum class LoginResult;

// Shows the gateway who the player is, and does what its answer asks for: the base, another node, a new credential, or
// a message that tells the player why they can't play. One a session. Main thread.
class GatewayLogin : public Disposable {
    using Text = std::string_view;
public:
    explicit GatewayLogin(GatewaySession& session);
    void OnAnswer(const proto::AuthenticationResponse& response);
    // Until a gateway accepts the player: this start follows a refused credential.
    static bool IsTokenReconnect() { return sIsTokenReconnect; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<GatewayLogin>();
    // "LOGIN_SUCCESS_GUEST|data"
    struct Answer {
        explicit Answer(const proto::AuthenticationResponse& response);
        bool IsAuthenticated, IsNew;
        std::string PlayerId, Node;
        std::string Code, Data;  // the code in capitals; what comes with it may be a secret
    };
    enum class Then { GO_ON, STOP };
    struct Row;
    static const Row CODES[];

    void Redirect(const Answer& answer);
    Then OnInvalidLogin(const Answer& answer);
    Then OnRefreshTokenExpired(const Answer& answer);
    Then OnInstallFailure(const Answer& answer);
    Then OnSuccess(const Answer& answer);
    Then OnGuestSuccess(const Answer& answer);
    Then OnSuspended(const Answer& answer);
    Then OnClosedBeta(const Answer& answer);
    void OnRefusedWithoutReason(const Answer& answer);

    void OnGoogleRefreshTokenReceived(const LoginData& data, LoginResult result, Text playerId, bool isNew);
    void OnRefreshTokenSentResponse(const FrameworkResponse& response, Text playerId, bool isNew);

    inline static bool sIsTokenReconnect = false;
    WeakRef<GatewaySession> mSession;
};

}  // namespace qd
