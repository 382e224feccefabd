#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include "QDProto/Forward.h"

namespace qd {
class FrameworkPlayerSettings;
class PlatformComms;
}  // namespace qd

// Facts about the player's login. `UserAccountManager` and `GameLoginController` provide these functions.
namespace qd::doors::Accounts {

// The credential for a platform on which the player is signed in, else an empty text. Never log it.
inline Slot<std::string(proto::AuthPlatform platform)> AuthDataOf;
// The platform that the player signed in with; `none` before that.
inline Slot<proto::AuthPlatform()> PrimaryLoginType;
// Some requests need a Google login that isn't too old. If it is too old, this renews it and returns true, and the call
// is processed after the renewal.
inline Slot<bool(Ref<Call> onRefreshed)> HandleGoogleLoginRefresh;
inline Slot<proto::AuthPlatform()> PlatformType;  // the platform whose store and services the game uses on this device

inline Slot<Ref<FrameworkPlayerSettings>()> PlayerSettings;
inline Slot<Ref<qd::PlatformComms>()> PlatformComms;

}  // namespace qd::doors::Accounts
