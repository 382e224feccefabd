#pragma once
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/WidgetAnimator.h"

namespace qd {

// Opens one box. After a tap by the player, it shows one item after another, and at the end a list of all items.
class MysteryUnboxPopup : public DialogController {
    DESCRIBED(MysteryUnboxPopup, DialogController)
public:
    FIELD(float, m_WaitTime) = 1;          // seconds until the box appears
    FIELD(float, m_AnimationTimeout) = 5;  // seconds for which one item is shown
    REQUIRED_FIELD(WeakRef<SceneObject>, m_BoxContainer);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Hint);  // says that a tap opens the box
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ItemContainer);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_AnimatedItemPath);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_DialogContents);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ZelTableComponent);
    REQUIRED_FIELD(WeakRef<WidgetAnimator>, m_Burst);
    REQUIRED_FIELD(WeakRef<Label>, m_Progress);  // such as "2 / 5"
    METHOD(OnBackgroundPressed);
    METHOD(OnMysteryBoxClaim);
    METHOD(BackButtonClose);
    DESCRIBED_END
    enum class UnboxState { Init, Wait, WaitComplete, UnboxReady, Unboxing, UnboxOver, Readout };
    UnboxState CurrentUnboxState() const { return mUnboxState; }
    // returns false while the base is attacked, and shows a message
    static bool CanOpen(MysteryUnboxInitData& record);
    void InitDialog(MysteryUnboxInitData& record);
    void OnBackgroundPressed();
    void OnMysteryBoxClaim();  // asks first if there is no room for some items, since these would be lost
    void BackButtonClose() override;
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void ResponseOnCombat(bool isAttacked) {
        if (isAttacked) Close();
    }
    void OnAnswered();
    void ShowBox();
    void OpenBox();
    void OnNextItem();
    void OnAllItemsAnimated();
    void Claim();
    bool IsAllFree() const;  // whether there is room for everything in the box
    void LogUse(std::string_view element) const;
    WeakRef<MysteryBoxController> mController;
    std::string mOpenFromLocation;
    // whether the player can't open the box yet
    bool IsWaiting() const { return mUnboxState < UnboxState::UnboxReady; }
    UnboxState mUnboxState = UnboxState::Init;
    int mCurrentItem = -1, mNumItems = 0;
    float mTime = 0;  // seconds since `mUnboxState` changed, or since the last item appeared
    float mTimeOpen = 0;
};

}  // namespace qd
