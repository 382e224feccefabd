// What the player has won, row by row.
#pragma once
#include "Game/UIControllers/Common/Toasts/ToastDialog.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// A row of the toast, for one kind of reward. Its template animates how it appears.
class ToastReward : public ZelBehaviour {
    DESCRIBED(ToastReward, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<Label>, mLabel);
    FIELD(WeakRef<Sprite>, mSprite);
    FIELD(WeakRef<UITextureComponent>, mPicture);  // for rewards whose icon is a file in a folder, not a sprite
    REQUIRED_FIELD(WeakRef<PositionTween>, m_TweenPosition);
    REQUIRED_FIELD(WeakRef<AlphaTween>, m_TweenAlpha);
    DESCRIBED_END
public:
    const std::string& LootName() const { return mRewardName; }
    int64_t LootCount() const { return mRewardCount; }
    // With a count of 0 only the name is shown. The icon is a sprite, a picture in a folder, or the folder of one.
    void SetLootInfo(std::string_view name, int64_t count, std::string_view icon);
    void UpdateInfo(int64_t addedCount) { SetLootInfo(mRewardName, mRewardCount + addedCount, {}); }
    void MoveItemTo(const Vector3& place) { m_TweenPosition->PlayTo(place, 0.25f); }
    void FadeAndRemoveItem();
    void FlyTo(const Vector3& place, float seconds);  // moves to a place in the world, and fades there
private:
    void OnFadeRemove() { Object().Destroy(); }
    std::string mRewardName;
    int64_t mRewardCount = 0;
};

// Shows up to three rows. When another one appears, the oldest one disappears. Rewards may be added at any time. If a
// row for the same kind of reward is visible, its number grows. At the end the rows fly to their counters on the HUD.
class RewardToastController : public ToastDialog {
    DESCRIBED(RewardToastController, ToastDialog)
    FIELD(TemplateRef, RewardTemplate);
    FIELD(float, RewardPadding) = 44;     // units from one row to the next
    FIELD(bool, m_IsSideBySide) = false;  // true: the rows are side by side instead of one below the other
    REQUIRED_FIELD(WeakRef<SceneObject>, RewardContainer);
    REQUIRED_FIELD(WeakRef<Label>, m_Title);
    FIELD(float, m_WaitBetweenRewardPages) = 0.5f;  // seconds that three rows stay together before the next one comes
    FIELD(WeakRef<UITextureComponent>, m_Face);     // the portrait of the person who gives the rewards
    DESCRIBED_END
public:
    static constexpr size_t MAX_VISIBLE_REWARDS = 3;
    void SetTitle(std::string_view text) { m_Title->SetText(text); }
    void SetFace(std::string_view person);  // shows the portrait of this person; if empty, no portrait
    void AddGenericTypeReward(std::string_view type, int64_t quantity);  // with the name and icon of "/objects.TYPE"
    // `type` is the type of the item. At the end, the row flies to the HUD's counter for this type. Medals and points
    // have no type.
    void AddGenericReward(std::string_view name, int64_t count, std::string_view icon, std::string_view type = {});
    void AddTextReward(std::string_view text) { AddGenericReward(text, 0, {}); }
    // if the toast hasn't been shown by this date, it isn't shown at all
    void SetNewUntil(double date) { mNewUntil = date; }
    void Close() override;
protected:
    void OnFrame() override;
    void StartToastAnimation() override;
private:
    struct Reward {
        std::string Name;
        int64_t Count;
        std::string Icon;
    };
    // Seconds until the next row may appear, and seconds for which the last row stays.
    static constexpr float ANIMATION_TIME = 0.6f, REST = 2.5f;
    void PlayNextPendingReward();
    bool SendHome();  // lets the rows fly to their counters; false if the HUD has none for them
    Vector3 PlaceOf(size_t order, size_t count) const;
    std::deque<Reward> mPending;
    std::deque<WeakRef<ToastReward>> mVisibleRewards;  // the oldest first
    std::map<std::string, std::string> mTypes;         // the rewards' types, by their names
    float mWait = 0, mFlight = 0;  // seconds until the next row may come, and until the flying rows arrive
    bool mHasBegun = false;
    double mNewUntil = 1e300;
};

// Shows one toast with what the player gets, such as {{"Ore", 50}, {"Coins", 5}}. Amounts of 0 are left out. The toast
// shows the face of `person`, such as "larus", or Sybil's if `person` is empty. If the toast has to wait for longer
// than `newFor` seconds, it isn't shown.
void ShowRewards(std::string_view title, std::vector<std::pair<std::string, int64_t>> rewards,
    std::string_view person = {}, double newFor = 1e300);

}  // namespace qd
