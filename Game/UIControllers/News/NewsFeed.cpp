#include "Game/UIControllers/News/NewsFeed.h"
#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Http/Address.h"

namespace qd {

static constexpr Logger newsLog("NewsFeed");

using Settings = CommunityNewsFeedSettingsController;
static void OnNewsFeedLoaded() {
    if (const Settings* settings = Settings::Current()) settings->ResetUnreadCount();
}
static void OnNewsFeedClosed(Ref<Disposable> timeoutLock) {
    SafeDispose(timeoutLock);
    if (Settings* settings = Settings::Current()) settings->RefreshUnreadCount();
}
void OpenCommunityNewsFeedDialog(std::string_view urlOverride) {
    const Settings* settings = Settings::Current();
    const std::string usual = settings && !settings->Url().empty() ? settings->Url() : Config::Inst().COMMUNITY_URL;
    const std::string url(urlOverride.empty() ? usual : urlOverride);
    newsLog.Info("Requesting display of community news feed: ", AddressForLog(url));
    if (url.empty()) return;
    WebView::Inst().Load(url, Call::Make<&OnNewsFeedLoaded>(nullptr), Call::Make<&OnNewsFeedClosed>(nullptr, doors::Session::CreateTimeoutLock()),
        Context::Root().Process("[/s.newsfeed_title]"));
}

}  // namespace qd
