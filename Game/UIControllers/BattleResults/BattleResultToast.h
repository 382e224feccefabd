#pragma once
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/UIControllers/Common/PreviewShip.h"
#include "Game/UIControllers/Common/Tally/TallyBars.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"

namespace qd {

class BattleResultToast : public RewardToastController {
    DESCRIBED(BattleResultToast, RewardToastController)
    REQUIRED_FIELD(WeakRef<Label>, m_Message);
    FIELD(std::vector<WeakRef<SceneObject>>, m_Stars);
    FIELD(std::vector<WeakRef<TallyBar>>, m_Bars);     // bars for the fleet's cargo and for its commander's experience
    REQUIRED_FIELD(WeakRef<PreviewShip>, m_Flagship);  // shows the largest ship that has survived
    REQUIRED_FIELD(WeakRef<Widget>, m_Ground);         // darkens the game behind the toast, but not the head-up display
    METHOD(OnReportClick);
    DESCRIBED_END
public:
    static constexpr std::string_view BATTLE_TOAST_CONTEXT = "dialog.battleResultToast";
    void Init(const BattleResultDescr& report);
    // The last words of the beaten enemy, or advice after a defeat.
    static std::string MessageOf(const BattleResultDescr& report);
    static std::string NameOfMedals(int count);
    const std::string& BattleId() const { return mBattleId; }
    void OnReportClick();
    Event<> OnReportClicked;
protected:
    void StartToastAnimation() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void ShowFlagship(const std::vector<ShipResult>& ships);
    std::string mBattleId, mSound;
    size_t mNumberOfStars = 0;
};

}  // namespace qd
