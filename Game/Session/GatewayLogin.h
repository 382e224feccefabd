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

// Signs the player in at the gateway, and does what the gateway's answer asks for: for example, joins the base,
// connects to another server, or shows why the player can't play. Each session has one object of this class. Main
// thread.
class GatewayLogin : public Disposable {
    using Text = std::string_view;
public:
    explicit GatewayLogin(GatewaySession& session);
    void OnAnswer(const proto::AuthenticationResponse& response);
    // True after the gateway has refused a credential, until it accepts the player. In this time, saved credentials
    // aren't used.
    static bool IsTokenReconnect() { return sIsTokenReconnect; }

private:
    static constexpr Logger log = Log::GetLoggerForClass<GatewayLogin>();
    // The gateway's answer. Its code has the form "LOGIN_SUCCESS_GUEST|data".
    struct Answer {
        explicit Answer(const proto::AuthenticationResponse& response);
        bool IsAuthenticated, IsNew;
        std::string PlayerId, Node;
        std::string Code, Data;  // the code is in capitals; never log the data, as it may be a secret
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
