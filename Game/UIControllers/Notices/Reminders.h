#pragma once
#include "Game/Controllers/NoticeSlot.h"
#include "Lib/Engine/Event/Process.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseController;
class BaseObjectController;
class Context;
class GoldMineController;
class NewPlayerIncentiveController;

// What the player is told though nothing has happened to them: what they could build next, what a new player gets
// sooner, an event that is on for all, and whether they want to hear of their base while the game is closed. One for
// each session.
class Reminders : public Disposable {
public:
    explicit Reminders(BaseController& base);
    inline static Event<> OnGameFlags;  // the server has sent which events are on
private:
    void ResponseOnViewReady();
    void ShowWaiting();  // what waited for a view to load, or for the tutorial to end
    void InitialiseCraftingReminder();
    void ResponseOnNewObject(BaseObjectController& made);
    void ResponseOnGoldMine(GoldMineController& mine, bool isReady);
    void ResponseOnDailyMission(std::string_view missionId);
    void ResponseOnNewPlayerIncentive(NewPlayerIncentiveController& incentive);
    void CreateNewPlayerIncentiveNotification();
    void CreateNotificationsFromGameFlags();
    void SetIrSecTimer(const Context& event);
    void OnIrSecMiniEventEnd();
    void TryQueueMobileNotificationOptInDialog();
    void OnOptInAnswer(std::string_view button);
    NoticeSlot mDailyMission, mWorkshop;
    RunningTimer mIrSecTimer;
    int mToldIrSecEnd = 0;       // the end of the event that the player was told of last
    std::string mIncentivePath;  // the offer that the player hasn't been told of yet
    bool mIsViewReady = false, mIsAsked = false;
};

}  // namespace qd
