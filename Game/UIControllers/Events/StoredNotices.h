#pragma once
#include "Game/UIControllers/Events/AwaySummary.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class StoredNotice;
struct NoticeRow;
struct Telling;

// Tells the player what has happened to them, as the server keeps it. What did while they were away comes at once, as a
// picture, when they are back in their base. What they haven't read as the connection breaks is told again by the next
// session: for the server it has arrived. The session has one.
class StoredNotices : public Disposable {
public:
    StoredNotices();
    void Update(float dt);
    void Dispose() override;
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<StoredNotices>();
    static constexpr size_t MOST_SINGLE_NEWS = 2;  // so many are read one by one
    void CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory);
    void Tell(Telling& told, bool isHistory);
    Ref<HUDNotificationItem> Show(const NoticeInit& notice, const std::string& id);
    std::vector<AwayNews> mAway;
    Ref<AwaySummaryInitData> mPage;                          // of the last ones
    std::map<std::string, Ref<HUDNotificationItem>> mShown;  // by their ids
    static inline std::map<std::string, bool> sUnread;       // ids, and whether they had a row
};

}  // namespace qd
