#pragma once
#include "Game/UIControllers/Events/AwaySummary.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class StoredNotice;
struct NoticeRow;
struct Telling;

// Shows the notices that the server keeps for the player. Those from while they were away come together, in one
// summary, when they are back in their base. Those that they haven't read when the connection breaks are shown again by
// the next session, since for the server they have arrived. One for each session.
class StoredNotices : public Disposable {
public:
    StoredNotices();
    void Update(float dt);
    void Dispose() override;
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<StoredNotices>();
    static constexpr size_t MOST_SINGLE_NEWS = 2;  // if there are more, they come in one summary
    void CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory);
    void Tell(Telling& told, bool isHistory);
    Ref<HUDNotificationItem> Show(const NoticeInit& notice, const std::string& id);
    std::vector<AwayNews> mAway;
    Ref<AwaySummaryInitData> mPage;                          // the last summary
    std::map<std::string, Ref<HUDNotificationItem>> mShown;  // by the notices' ids
    static inline std::map<std::string, bool> sUnread;       // the ids of unread notices, and whether they were shown
};

}  // namespace qd
