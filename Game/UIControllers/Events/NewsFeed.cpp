#include "Game/UIControllers/Events/NewsFeed.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Http/Address.h"

namespace qd {

static constexpr Logger newsLog("NewsFeed");

static void OnNewsFeedLoaded() { NOT_BUILT("CommunityNewsFeedSettingsController.ResetUnreadCount"); }
static void OnNewsFeedClosed(Ref<Disposable> timeoutLock) {
    SafeDispose(timeoutLock);
    NOT_BUILT("CommunityNewsFeedSettingsController.RefreshUnreadCount");
}
void OpenCommunityNewsFeedDialog(std::string_view urlOverride) {
    NOT_BUILT("CommunityNewsFeedSettingsController's address, before that of the configuration");
    const std::string url(urlOverride.empty() ? std::string_view(Config::Inst().COMMUNITY_URL) : urlOverride);
    newsLog.Info("Requesting display of community news feed: ", AddressForLog(url));
    if (url.empty()) return;
    WebView::Inst().Load(url, Call::Make<&OnNewsFeedLoaded>(nullptr), Call::Make<&OnNewsFeedClosed>(nullptr, doors::Session::CreateTimeoutLock()),
        Context::Root().Process("[/s.newsfeed_title]"));
}

}  // namespace qd
