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

// The battle in which the player fights or which they watch. Joins it, updates it, and leaves it when it has ended or
// the connection is lost. There is only one at a time; a new one replaces it. Main thread.
class CurrentBattle : public Disposable {
public:
    CurrentBattle();
    void Update(float dt);  // call it once a frame, before the view is updated
    void Dispose() override;

    // Does nothing if the player has joined that battle already.
    void RequestCombatView(const CombatInitParams& battle);
    // `filename` comes from the battle's report. If the replay can't be loaded, a message says so.
    void RequestCombatReplayView(std::string_view filename);
    // Joins the battle that the server knows as `encounterId`. `fleetIndex` is the number of the player's fleet, from 1
    // on, or 0 for no fleet. Returns false if the fleet isn't ready or `encounterId` is empty.
    bool RequestCombatEncounterView(std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId);
    void LeaveBattle();
    void LeaveLostBattle();
    bool MayShowBattleUnasked(std::string_view battleId) const;
    std::string Place() const;
    const CombatInitParams& InitParams() const { return mCombatInitParams; }
    Event<BattleResultDescr&> OnBattleResult;  // the battle is over, and the player took part in it
    Event<> OnReplayFailed;                    // raised after a message about it was shown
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
    void RememberLostBattle() const;
    void OnBattleDisconnected(BattleSocketConnection& connection);
    void Follow(Ref<CombatController> battle);
    void LoadReplay(std::string filename);
    void OnReplayStreamLoaded(bool wasSuccessful);
    void ResponseOnBattleEnded(std::string_view battleLog, std::string_view battleId);
    Ref<Worker> CameraMoveToFleet() const;
    void GoBack(const BattleExit& exit);
    void ResponseOnViewType(ViewType view);
    void ResponseOnFleetBattle(ProxyFleet& fleet, bool begins);
    void DisposeBattleComms(Ended how);
    std::string ConnectionDetails() const;

    CombatInitParams mCombatInitParams;
    Ref<BattleSocketConnection> mBattleComms;
    Ref<BattleReplayStream> mBattleReplayStream;
    Ref<BattleReplayStream> mNextReplay;
    Ref<CombatController> mCombatController;      // null until the player has joined
    int mMapId = -1;                              // the map that was shown before the battle
    WeakRef<CombatController> mShownBattle;       // the last battle for which a view was created
    bool mIsShown = false;                        // whether a battle's view is shown or requested
    std::map<std::string, int> mFleetsInReplays;  // for the file name of each replay: the player's fleet in it
    static inline std::string sBattleToRejoin;    // the battle that the player joins again in the next session
};

}  // namespace qd
