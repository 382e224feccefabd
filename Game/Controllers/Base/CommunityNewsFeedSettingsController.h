#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include <span>
#include <string>

namespace qd {

class HttpTransfer;
class ISchedule;

// Knows the address of the news page of the game's makers, and how many news the player hasn't read. Each session has
// one such object.
class CommunityNewsFeedSettingsController : public Disposable {
    using Text = std::string_view;
public:
    CommunityNewsFeedSettingsController();
    void Dispose() override;
    static CommunityNewsFeedSettingsController* Current() { return sCurrent.Get(); }  // null while there is no session
    void ResponseOnLine(std::span<const Text> line);
    static const std::string& UsualPage();  // the address of the news page; empty: there is none
    // Opens the news page inside the game. `urlOverride` replaces the page's usual address. The player may read for an
    // hour before the server ends the session.
    static void OpenCommunityNewsFeedDialog(Text urlOverride = {});
    void ResetUnreadCount() const;
    void RefreshUnreadCount();  // asks for the number again in 30 hours
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommunityNewsFeedSettingsController>();
    void OpenAsWanted(Text url);
    void RequestUnreadCount();
    void ResponseOnUnreadCount(HttpTransfer& answer);
    void EndRequest();
    inline static WeakRef<CommunityNewsFeedSettingsController> sCurrent;
    std::string mUrl, mUnreadCountUrl;
    Ref<ISchedule> mRequest;        // the current request, or the timer for the next request
    Ref<Disposable> mOwnedRequest;  // the same object as `mRequest`, since an `ISchedule` can't be disposed
};

}  // namespace qd
