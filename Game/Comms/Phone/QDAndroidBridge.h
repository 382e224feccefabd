#pragma once
#include "Platform/Device/Phone.h"

namespace qd {

// Asks the phone's app for things that only the app can do. Throws a `PhoneError` when the app doesn't know the
// question. In the environment "sandbox", most functions answer as if the phone could do nothing. Main thread.
class QDAndroidBridge {
    using Text = std::string_view;
public:
    static constexpr Text UNSUPPORTED_ERROR = "unsupported";

    static void RunOnAndroidUIThread(std::function<void()> action);  // runs the action later, on the main thread
    static std::string GetAppPackageName() { return Ask(UTILITIES, "GetAppPackageName", {}, UNSUPPORTED_ERROR); }
    static std::string GetNetworkOperatorName() { return Ask(UTILITIES, "GetNetworkOperatorName", {}, "editor"); }
    static bool IsWifiEnabled();
    static float GetBatteryLevel();  // from 0 to 1
    static void SetSenderId();       // registers the device for push messages
    // Opens the phone's gallery. The picture that the player picks is passed to
    // `GameClientManager::OnAndroidImageLoaded`.
    static bool GetImage();  // false when the phone can't open a window for it
    static void SetHttpsProtocolToTLSv1() { Tell(UTILITIES, "SetHttpsProtocol", {"TLSv1"}); }
    static void GoToGameInStore(Text bundleId) { Tell(UTILITIES, "OpenGooglePlayToProduct", {bundleId}); }
    static std::string GetManifestString(Text key) {
        return Ask(INTERFACE, "GetAndroidManifestString", {key}, UNSUPPORTED_ERROR);
    }

    // The answers arrive at `GameClientManager`, and contain the `responseId` of the question.
    static void ShowAchievementWindow() { Tell(INTERFACE, "EngineShowAchievementsWindow"); }
    static void GetAchievements(Text responseId) { Phone::Invoke(INTERFACE, "EngineGetAchievements", {responseId}); }
    static void ReportAchievementProgress(Text responseId, Text id, int current, int max) {
        Tell(INTERFACE, "EngineReportAchievementProgress", {responseId, id, current, max});
    }
    static void ResetAchievements(Text responseId) { Tell(INTERFACE, "EngineResetAchievements", {responseId}); }
    static void ResetLeaderboards(Text responseId, Text boardId) {
        Tell(INTERFACE, "EngineResetLeaderboard", {responseId, boardId});
    }
    static void ShowLeaderboardWindow(Text boardId) { Tell(INTERFACE, "EngineShowLeaderboard", {boardId}); }
    static void SetLeaderboardScore(Text boardId, int score) {
        Tell(INTERFACE, "EngineSetLeaderboardScore", {boardId, score});
    }
private:
    static constexpr Text INTERFACE = PhoneClass::INTERFACE, UTILITIES = PhoneClass::UTILITIES;
    static bool IsInert();
    static void Tell(Text type, Text name, std::initializer_list<Value> arguments = {}) {
        if (!IsInert()) Phone::Invoke(type, name, arguments);
    }
    static std::string Ask(Text type, Text name, std::initializer_list<Value> arguments, Text inertAnswer);
};

}  // namespace qd
