#pragma once
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Widgets/Label.h"

namespace qd {

struct MysteryUnboxAllInitData : DialogInitProperties {
    // So many of one kind, or without a box all that the player has.
    explicit MysteryUnboxAllInitData(const MysteryBoxController* box = nullptr, int quantity = 0);
    bool CanLoadDialog() override;
    const std::string TargetMysteryBox;                 // its id
    const int TargetBoxQuantity;
};

// Opens several boxes at once and lists all that was in them. The player has it already.
class MysteryUnboxAllPopup : public DialogController {
    DESCRIBED(MysteryUnboxAllPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_LoadingLabel);
    REQUIRED_FIELD(WeakRef<Label>, m_SuccessLabel);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    DESCRIBED_END
    enum class UnboxState { Waiting, Complete, Failed };
    static constexpr float WAIT_TIME = 30;              // seconds for the server to answer
    void InitDialog(MysteryUnboxAllInitData& record);
protected:
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    void SetState(UnboxState state);
    void HandleOnAllBoxesOpened(int successCount, int failCount, std::string_view obtainedItems);
    static int WriteItemsToContext(std::string_view items);
    UnboxState mState = UnboxState::Waiting;
    float mWaited = 0;
};

}  // namespace qd
