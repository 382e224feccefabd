#pragma once
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Opens several boxes at once, and lists what the player has got.
class MysteryUnboxAllPopup : public DialogController {
    DESCRIBED(MysteryUnboxAllPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_LoadingLabel);
    REQUIRED_FIELD(WeakRef<Label>, m_SuccessLabel);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    DESCRIBED_END
    enum class UnboxState { Waiting, Complete, Failed };
    static bool CanOpen(MysteryUnboxAllInitData& record);  // returns false while the base is attacked
    void InitDialog(MysteryUnboxAllInitData& record);
protected:
    void OnZelDestroy() override;
private:
    void OnAnswered();
    void SetState(UnboxState state);
    void HandleOnAllBoxesOpened(int successCount, int failCount, std::string_view obtainedItems);
    static int WriteItemsToContext(std::string_view items);
    UnboxState mState = UnboxState::Waiting;
    NewMysteryBoxes::Opened mOpened;
    // when the dialog opened by itself, in seconds since the game was started; a time long ago if the player opened it
    double mOpenedItselfAt = std::numeric_limits<double>::lowest();
};

}  // namespace qd
