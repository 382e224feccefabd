#pragma once
#include "Game/Session/ViewAfterBattle.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Event.h"

namespace qd {

class BattleReplayStream;
class BattleResultDescr;
class BattleSocketConnection;
class CombatController;
class ProxyFleet;
enum class ViewType;

// The battle that the player fights or watches: joins it, follows it until it ends or the connection is lost, and
// leaves it then. There is one at a time, and a new one replaces it. Main thread.
class CurrentBattle : public Disposable {
public:
    CurrentBattle();
    void Update(float dt);  // once a frame, before the view
    void Dispose() override;

    // Joins a battle, or does nothing if the player is joining that one already.
    void RequestCombatView(const CombatInitParams& battle);
    // Shows the recording of a battle, by its name in the battle's report. If it can't be loaded, a message says so.
    void RequestCombatReplayView(std::string_view filename);
    // Joins an encounter with one of the player's fleets, counted from 1, or with none for 0. False when the fleet
    // isn't ready or no encounter is named.
    bool RequestCombatEncounterView(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId);
    void LeaveBattle();  // when the player wants to leave, or has lost the connection
    void LeaveLostBattle();
    // Whether the game may lead the player to that battle unasked: not while they are on the way to another one, unless
    // they have lost the connection to that battle before.
    bool MayLeadTo(std::string_view battleId) const;
    std::string Place() const;
    const CombatInitParams& InitParams() const { return mCombatInitParams; }
    Event<BattleResultDescr&> OnBattleResult;  // the battle is over, and the player took part in it
    Event<> OnReplayFailed;                    // after a message has told the player
private:
    static constexpr Logger log = Log::GetLoggerForClass<CurrentBattle>();
    enum class Ended { BY_US, BY_ITSELF };
    void ConnectToCombatServer();
    void OnBattleCommsConnected();
    void OnBattleCommsBattleJoined();
    void ShowBattle();
    void OnBattleCommsConnectionFailed();
    void OnCombatRejected(uint32_t reason);
    void TellItIsOver();
    bool HasBegun() const;
    void NoteLost() const;
    void OnBattleDisconnected(BattleSocketConnection& connection);
    void Follow(Ref<CombatController> battle);
    void LoadReplay(std::string filename);
    void OnReplayStreamLoaded(bool wasSuccessful);
    void ResponseOnBattleEnded(std::string_view battleLog, std::string_view battleId);
    void GoBack(const BattleExit& exit);
    void ResponseOnViewType(ViewType view);
    void ResponseOnFleetBattle(ProxyFleet& fleet, bool begins);
    void DisposeBattleComms(Ended how);
    std::string ConnectionDetails() const;

    CombatInitParams mCombatInitParams;
    Ref<BattleSocketConnection> mBattleComms;
    Ref<BattleReplayStream> mBattleReplayStream;
    Ref<BattleReplayStream> mNextReplay;          // while it is loading
    Ref<CombatController> mCombatController;      // null until the player has joined
    int mMapId = -1;                              // the map that the player saw before the battle
    WeakRef<CombatController> mShownBattle;       // the last battle for which a view was made
    bool mIsShown = false;                        // a battle's view is shown or requested
    std::map<std::string, int> mFleetsInReplays;  // the player's own fleets, by the names of the recordings
    static inline std::string sLostBattle;        // the battle to which the next session leads the player back
};

}  // namespace qd
