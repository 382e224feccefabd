#pragma once
#include "Game/Controllers/HUDNotificationManager.h"
#include <span>

namespace qd {

// Tells the player what was finished in their base. The session has one.
class PersistentNotices : public Disposable {
public:
    PersistentNotices();
private:
    using Tokens = std::span<const std::string_view>;
    static constexpr Logger log = Log::GetLoggerForClass<PersistentNotices>();
    void CreatePersistentNotification(Tokens persistent, Tokens event) const;
};

}  // namespace qd
