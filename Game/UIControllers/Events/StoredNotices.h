#pragma once
#include "Game/UIControllers/Events/AwaySummary.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class StoredNotice;
struct NoticeRow;
struct Telling;

// Tells the player what has happened to them, as the server keeps it. What did while they were away comes at once, as a
// picture, when they are back in their base. The session has one.
class StoredNotices : public Disposable {
public:
    StoredNotices();
    void Update(float dt);
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<StoredNotices>();
    static constexpr size_t MOST_SINGLE_NEWS = 2;  // so many are read one by one
    void CreatePersistentNotification(Tokens persistent, Tokens event, bool isHistory);
    void Tell(Telling& told, bool isHistory);
    std::vector<AwayNews> mAway;
};

}  // namespace qd
