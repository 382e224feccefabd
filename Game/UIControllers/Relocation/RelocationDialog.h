#pragma once
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Doors/RelocationInitData.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

struct FrameworkResponse;

// Moves the base beside another player, or to any free place. Each step waits for the server, which can refuse even the
// last one.
class RelocationController : public DialogController {
    DESCRIBED(RelocationController, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_WaitForPeople);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Target);
    METHOD(OnMoveClick);
    DESCRIBED_END
public:
    // returns false if the player isn't in the base, and asks whether to go there
    static bool CanOpen(RelocationInitData& record);
    void InitDialog(RelocationInitData& record);
    void OnMoveClick();

    // ---- What the server says ----

    static RelocationController* Shown();  // the open dialog, or null
    static void Refuse(std::string_view reason);
    static void Complete();
    void ShowTimes(double paidIn, double freeIn);
    void ShowPlanets(std::span<const std::string_view> planets);  // the planets that have room
    void Confirm();
    void EndWork();  // stops waiting for an answer, since the move was refused or has failed
protected:
    void OnFrame() override;
private:
    enum class Work { NONE, PURCHASE, MOVE };
    void OnTabEnabled(const Tab& tab);
    void OnTargetChosen();
    void AskServer();
    void AskForPeople();
    bool AskNetworkForFriends();
    void ResponseOnNetworkFriends(const FrameworkResponse& response);
    void RequestPeople();
    void ResponseOnPeople(const GameInfoResponse* response, std::string_view tab);
    void Begin(Work work);
    void Move();
    std::string mTab, mWanted, mWantedTab;
    int mWantedPlanet = 0;
    std::vector<std::string> mPeople;  // the ids of the players whose planets the server is asked about
    RunningTimer mFreeTimer, mPaidTimer;
    Work mWork = Work::NONE;
    float mWorkLeft = 0;  // for how many seconds it still waits for an answer
    bool mIsNoAnswerShown = false;
};

}  // namespace qd
