#pragma once
#include "Game/Session/WayBack.h"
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

// The battle that the player fights or watches: joins it, follows it until it ends or is lost, and lets go of it then,
// whatever its server says. One at a time; the next one takes its place. Main thread.
class CurrentBattle : public Disposable {
public:
    CurrentBattle();
    void Update(float dt);  // once a frame, before the view
    void Dispose() override;

    // Joining the same one again does nothing.
    void RequestCombatView(const CombatInitParams& battle);
    // A stored one, by its name in the battle's report. If it can't be had, the player reads so.
    void RequestCombatReplayView(std::string_view filename);
    // An encounter instead of a battle, with one of the player's fleets, counted from 1; 0: none. False when that can't
    // go.
    bool RequestCombatEncounterView(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId);
    void LeaveBattle();  // the player wants to, or has to
    void LeaveLostBattle();
    // Whether the game may lead the player to that battle by itself: not while they are on the way to another one,
    // unless that is the one in which they have lost the connection.
    bool MayLeadTo(std::string_view battleId) const;
    std::string Place() const;
    const CombatInitParams& InitParams() const { return mCombatInitParams; }
    Event<BattleResultDescr&> OnBattleResult;  // one in which the player took part is over
    Event<> OnReplayFailed;                    // the player has read so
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
    Ref<BattleReplayStream> mNextReplay;          // until all of it is there
    Ref<CombatController> mCombatController;      // once the player has joined
    int mMapId = -1;                              // on which the player was before the battle
    WeakRef<CombatController> mShownBattle;       // the last one: another may take its place
    bool mIsShown = false;                        // a battle's view is there, or asked for
    std::map<std::string, int> mFleetsInReplays;  // the player's own, by the names of recordings
    static inline std::string sLostBattle;        // the next session leads back there
};

}  // namespace qd
