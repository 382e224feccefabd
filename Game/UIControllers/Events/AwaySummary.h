#pragma once
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// One of the things that have happened while the player was away.
struct AwayNews {
    NoticeInit Said;
    int Count = 1;
    bool IsBad = false;
    std::string Id = {};
    bool WasShown = false;  // it was a notice before the connection broke, and becomes one again
};

// Shows all such news in one dialog: equal ones share a card, and bad ones come first.
struct AwaySummaryInitData : DialogInitProperties {
    explicit AwaySummaryInitData(std::vector<AwayNews> news) : News(std::move(news)) {}
    const std::vector<AwayNews> News;
    bool WasRead = false;  // the player has closed it
};

}  // namespace qd
