// Toasts that list what the player has won.
#pragma once
#include "Game/UIControllers/Common/Toasts/ToastDialog.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

class ToastReward : public ZelBehaviour {
    DESCRIBED(ToastReward, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<Label>, mLabel);
    FIELD(WeakRef<Sprite>, mSprite);
    FIELD(WeakRef<UITextureComponent>, mPicture);  // used instead of `mSprite` if the reward's icon is a file
    REQUIRED_FIELD(WeakRef<PositionTween>, m_TweenPosition);
    REQUIRED_FIELD(WeakRef<AlphaTween>, m_TweenAlpha);
    DESCRIBED_END
public:
    const std::string& LootName() const { return mRewardName; }
    int64_t LootCount() const { return mRewardCount; }
    // If `count` is 0, only the name is shown. `icon` is the name of a sprite, the path of a picture, or the path of a
    // folder that contains the picture.
    void SetLootInfo(std::string_view name, int64_t count, std::string_view icon);
    void UpdateInfo(int64_t addedCount) { SetLootInfo(mRewardName, mRewardCount + addedCount, {}); }
    void MoveItemTo(const Vector3& place) { m_TweenPosition->PlayTo(place, 0.25f); }
    void FadeAndRemoveItem();
    void FlyTo(const Vector3& place, float seconds);  // moves to this place in the world, and fades out there
private:
    void OnFadeRemove() { Object().Destroy(); }
    std::string mRewardName;
    int64_t mRewardCount = 0;
};

// A toast with up to three rows of rewards. When another row appears, the oldest one disappears. A reward that is added
// later joins the row of its kind, if there is one. At the end the rows fly to the counters of the head-up display.
class RewardToastController : public ToastDialog {
    DESCRIBED(RewardToastController, ToastDialog)
    FIELD(TemplateRef, RewardTemplate);
    FIELD(float, RewardPadding) = 44;  // distance between two rows, in units of the interface
    FIELD(bool, m_IsSideBySide) = false;
    REQUIRED_FIELD(WeakRef<SceneObject>, RewardContainer);
    REQUIRED_FIELD(WeakRef<Label>, m_Title);
    // how many seconds three rows stay visible before the next one appears
    FIELD(float, m_WaitBetweenRewardPages) = 0.5f;
    FIELD(WeakRef<UITextureComponent>, m_Face);  // the portrait of the character who gives the rewards
    DESCRIBED_END
public:
    static constexpr size_t MAX_VISIBLE_REWARDS = 3;
    void SetTitle(std::string_view text) { m_Title->SetText(text); }
    void SetFace(std::string_view person);  // shows the portrait of this character, or none if `person` is empty
    void AddGenericTypeReward(std::string_view type, int64_t quantity);
    // `type` is the type of the item. At the end the row flies to the counter for this type. Medals and points have no
    // counter, so their `type` is empty.
    void AddGenericReward(std::string_view name, int64_t count, std::string_view icon, std::string_view type = {});
    void AddTextReward(std::string_view text) { AddGenericReward(text, 0, {}); }
    // if the toast has to wait until after this date, it isn't shown at all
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
    // `ANIMATION_TIME`: seconds until the next row may appear; `REST`: seconds for which the last row stays visible
    static constexpr float ANIMATION_TIME = 0.6f, REST = 2.5f;
    void PlayNextPendingReward();
    bool FlyToCounters();  // makes the rows fly to their counters; returns false if none of them has a counter
    Vector3 PlaceOf(size_t order, size_t count) const;
    std::deque<Reward> mPending;
    std::deque<WeakRef<ToastReward>> mVisibleRewards;  // the oldest first
    std::map<std::string, std::string> mTypes;         // the type of each reward, by the reward's name
    // `mWait`: seconds until the next row may appear; `mFlight`: seconds until the flying rows arrive
    float mWait = 0, mFlight = 0;
    bool mHasBegun = false;
    double mNewUntil = 1e300;
};

// Shows a toast with what the player gets, such as {{"Ore", 50}, {"Coins", 5}}. Leaves out amounts of 0. The portrait
// is that of the character `person`, or of "sybil" if `person` is empty. If the toast would have to wait for more than
// `newFor` seconds, it isn't shown.
void ShowRewards(std::string_view title, std::vector<std::pair<std::string, int64_t>> rewards,
    std::string_view person = {}, double newFor = 1e300);

}  // namespace qd
