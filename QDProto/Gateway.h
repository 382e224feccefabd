// The messages of the gateway, which is the server that passes messages on to other servers. `Action` contains all
// others.
#pragma once
#include "QDProto/Enumerations.h"
#include "QDProto/Message.h"

namespace qd::proto {

// These functions return the part of a field's text that may be logged.
inline std::string_view HIDDEN(std::string_view) { return {}; }
// The text after the character "|" isn't logged, since it may be a secret token.
inline std::string_view BEFORE_BAR(std::string_view text) { return text.substr(0, text.find('|')); }

// All other messages of the gateway are sent as the payload of an `Action`. If the game's service has sent the action,
// its payload begins with a flag byte, see `Framing.h`.
struct Action {
    MESSAGE(Action)
    WIRE(1, Optional, ActionHandler, handler);
    WIRE(2, Optional, int32_t, actionId);     // a value of `Actions`, or of `OBActions` if `handler` is `ORBIVANE`
    WIRE(3, Optional, wire::bytes, payload);  // the message that belongs to `actionId`
    WIRE(4, Optional, uint64_t, timestamp);   // the date on the server, in milliseconds since 1970
    MESSAGE_END
};
struct ConnectFunnel {
    MESSAGE(ConnectFunnel)
    WIRE(1, Required, std::string, stage);  // "resolve" or "connect"
    WIRE(2, Required, bool, result);
    WIRE(3, Optional, std::string, hostname);
    WIRE(4, Optional, std::string, ip);  // all addresses that were found, or the one to which the client connects
    MESSAGE_END
};
struct UserInfo {
    MESSAGE(UserInfo)
    WIRE(2, Optional, std::string, authType);
    WIRE(3, Optional, std::string, authData, HIDDEN);
    WIRE(4, Optional, std::string, clientIp);
    WIRE(5, Optional, std::string, trackingIds, HIDDEN);
    WIRE(6, Optional, int32_t, clientVersion);
    WIRE(7, Optional, std::string, clientTechnology);
    WIRE(8, Optional, AuthPlatform, authPlatform);
    WIRE(9, Optional, DevicePlatform, devicePlatform);
    WIRE(10, Optional, std::string, clientBuildVersion);
    WIRE(11, Repeated, ConnectFunnel, connectInfo);
    WIRE(12, Optional, DistributionPlatform, distributionPlatform);
    MESSAGE_END
};
struct AuthenticationResponse {
    MESSAGE(AuthenticationResponse)
    WIRE(1, Optional, bool, authenticated);
    WIRE(2, Optional, std::string, code, BEFORE_BAR);
    WIRE(3, Optional, std::string, playerid);
    WIRE(4, Optional, bool, isNew);
    WIRE(5, Optional, std::string, redirectNodeId);
    WIRE(6, Optional, std::string, sessionId, HIDDEN);
    WIRE(7, Optional, int32_t, installTime);
    MESSAGE_END
};
struct ErrorResponse {
    MESSAGE(ErrorResponse)
    WIRE(1, Optional, ErrorCodes, errorCode);
    WIRE(2, Optional, std::string, errorMessage);
    MESSAGE_END
};
struct GenericResponse {
    MESSAGE(GenericResponse)
    WIRE(1, Optional, bool, success);
    WIRE(2, Optional, std::string, message);
    MESSAGE_END
};
struct DevInfo {
    MESSAGE(DevInfo)
    WIRE(1, Optional, std::string, battleHostname);
    MESSAGE_END
};
struct TimeValue {
    MESSAGE(TimeValue)
    WIRE(1, Optional, uint64_t, timestamp);
    MESSAGE_END
};

}  // namespace qd::proto
