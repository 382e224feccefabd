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

// The rewards of a battle, for its toast. The server sends them one by one. There is one object for each session.
class BattleRewards : public Disposable {
    using Text = std::string_view;
public:
    BattleRewards();
    ~BattleRewards() override;
    static BattleRewards* Current() { return sCurrent; }  // null if there is no session
    using RewardCall = CallWith<BattleResultToast&>;
    bool Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }

    // Called with the result of a battle. The battle's toast opens once the player has left the battle.
    void LoadBattleToast(BattleResultDescr& report);
    // the player has read the report, so its toast isn't shown
    void NoteRead(BattleResultDescr& report) { mReadReport = &report; }
    // Adds a row to the toast of that battle, now or as soon as the toast opens.
    void AddNewBattleReportReward(Text battleId, Ref<RewardCall> reward);
    std::vector<BattleLootItem> LootOf(Text battleId) const;
    // Finds the loot of a battle for an entry of the battle log. `age` is how many seconds ago the entry was written.
    // Also adds to `report` what this client knows of the battle, such as where it was and how long it took.
    std::vector<BattleLootItem> Recall(BattleResultDescr& report, int age) const;
    // Medals and points for events, each with its name. An empty id means the last battle.
    using Points = std::vector<std::pair<std::string, int>>;
    Points PointsOf(Text battleId) const;
    // `PointsOf` as text, with one line for each name, such as "+25 Hunt points"
    std::string LinesOfPoints(Text battleId) const;
    Event<> OnPointsChanged;
    // Plays the replay of a battle. Afterwards, or if there is no replay, the report opens again.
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
    struct RecentBattle {
        std::string BattleId;
        double AnnouncedAt;  // when the server announced the loot, as `TimeManager::GetTimeSeconds`
        std::vector<BattleLootItem> Loot = {};
        Ref<BattleResultDescr> Report = nullptr;  // null if the player left before the battle ended
        double EndedAt = -1e9;
        BattleRewards::Points Points = {};
    };
    RecentBattle& RecentBattleOf(Text battleId);
    enum class Loot { ALL, BOXES };
    static Ref<HUDNotificationItem> TellOfLoot(Text type, Text objectId, Loot told);
    void FollowBox(Text objectId, HUDNotificationItem* notice);
    void ResponseOnBox(MysteryBoxController& box);
    void ShowWaitingToast();
    void OnCombatToastLoaded(SceneObject* toast, BattleResultDescr* report);
    void OpenReport();
    void NoteView(ViewType view);
    void ReturnToReport();

    inline static BattleRewards* sCurrent = nullptr;

    // The report of a battle that has ended but that the player hasn't left yet.
    Ref<BattleResultDescr> mReport;
    Ref<BattleResultDescr> mToastReport;
    Ref<BattleResultDescr> mReadReport;  // the report that the player has opened last; null again after each battle
    Ref<KnownBattleReportInitData> mReplayed;  // the report from which a replay was started
    bool mIsReplaySeen = false;
    std::map<std::string, std::vector<Ref<RewardCall>>, std::less<>> mPendingBattleResultCalls;
    std::deque<RecentBattle> mRecentBattles;  // the last battles, with what this client knows of them
    struct FoundBox {
        std::string Id;
        WeakRef<HUDNotificationItem> Notice;
    };
    std::vector<FoundBox> mFoundBoxes;  // boxes that were announced as loot, but haven't been sent yet
};

}  // namespace qd
