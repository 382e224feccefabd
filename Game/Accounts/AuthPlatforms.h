#pragma once
#include "QDProto/Enumerations.h"
#include <string>

namespace qd {

class Config;

// The ways to sign in, and what others call them.
namespace AuthPlatforms {

struct Row {
    proto::AuthPlatform Platform;
    std::string_view ReadableName;       // in the saved preference
    std::string_view FrameworkId = {};   // of a linked account; empty: it can't be linked
    bool Config::* IsAllowed = nullptr;  // the server's switch
};
std::span<const Row> All();
const Row* Find(proto::AuthPlatform platform);  // null for `none`

std::string GetHumanReadableAuthPlatform(proto::AuthPlatform platform);
proto::AuthPlatform ReadableStringToAuthPlatform(std::string_view text);   // `mock` for what isn't known
proto::AuthPlatform FrameworkStringToAuthPlatform(std::string_view text);  // the same
std::string AuthPlatformToLocalisedKey(proto::AuthPlatform platform);      // "[/s.gpl]"

}  // namespace AuthPlatforms
}  // namespace qd
