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

// Notices and popups that aren't caused by something in the base, such as suggestions for the next building, discounts
// for new players, and the question about notifications while the game is closed. There is one object for each session.
class Reminders : public Disposable {
public:
    explicit Reminders(BaseController& base);
    inline static Event<> OnGameFlags;  // raised when the server has sent the values of "gameflags"
private:
    void ResponseOnViewReady();
    void ShowWaiting();  // shows notices that had to wait for a view or for the end of the tutorial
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
    int mToldIrSecEnd = 0;       // the end time of the last event that was announced
    std::string mIncentivePath;  // the path of an offer that hasn't been announced yet
    bool mIsViewReady = false, mIsAsked = false;
};

}  // namespace qd
