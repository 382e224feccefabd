#pragma once
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Doors/RelocationInitData.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

struct FrameworkResponse;

// Moves the base next to another player's base, or to any free place. The server must allow each step of this, and it
// may still refuse the last one.
class RelocationController : public DialogController {
    DESCRIBED(RelocationController, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_WaitForPeople);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Target);
    METHOD(OnMoveClick);
    DESCRIBED_END
public:
    // If the player isn't in the base, returns false and offers to go there.
    static bool CanOpen(RelocationInitData& record);
    void InitDialog(RelocationInitData& record);
    void OnMoveClick();

    // ---- Called for the server's answers ----

    static RelocationController* Shown();
    static void Refuse(std::string_view reason);
    static void Complete();
    void ShowTimes(double paidIn, double freeIn);
    void ShowPlanets(std::span<const std::string_view> planets);  // `planets` are those with a free place
    void Confirm();
    void EndWork();  // call this when the server says that the base wasn't moved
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
    std::vector<std::string> mPeople;  // the players in the list
    RunningTimer mFreeTimer, mPaidTimer;
    Work mWork = Work::NONE;
    float mWorkLeft = 0;  // how many more seconds the dialog waits for the server's answer
    bool mIsNoAnswerShown = false;
};

}  // namespace qd
