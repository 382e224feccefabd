#pragma once
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct AwayNews {
    NoticeInit Said;
    int Count = 1;
    bool IsBad = false;
    std::string Id = {};
    bool WasShown = false;  // already shown as a notice before the connection broke, so the summary leaves it out
};

// Opens the summary of what has happened while the player was away. News of the same kind share a card. Bad news come
// first.
struct AwaySummaryInitData : DialogInitProperties {
    explicit AwaySummaryInitData(std::vector<AwayNews> news) : News(std::move(news)) {}
    const std::vector<AwayNews> News;
    bool WasRead = false;
};

}  // namespace qd
