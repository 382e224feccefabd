// Declares all messages and enumerations, for headers that only need their names.
#pragma once
#include <cstdint>

namespace qd::proto {

// The underlying type has to match the definition in Enumerations.h, or a source that includes
// both doesn't compile. Since it is given, these enumerations can be stored and passed by value,
// though their enumerators are unknown here.
enum class ActionHandler : int32_t;
enum class Actions : int32_t;
enum class AuthPlatform : int32_t;
enum class DevicePlatform : int32_t;
enum class DeviceTypes : int32_t;
enum class DistributionPlatform : int32_t;
enum class ErrorCodes : int32_t;
enum class OBActions : int32_t;
enum class OBServerBroadcastMessageType : int32_t;

// Incomplete here, so a header can hold pointers and references to these, but code that touches a
// field needs the definition.
struct Action;
struct AuthenticationResponse;
struct OBFrameworkApiResponse;

}  // namespace qd::proto

namespace qd::comms {

struct BattleState;
struct PlayerState;
struct SpectatorState;
struct FleetState;
struct BaseState;
struct BarrierConnection;
struct ShipState;
struct ModuleState;
struct CombatEntityState;
struct ComponentState;
struct ProjectileState;
struct StrikersState;
struct BeamState;
struct Star;
struct CombatModifier;
struct AbilityState;
struct BuffSwitch;
struct ConditionalTrigger;
struct DamageAllocation;
struct DotStack;
struct EffectMessage;
struct PhaseScreen;
struct PrimeShift;
struct UDPhandshake;

namespace client {
struct Command;
struct UnitCommand;
struct UDPClientMessage;
}  // namespace client

}  // namespace qd::comms
