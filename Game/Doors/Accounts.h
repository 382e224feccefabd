#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Forward.h"

namespace qd {
class FrameworkPlayerSettings;
class PlatformComms;
}  // namespace qd

// Facts about the player's sign-in. The account manager opens this door.
namespace qd::doors::Accounts {

// The credential for a platform on which the player is signed in, else an empty text. Never log it.
inline Slot<std::string(proto::AuthPlatform platform)> AuthDataOf;
// The platform that the player signed in with; `none` before that.
inline Slot<proto::AuthPlatform()> PrimaryLoginType;
// Some requests need a sign-in that isn't older than an hour. If the last one is older, this begins a new one and
// returns true: the call is processed after it.
inline Slot<bool(Ref<Call> onRefreshed)> HandleGoogleLoginRefresh;
inline Slot<proto::AuthPlatform()> PlatformType;  // the platform whose services this device has

inline Slot<Ref<FrameworkPlayerSettings>()> PlayerSettings;  // settings that the account services keep
inline Slot<Ref<qd::PlatformComms>()> PlatformComms;         // the device's store and games service

}  // namespace qd::doors::Accounts
