#pragma once
#include "Game/UIControllers/BattleResults/BattleReport.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include <deque>
#include <map>

namespace qd {

class BattleResultToast;
class HUDNotificationItem;
class MysteryBoxController;
class SceneObject;
enum class ViewType;

// What battles bring. The server tells of it line by line, often before the battle's end is shown: it then waits for
// the battle's toast. One for each session.
class BattleRewards : public Disposable {
    using Text = std::string_view;
public:
    BattleRewards();
    ~BattleRewards() override;
    static BattleRewards* Current() { return sCurrent; }  // null between two sessions
    using RewardCall = CallWith<BattleResultToast&>;
    bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }

    // Shows how a battle went, once the player is back from it.
    void LoadBattleToast(BattleResultDescr& report);
    void NoteRead(BattleResultDescr& report) { mReadReport = &report; }  // so its toast isn't shown any more
    // A row in the toast of that battle, at once or when it comes. Toasts of several battles may wait.
    void AddNewBattleReportReward(Text battleId, Ref<RewardCall> reward);
    // What one of the last battles has brought.
    std::vector<BattleLootItem> LootOf(Text battleId) const;
    // The same for a report of the battle log, which doesn't know the battle's id, but how many seconds ago it was
    // written. `report` gets what this client has seen of the battle: where it was, for how long, and which fleet
    // fought.
    std::vector<BattleLootItem> Recall(BattleResultDescr& report, int age) const;
    // A battle's medals, and its points in events, by their names. Without an id: of the last battle.
    using Points = std::vector<std::pair<std::string, int>>;
    Points PointsOf(Text battleId) const;
    std::string LinesOfPoints(Text battleId) const;  // "+25 Hunt points", a line for each
    Event<> OnPointsChanged;
    // Plays a battle again, and leads back to its report, also when there is nothing to see.
    void PlayReplay(BattleResultDescr& report, std::vector<BattleLootItem> loot, Text entryId);
    void ResponseOnNoReplay();
private:
    static const LineTable<BattleRewards> LINES;
    void ResponseOnBattleLootGained(Text battleId, Text type, int count, Text objectId);
    void ResponseOnMissionLootGained(Text battleId, Text item, int count);
    void ResponseOnBattleEventPointsGained(Text battleId, int points, Text eventId);
    void AddWarPoints(Text battleId, Text what, int points, Text icon);
    void NotePoints(Text battleId, std::string name, int count);
    void SetLoot(Text battleId, Text type, int count, Text objectId);
    struct Story {
        std::string BattleId;
        double ToldAt;  // in seconds of the clock
        std::vector<BattleLootItem> Loot = {};
        Ref<BattleResultDescr> Report = nullptr;  // null: the player hasn't seen its end
        double EndedAt = -1e9;
        BattleRewards::Points Points = {};
    };
    Story& StoryOf(Text battleId);
    enum class Loot { ALL, BOXES };
    static Ref<HUDNotificationItem> TellOfLoot(Text type, Text objectId, Loot told);
    void FollowBox(Text objectId, HUDNotificationItem* notice);
    void ResponseOnBox(MysteryBoxController& box);
    void ShowWaitingToast();
    void OnCombatToastLoaded(SceneObject* toast, BattleResultDescr* report);
    void OpenReport();  // of the toast
    void NoteView(ViewType view);
    void ReturnToReport();

    inline static BattleRewards* sCurrent = nullptr;

    Ref<BattleResultDescr> mReport;            // of the battle that the player hasn't left yet: its toast comes then
    Ref<BattleResultDescr> mToldReport;        // of the last toast
    Ref<BattleResultDescr> mReadReport;        // the last report that was opened since a battle ended
    Ref<KnownBattleReportInitData> mReplayed;  // from where a replay was begun
    bool mIsReplaySeen = false;
    std::map<std::string, std::vector<Ref<RewardCall>>, std::less<>> mPendingBattleResultCalls;
    std::deque<Story> mStories;  // of the last battles
    struct FoundBox {
        std::string Id;
        WeakRef<HUDNotificationItem> Notice;
    };
    std::vector<FoundBox> mFoundBoxes;  // from battles, which aren't in the base yet
};

}  // namespace qd
