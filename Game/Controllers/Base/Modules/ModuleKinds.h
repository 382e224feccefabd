// Kinds of buildings that need a little more code than `ModuleController`.
#pragma once
#include "Game/Controllers/Base/Modules/ModuleController.h"

namespace qd {

class BonusNodeController;

// The side of a mine to which its arm reaches.
enum class MiningArmDirection { None = -1, LeftBottom, LeftTop, RightBottom, RightTop };

// A mine.
class ProductionModuleController : public ModuleController {
public:
    void Init() override;
    void OnInitialBaseDataLoaded() override;
    bool DispatchEvent(Tokens line) override;
    std::string GetContextMenuTag() const override;  // such as "Bank_Ore"
    void OnProductionChanged(bool isActive) override { UpdateMiningArm(isActive); }

    MiningArmDirection GetMiningArmDirection() const { return mMiningArmDirection; }
    bool MiningArmActive() const { return mMiningArmActive; }
    BonusNodeController* Deposit() const { return mDeposit.Get(); }
    // also raised when the arm starts or stops moving; true: it moves
    Event<MiningArmDirection, bool> OnMiningArmDirectionChanged;
    Event<int> OnResourcesBanked;
private:
    void UpdateMiningArm(bool isActive);
    void FindDeposit() { UpdateMiningArm(mMiningArmActive); }
    void ResponseOnBanked(LineSubject, int amount) { OnResourcesBanked.Raise(amount); }
    static const LineTable<ProductionModuleController> EVENTS;
    WeakRef<BonusNodeController> mDeposit;
    MiningArmDirection mMiningArmDirection = MiningArmDirection::None;
    bool mMiningArmActive = false;
};

// A gold mine. The gold that it produces also earns points, which pay for its upgrades.
class GoldMineController : public ModuleController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    Ref<ProgressProcess> MakeProduction() override;
    Event<int> OnGoldBanked;
private:
    void ResponseOnBanked(LineSubject, int amount) { OnGoldBanked.Raise(amount); }
    void ResponseOnGoldMineActivity(LineSubject, std::string_view tag, double elapsed, int duration, bool paused);
    void ShowUpgradePoints();
    static const LineTable<GoldMineController> LINES, EVENTS;
};

class ResearchModuleController : public ModuleController {
public:
    std::string GetContextMenuTag() const override;  // such as "Research_Ship"
    void TriggerContextMenuStateChange() override;
};

class OutpostController : public ModuleController {
public:
    void Init() override;
    void UpdateMaxLevel();  // call it again when the server has released another level
protected:
    void ResponseOnUpgradeComplete(LineSubject subject, std::string_view oldType) override;
};

// A minefield. The server may remove it.
class MinefieldController : public ModuleController {
public:
    bool DispatchEvent(Tokens line) override;
};

enum class OPEN_TO_TAB;
class WorkshopController : public ModuleController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    std::vector<ModuleController*> GetPreferredAdjacentPlacementTargets() const override;
    static bool CanOpenCrafting();  // the server has released the workshop for this player
    // the dialog's tab that lists items of this category
    static OPEN_TO_TAB DetermineWorkshopTab(std::string_view invCategory);
};

}  // namespace qd
