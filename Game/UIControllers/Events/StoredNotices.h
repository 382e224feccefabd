#pragma once
#include "Game/UIControllers/Events/AwaySummary.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class StoredNotice;
struct NoticeRow;
struct NoticeContent;

// Shows notices for the messages that the server stores for the player. Messages from the time while the player was
// away come together in one summary, when the player is back in their base. If the connection breaks, the next session
// shows unread notices again, because the server counts them as delivered. There is one object for each session.
class StoredNotices : public Disposable {
public:
    StoredNotices();
    void Update(float dt);
    void Dispose() override;
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<StoredNotices>();
    static constexpr size_t MOST_SINGLE_NEWS = 2;  // if there are more, one summary shows them all
    void CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory);
    void ShowNotice(NoticeContent& content, bool isHistory);
    Ref<HUDNotificationItem> Show(const NoticeInit& notice, const std::string& id);
    std::vector<AwayNews> mAway;
    Ref<AwaySummaryInitData> mPage;                          // the last summary
    std::map<std::string, Ref<HUDNotificationItem>> mShown;  // by the notices' ids
    static inline std::map<std::string, bool> sUnread;       // the ids of unread notices, and whether they were shown
};

}  // namespace qd
