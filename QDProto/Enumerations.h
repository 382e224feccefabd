// The enumerations in the messages between the client and the gateway server. A message with a value that isn't in
// these lists can be neither written nor read.
#pragma once
#include "Platform/Base/EnumNames.h"
#include <cstdint>

namespace qd::proto {

// The service that handles an action. The client only uses `GATEWAY` and `ORBIVANE`.
enum class ActionHandler : int32_t {
    // The entries without a number count on from the one before, so ORBIVANE is 8. These numbers
    // are sent, so a new entry in the middle would change the meaning of all that follow it.
    GATEWAY = 1,
    SERVICE_2,
    SERVICE_3,
    SERVICE_4,
    SERVICE_5,
    SERVICE_6,
    SERVICE_7,
    ORBIVANE,
    SERVICE_9,
    SERVICE_10,
    SERVICE_11,
    SERVICE_12,
    SERVICE_13,
};
// The meaning of Action::actionId depends on the handler: 1 is AUTHENTICATE here but
// OB_HELLO_WORLD in OBActions. Check the handler before casting the number.
enum class Actions : int32_t {
    AUTHENTICATE = 1,
    AUTHENTICATE_RESPONSE,
    ERROR_RESPONSE,
    GENERIC_RESPONSE,
    PING,
    PONG,
    DISCONNECT,
    DEV_INFO
};
// Counts from 0 and skips 9: stm is 8, login is set to 10 and aso follows with 11.
enum class AuthPlatform : int32_t { none, fbg, zmp, no_auth, ios, mock, gpl, guest, stm, login = 10, aso };
enum class DevicePlatform : int32_t {
    unknown_device = 1,
    android_device,
    ios_device,
    windows_device,
    mac_device,
    web_device,
    web_fb_device,
    web_zml_device,
    bot_device,
    toaster_device,
};
enum class DeviceTypes : int32_t { unknown = 1, Desktop, Tablet, Mobile };
enum class DistributionPlatform : int32_t {
    unknown_source = 1,
    google_play,
    apple_store,
    steam,
    facebook,
    zelmora_live,
    bot_store,
    halvene,
    test_platform,
    console_platform,
};
// Each block starts at a number of its own and counts up from there. The first and last number of
// each block are repeated in EnumName below, so a code added at the end of a block, such as 2308,
// has no name until the range there is widened too.
enum class ErrorCodes : int32_t {
    // clang-format off
    CONNECTION_FAILURE = 1100,
    NOT_CONNECTED_TO_MAP = 2100, GET_PATH_ERROR, MOVE_NOT_READY, MOVE_TARGET_NOT_PLAYING, MOVE_TARGET_IN_SAME_MAP,
    MOVE_TARGET_NOT_FRIEND, MOVE_TARGET_MAP_FULL, MOVE_CURRENTLY_IN_BATTLE, MOVE_FAILED_TO_REMOVE_ENTITIES,
    MOVE_FAILED_TO_UNLOCK_ENTITIES, MOVE_SECTOR_DOES_NOT_EXIST,
    // The explicit 2204 leaves 2203 without an enumerator, though it lies within the range that
    // EnumName searches.
    ATTACK_VALID = 2200, ATTACK_INVALID, ATTACK_NO_PLATOONS, ATTACK_TARGET_UNDER_DP = 2204, ATTACK_TARGET_TOO_LOW_LEVEL,
    ATTACK_TARGET_HIGHER_LEVEL, ATTACK_TARGET_NOT_HIGH_ENOUGH, ATTACK_TARGET_IS_OCCUPIED, ATTACK_VALID_SCOUT, ATTACK_INVALID_SCOUT,
    ATTACK_TARGET_DESTROYED, ATTACK_TARGET_BEING_ATTACKED, ATTACK_TARGET_ATTACKING, ATTACK_TARGET_LOCKED, ATTACK_COMBAT_SERVER_DOWN,
    ATTACK_COMBAT_SERVER_FAILURE, ATTACK_FRAMEWORK_FAILURE, ATTACK_DELAYED, ATTACK_TARGET_IN_EVENT,
    PLATOON_VALID = 2300, PLATOON_INVALID_PLACEMENT, PLATOON_MAX_DEPLOYED_REACHED, PLATOON_BEYOND_CAPACITY,
    PLATOON_FAILED_TO_LOAD_UNITS, PLATOON_SOURCE_LOCKED, PLATOON_SOURCE_ATTACKING, PLATOON_INVALID,
    NOT_IN_TOURNAMENT = 3100, INVALID_TOURNAMENT_ID, TOURNAMENT_FULL, TOURNAMENT_CLOSED,
    MASTER_SYSTEM_ERROR = 4000, MASTER_ILLEGAL_STATE, MASTER_GROUP_NOTFOUND, MASTER_GROUP_FULL, MASTER_GROUP_USER_NOTFOUND,
    MASTER_GROUP_NOTALLOWED, MASTER_QUEUE_NOTFOUND, MASTER_QUEUE_FULL, MASTER_QUEUE_NOTALLOWED, MASTER_QUEUE_BLOCK_NOTFOUND,
    MASTER_BUILDER_FW_TIMEOUT, MASTER_BUILDER_INSTANCE_TIMEOUT, MASTER_USER_NOTALLOWED, MASTER_USER_NOTFOUND, MASTER_INSTANCE_NOTFOUND,
    MASTER_INSTANCE_FULL, MASTER_INSTANCE_NOTALLOWED, MASTER_SHIM_NOCAPACITY, MASTER_REGION_INVALID,
    OB_UNKNOWN_MESSAGE = 5000,
    // clang-format on
};
enum class OBActions : int32_t {
    OB_HELLO_WORLD = 1,
    OB_BASE_MESSAGE,
    OB_BASE_RESPONSE,
    OB_SECTOR_MESSAGE,
    OB_SECTOR_RESPONSE,
    OB_HELLO_RESPONSE,
    OB_SERVER_BROADCAST_MESSAGE,
    OB_PLAYER_BROADCAST_MESSAGE,
    OB_GATEWAY_PING,
    OB_GATEWAY_PONG,
    OB_FRAMEWORK_API_MESSAGE,
    OB_FRAMEWORK_API_RESPONSE,
    OB_PELORIX_MESSAGE,
    OB_PELORIX_RESPONSE,
    OB_LOG_GENERIC_EVENT,
};
enum class OBServerBroadcastMessageType : int32_t {
    BLOCK_NEW_PLAYER_CONNECTIONS = 1,
    DISCONNECT_PLAYER_CONNECTIONS,
    BLOCK_NEW_BATTLES,
    SHUTDOWN_METAMAPS,
    UNBLOCK_NEW_PLAYER_CONNECTIONS,
    RESET_SHUTDOWN_METAMAPS,
    UNBLOCK_NEW_BATTLES,
    UPDATE_GAME_FLAGS,
};

}  // namespace qd::proto

// MakeAbsent in Message.h searches from FIRST for a value with a name and finds one at once, so an
// absent error code reads as CONNECTION_FAILURE. Test Specified() before treating it as a code
// that was sent.
template <> struct qd::EnumRange<qd::proto::ErrorCodes> {
    static constexpr int FIRST = 1100, LAST = 5000;
};

namespace qd::proto {

// There are large gaps between the values of `ErrorCodes`, so their names are stored in several arrays.
template <int FIRST, int LAST> inline constexpr auto ERROR_NAMES = []<int... I>(std::integer_sequence<int, I...>) {
    return EnumeratorNames<static_cast<ErrorCodes>(FIRST + I)...>();
}(std::make_integer_sequence<int, LAST - FIRST + 1>());
// Gives an empty text for a code outside the block, so the array isn't indexed out of range. For
// 2305, the block from 2300 has place 5 and finds PLATOON_SOURCE_LOCKED, while the block from 2200
// has place 105, above its last place 19.
template <int FIRST, int LAST> constexpr std::string_view NameWithin(ErrorCodes code) {
    const int place = static_cast<int>(code) - FIRST;
    return place >= 0 && place <= LAST - FIRST ? ERROR_NAMES<FIRST, LAST>[static_cast<size_t>(place)]
                                               : std::string_view();
}
// Stands in the namespace of ErrorCodes, so that templates in qd::wire find it through their
// argument. The ranges don't overlap, so their order doesn't affect the result.
constexpr std::string_view EnumName(ErrorCodes code) {
    for (std::string_view name : {NameWithin<1100, 1100>(code), NameWithin<2100, 2110>(code),
             NameWithin<2200, 2219>(code), NameWithin<2300, 2307>(code), NameWithin<3100, 3103>(code),
             NameWithin<4000, 4018>(code), NameWithin<5000, 5000>(code)})
        if (!name.empty()) return name;
    return {};
}

}  // namespace qd::proto
