#pragma once
#include "Game/UIControllers/Events/AwaySummary.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class StoredNotice;
struct NoticeKind;
struct NoticeContent;

// Shows notices for the messages that the server stores for the player. If several came while the player was away, one
// summary shows them all. Unread notices are kept for the next session, because the server doesn't send them a second
// time. There is one object for each session.
class StoredNotices : public Disposable {
public:
    StoredNotices();
    void Update(float dt);
    void Dispose() override;
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<StoredNotices>();
    static constexpr size_t MOST_SINGLE_NEWS = 2;  // if there are more, the summary shows them
    void CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory);
    void ShowNotice(NoticeContent& content, bool isHistory);
    Ref<HUDNotificationItem> Show(const NoticeInit& notice, const std::string& id);
    std::vector<AwayNews> mAway;
    Ref<AwaySummaryInitData> mPage;
    std::map<std::string, Ref<HUDNotificationItem>> mShown;  // by the id of the notice
    static inline std::map<std::string, bool> sUnread;       // the ids of unread notices, and whether they were shown
};

}  // namespace qd
