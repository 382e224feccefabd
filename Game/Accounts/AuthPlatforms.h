#pragma once
#include "QDProto/Enumerations.h"
#include <string>

namespace qd {

class Config;

// The ways to sign in, and their names in preferences, services and texts.
namespace AuthPlatforms {

struct Row {
    proto::AuthPlatform Platform;
    std::string_view ReadableName;       // the provider's name in the saved preference
    std::string_view FrameworkId = {};   // the name that the account services use; empty: this login can't be linked
    bool Config::* IsAllowed = nullptr;  // the server's switch that allows it
};
std::span<const Row> All();
const Row* Find(proto::AuthPlatform platform);  // null for `none`

std::string GetHumanReadableAuthPlatform(proto::AuthPlatform platform);
proto::AuthPlatform ReadableStringToAuthPlatform(std::string_view text);   // `mock` for unknown names
proto::AuthPlatform FrameworkStringToAuthPlatform(std::string_view text);  // `mock` for unknown names
std::string AuthPlatformToLocalisedKey(proto::AuthPlatform platform);      // the key of its text, such as "[/s.gpl]"

}  // namespace AuthPlatforms
}  // namespace qd
