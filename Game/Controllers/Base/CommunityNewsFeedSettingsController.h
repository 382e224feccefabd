#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include <span>
#include <string>

namespace qd {

class HttpTransfer;
class ISchedule;

// Knows the address of the news page of the game's makers, and how many news this player hasn't read:
// "instances.base.CommunityNewsSettings.unread". The server may also ask to open the page; that happens as soon as the
// player isn't busy. There is one such object for each session.
class CommunityNewsFeedSettingsController : public Disposable {
    using Text = std::string_view;
public:
    CommunityNewsFeedSettingsController();
    void Dispose() override;
    static CommunityNewsFeedSettingsController* Current() { return sCurrent.Get(); }  // null between two sessions
    void ResponseOnLine(std::span<const Text> line);  // takes the base's lines "cnfs", "cnfd" and "onf"
    static const std::string& UsualPage();            // the address of the news page; empty: there is none
    // Opens the news in a page inside the game. Without an address, that is `UsualPage`. The player may read for an
    // hour without being logged out.
    static void OpenCommunityNewsFeedDialog(Text urlOverride = {});
    void ResetUnreadCount() const;  // call it when the player sees the news
    void RefreshUnreadCount();      // asks again after some hours
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommunityNewsFeedSettingsController>();
    void OpenAsWanted(Text url);
    void RequestUnreadCount();
    void ResponseOnUnreadCount(HttpTransfer& answer);
    void EndRequest();
    inline static WeakRef<CommunityNewsFeedSettingsController> sCurrent;
    std::string mUrl, mUnreadCountUrl;
    Ref<ISchedule> mRequest;        // the request that is under way, or the timer for the next one
    Ref<Disposable> mOwnedRequest;  // the same object as `mRequest`, by which it is disposed
};

}  // namespace qd
