#include "Game/Accounts/AuthPlatforms.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"

namespace qd::AuthPlatforms {

using proto::AuthPlatform;
static constexpr Logger platformLog("UserAccountManager");

static constexpr Row ROWS[] = {
    // clang-format off
    {AuthPlatform::fbg, "FACEBOOK", "fbid", &Config::ALLOW_LOGIN_FACEBOOK},
    {AuthPlatform::zmp, "ZELMORA", "zmid", &Config::ALLOW_LOGIN_ZELMORA_LIVE},
    {AuthPlatform::no_auth, "NONE"},
    {AuthPlatform::ios, "GAMECENTER", "gcid", &Config::ALLOW_LOGIN_GAMECENTER},
    {AuthPlatform::mock, "MOCK"},
    {AuthPlatform::gpl, "GOOGLE", "gpid", &Config::ALLOW_LOGIN_GOOGLE},
    {AuthPlatform::guest, "GUEST", "", &Config::ALLOW_LOGIN_GUEST},
    {AuthPlatform::stm, "STEAM", "stid", &Config::ALLOW_LOGIN_STEAM},
    {AuthPlatform::login, "LOGIN"},
    {AuthPlatform::aso, "APPLE", "asid"},
    // clang-format on
};

std::span<const Row> All() { return ROWS; }

const Row* Find(AuthPlatform platform) {
    const Row* found = std::ranges::find(ROWS, platform, &Row::Platform);
    return found == std::end(ROWS) ? nullptr : found;
}

std::string GetHumanReadableAuthPlatform(AuthPlatform platform) {
    if (const Row* row = Find(platform)) return std::string(row->ReadableName);
    platformLog.Remote("Critical.Error.UserAccountManager.GetHumanReadableAuthPlatform." + ToText(platform), platform,
        " has not been setup with a human readable name");
    return {};
}

AuthPlatform ReadableStringToAuthPlatform(std::string_view text) {
    const Row* found = std::ranges::find(ROWS, text, &Row::ReadableName);
    // A saved preference can't choose the platform `login`, so `login` counts as an unknown name here.
    return found == std::end(ROWS) || found->Platform == AuthPlatform::login ? AuthPlatform::mock : found->Platform;
}

AuthPlatform FrameworkStringToAuthPlatform(std::string_view text) {
    const Row* found = text.empty() ? std::end(ROWS) : std::ranges::find(ROWS, text, &Row::FrameworkId);
    return found == std::end(ROWS) ? AuthPlatform::mock : found->Platform;
}

std::string AuthPlatformToLocalisedKey(AuthPlatform platform) { return "[/s." + ToText(platform) + "]"; }

}  // namespace qd::AuthPlatforms
