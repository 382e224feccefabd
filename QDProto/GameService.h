// Messages between the client and the game's servers. The gateway passes them on. They are sent as payloads of
// `Action`s with the handler `ORBIVANE`, or as parts of such a payload.
#pragma once
#include "QDProto/Gateway.h"

namespace qd::proto {

// Returns the text for logs: removes the token from the command that deletes an account.
inline std::string_view WITHOUT_TOKEN(std::string_view line) {
    // Compares only the start of the line and keeps the command word itself: a line such as
    // "delacc,abc" is logged as "delacc".
    return line.starts_with("delacc") ? line.substr(0, 6) : line;
}

struct OBBaseMessage {
    MESSAGE(OBBaseMessage)
    WIRE(1, Optional, std::string, msg, WITHOUT_TOKEN);
    MESSAGE_END
};
struct OBBaseResponse {
    MESSAGE(OBBaseResponse)
    WIRE(1, Optional, std::string, msg);
    MESSAGE_END
};
struct OBSectorMessage {
    MESSAGE(OBSectorMessage)
    WIRE(1, Optional, int32_t, mapId);
    WIRE(2, Optional, std::string, msg);
    MESSAGE_END
};
// The answer, OBFrameworkApiResponse, doesn't name the endpoint, so correlationId is the only
// field that links it to its request. The fields params and data are marked HIDDEN, which returns
// an empty text for logs.
struct OBFrameworkApiMessage {
    MESSAGE(OBFrameworkApiMessage)
    WIRE(1, Optional, std::string, correlationId);
    WIRE(2, Optional, std::string, endpointId);
    WIRE(3, Repeated, std::string, params, HIDDEN);
    WIRE(4, Optional, std::string, data, HIDDEN);  // JSON
    MESSAGE_END
};
// An absent success reads as false, the same as a reported failure, unless Specified() is checked.
struct OBFrameworkApiResponse {
    MESSAGE(OBFrameworkApiResponse)
    WIRE(1, Optional, std::string, correlationId);
    WIRE(2, Optional, bool, success);
    WIRE(3, Optional, std::string, data, HIDDEN);  // JSON
    MESSAGE_END
};
struct OBPelorixMessage {
    MESSAGE(OBPelorixMessage)
    WIRE(1, Optional, std::string, taskType);
    WIRE(2, Optional, std::string, taskInstanceId);
    WIRE(3, Optional, std::string, msg);
    MESSAGE_END
};
struct OBPelorixResponse {
    MESSAGE(OBPelorixResponse)
    WIRE(1, Optional, std::string, msg);
    MESSAGE_END
};
struct OBLogGenericEventMessage {
    MESSAGE(OBLogGenericEventMessage)
    WIRE(1, Optional, std::string, tag);
    WIRE(2, Optional, std::string, data, HIDDEN);  // JSON
    MESSAGE_END
};
struct OBPlayerBroadcastLocalisedMessage {
    MESSAGE(OBPlayerBroadcastLocalisedMessage)
    WIRE(1, Optional, std::string, lang);
    WIRE(2, Optional, std::string, text);
    MESSAGE_END
};
// The type is a plain int32_t here, so unlike the enumeration in OBServerBroadcastMessage it isn't
// limited to listed values. The list localisation can be empty, and text stands beside it as a
// field of its own.
struct OBPlayerBroadcastMessage {
    MESSAGE(OBPlayerBroadcastMessage)
    WIRE(1, Optional, int32_t, type);
    WIRE(2, Optional, std::string, text);
    WIRE(3, Optional, std::string, scheduledDateTime);
    WIRE(4, Repeated, OBPlayerBroadcastLocalisedMessage, localisation);
    MESSAGE_END
};
// An absent type reads as the first value of its enumeration, BLOCK_NEW_PLAYER_CONNECTIONS, so
// check type.Specified() before acting on it.
struct OBServerBroadcastMessage {
    MESSAGE(OBServerBroadcastMessage)
    WIRE(1, Optional, OBServerBroadcastMessageType, type);
    WIRE(2, Optional, std::string, scheduledDateTime);
    MESSAGE_END
};
struct OBGatewayPing {
    MESSAGE(OBGatewayPing)
    WIRE(1, Optional, int64_t, time);
    MESSAGE_END
};
struct OBGatewayPong {
    MESSAGE(OBGatewayPong)
    WIRE(1, Optional, int64_t, time);
    MESSAGE_END
};
struct OBHelloWorld {
    MESSAGE(OBHelloWorld)
    WIRE(1, Optional, int32_t, clientVersion);
    WIRE(2, Optional, std::string, clientTechnology);
    MESSAGE_END
};
// Has the same layout as OBSectorMessage, so a reader needs the actionId of the Action to know
// which of the two the payload holds.
struct OBSectorResponse {
    MESSAGE(OBSectorResponse)
    WIRE(1, Optional, int32_t, mapId);
    WIRE(2, Optional, std::string, msg);
    MESSAGE_END
};

}  // namespace qd::proto
