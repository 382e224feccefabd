// Messages of the back-end's combat service. The client doesn't send or expect them, but can read them.
#pragma once
#include "QDProto/GameService.h"

namespace qd::proto {

// Has the same layout as OBCombatPong, so the bytes alone don't tell the two apart. The field of
// OBCombatMessage that holds them does: 1 for a ping and 2 for a pong.
struct OBCombatPing {
    MESSAGE(OBCombatPing)
    WIRE(1, Optional, int64_t, tm);
    MESSAGE_END
};
struct OBCombatPong {
    MESSAGE(OBCombatPong)
    WIRE(1, Optional, int64_t, tm);
    MESSAGE_END
};
struct OBCombatRequest {
    MESSAGE(OBCombatRequest)
    WIRE(1, Optional, std::string, battleId);
    WIRE(2, Optional, std::string, payload);
    MESSAGE_END
};
struct OBCombatSectorResponse {
    MESSAGE(OBCombatSectorResponse)
    WIRE(1, Optional, int32_t, mapId);
    WIRE(2, Optional, std::string, payload);
    MESSAGE_END
};
struct OBCombatBaseResponse {
    MESSAGE(OBCombatBaseResponse)
    WIRE(1, Optional, std::string, userId);
    WIRE(2, Optional, std::string, payload);
    MESSAGE_END
};
struct OBCombatCreateBattleRequest {
    MESSAGE(OBCombatCreateBattleRequest)
    WIRE(1, Optional, std::string, battleId);
    WIRE(2, Optional, int32_t, mapId);
    WIRE(3, Optional, int32_t, battleToken);
    WIRE(4, Optional, std::string, p1);
    WIRE(5, Optional, std::string, p2);
    WIRE(6, Optional, std::string, h1);
    WIRE(7, Optional, std::string, h2);
    WIRE(8, Optional, std::string, f1);
    WIRE(9, Optional, std::string, f2);
    WIRE(10, Optional, std::string, metaVisual);
    WIRE(11, Optional, uint32_t, forceBaseReport);
    WIRE(12, Optional, uint32_t, slots1);
    WIRE(13, Optional, uint32_t, slots2);
    MESSAGE_END
};
// The numbers aren't those of OBCombatCreateBattleRequest: mapId is 6 here and 2 there. The
// presence bits follow the lines and not the numbers, so p1 has the number 4 but bit 1, as the
// second line after MESSAGE.
struct OBCombatCreateTutorialBattleRequest {
    MESSAGE(OBCombatCreateTutorialBattleRequest)
    WIRE(1, Optional, std::string, battleId);
    WIRE(4, Optional, std::string, p1);
    WIRE(5, Optional, int32_t, tutorialIdx);
    WIRE(6, Optional, int32_t, mapId);
    MESSAGE_END
};
struct OBGetGameFlagsStatusRequest {
    MESSAGE(OBGetGameFlagsStatusRequest)
    WIRE(1, Optional, std::string, requestId);
    MESSAGE_END
};
// An absent error reads as false and an absent version as 0, so only Specified() tells an omitted
// value from a real one.
struct OBGameFlagsStatusResponse {
    MESSAGE(OBGameFlagsStatusResponse)
    WIRE(1, Optional, std::string, requestId);
    WIRE(2, Optional, bool, error);
    WIRE(3, Optional, int32_t, version);
    WIRE(4, Optional, std::string, info);
    MESSAGE_END
};
struct OBCombatTestConnection {
    MESSAGE(OBCombatTestConnection)
    WIRE(1, Optional, uint32_t, startTestBattleId);
    MESSAGE_END
};
// Each kind of message has an optional field of its own. The struct allows several to be present
// at once, so a reader has to test the fields one by one. They hold their messages by value, which
// is why the struct stands after the types it uses.
struct OBCombatMessage {
    MESSAGE(OBCombatMessage)
    WIRE(1, Optional, OBCombatPing, ping);
    WIRE(2, Optional, OBCombatPong, pong);
    WIRE(3, Optional, OBCombatRequest, combatRequest);
    WIRE(4, Optional, OBCombatSectorResponse, sectorResponse);
    WIRE(5, Optional, OBCombatBaseResponse, baseResponse);
    WIRE(6, Optional, OBCombatCreateBattleRequest, createBattleRequest);
    WIRE(7, Optional, OBServerBroadcastMessage, serverBroadcastMessage);
    WIRE(8, Optional, OBCombatCreateTutorialBattleRequest, createTutorialBattleRequest);
    WIRE(9, Optional, OBGetGameFlagsStatusRequest, getGameFlagsStatusRequest);
    WIRE(10, Optional, OBGameFlagsStatusResponse, gameFlagsStatusResponse);
    WIRE(15, Optional, OBCombatTestConnection, testConnection);
    MESSAGE_END
};

}  // namespace qd::proto
