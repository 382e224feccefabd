#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include <span>
#include <string>

namespace qd {

class HttpTransfer;
class ISchedule;

// Where the makers' news for players are, and how many of them this player hasn't read:
// "instances.base.CommunityNewsSettings.unread". The server may also want them to be opened once the player is there.
// One for each session.
class CommunityNewsFeedSettingsController : public Disposable {
    using Text = std::string_view;
public:
    CommunityNewsFeedSettingsController();
    void Dispose() override;
    static CommunityNewsFeedSettingsController* Current() { return sCurrent.Get(); }  // null between two sessions
    void ResponseOnLine(std::span<const Text> line);  // of the base: "cnfs", "cnfd" or "onf"
    static const std::string& UsualPage();            // empty: there are no news
    // In a page inside the game; without an address the usual ones. The player has an hour to read.
    static void OpenCommunityNewsFeedDialog(Text urlOverride = {});
    void ResetUnreadCount() const;  // the player sees them
    void RefreshUnreadCount();      // asks again after some hours
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommunityNewsFeedSettingsController>();
    void OpenAsWanted(Text url);
    void RequestUnreadCount();
    void ResponseOnUnreadCount(HttpTransfer& answer);
    void EndRequest();
    inline static WeakRef<CommunityNewsFeedSettingsController> sCurrent;
    std::string mUrl, mUnreadCountUrl;
    Ref<ISchedule> mRequest;        // one that runs, or the time until the next one
    Ref<Disposable> mOwnedRequest;  // the same
};

}  // namespace qd
