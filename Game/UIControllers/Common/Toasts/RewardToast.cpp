#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ToastReward)
DESCRIBE(RewardToastController)

// ---- One row ----

void ToastReward::SetLootInfo(std::string_view name, int64_t count, std::string_view icon) {
    if (mRewardName != name) mRewardName = name;
    mRewardCount = count;
    const std::string amount = StringUtil::ProcessTextFormat(std::to_string(count), ",") + " ";
    const std::string sign = count > 0 ? "+" : "";  // negative numbers already begin with a sign
    mLabel->SetText(count == 0 ? mRewardName : sign + amount + mRewardName);
    const size_t folder = icon.rfind('/');
    if (icon.ends_with(".png") && mPicture) mPicture->SetImageAndPath(icon.substr(0, folder), icon.substr(folder + 1));
    else if (folder != icon.npos && mPicture) mPicture->SetRootPath(icon);
    else if (mSprite && !icon.empty()) mSprite->SetName(icon);
}

void ToastReward::FadeAndRemoveItem() {
    m_TweenAlpha->OnFinished.Add<&ToastReward::OnFadeRemove>(this);
    m_TweenAlpha->PlayTo(0, 0.2f);
}

void ToastReward::FlyTo(const Vector3& place, float seconds) {
    constexpr float END_SCALE = 0.35f, FADING = 0.12f;
    m_TweenPosition->PlayTo(Object().Parent()->ToLocal(place), seconds);
    Object().GetOrAdd<ScaleTween>().PlayTo(Vector3(END_SCALE), seconds);
    m_TweenAlpha->SetDelay(seconds - FADING);
    FadeAndRemoveItem();
}

// ---- Showing the rows one after another ----

void RewardToastController::SetFace(std::string_view person) {
    if (!m_Face) return;
    m_Face->Object().SetActive(!person.empty());
    if (!person.empty()) m_Face->SetRootPath("characters/" + std::string(person));
}

static std::string NameOf(const Context& item) {
    return item.Process(item.GetNonEmptyStringOrElse("nameAndLevel", item.GetValueOrElse("name", "")));
}

void RewardToastController::AddGenericTypeReward(std::string_view type, int64_t quantity) {
    const Context* item = Context::Root().Exists("objects." + std::string(type));
    std::string name = item ? NameOf(*item) : "";
    if (name.empty() || quantity == 0) return;
    if (quantity > 1
        // a player can't have the same commander twice, so the number is XP for the commander
        && item->GetValueOrElse("tag", "") == "FleetCommander") {
        name = Context::Filled("[/s.reward_commander_xp]", {name});
    }
    std::string icon = item->GetNonEmptyStringOrElse("resIcon", item->GetValueOrElse("iconSprite", ""));
    const Context* plan = item->GetValueOrElse("tag", "") == "Blueprint" ? item->Exists("completedItem") : nullptr;
    if (const std::string picture = plan ? plan->GetValueOrElse("rootPath", "") : ""; !picture.empty())
        icon = picture + "/iconbp.png";
    // If the blueprint is complete, the row shows the item that the player can build now.
    if (plan && BlueprintHelper::IsComplete(*item)) {
        name = Context::Filled("[/s.reward_blueprint_complete]", {NameOf(*plan)});
        quantity = 0;
    }
    if (icon.empty()) icon = item->GetNonEmptyStringOrElse("rootPath", "ui_icons_box");
    AddGenericReward(name, quantity, icon, type);
}

void RewardToastController::AddGenericReward(
    std::string_view name, int64_t count, std::string_view icon, std::string_view type) {
    mTypes[std::string(name)] = type;
    const auto shown = std::ranges::find_if(
        mVisibleRewards, [&](const auto& row) { return row && row->LootName() == name; });
    const auto waiting = std::ranges::find(mPending, name, &Reward::Name);
    if (shown != mVisibleRewards.end()) (*shown)->UpdateInfo(count);
    else if (waiting != mPending.end()) waiting->Count += count;
    else mPending.push_back({std::string(name), count, std::string(icon)});
    if (mHasBegun) StayFor(REST);
}

void RewardToastController::StartToastAnimation() {
    ToastDialog::StartToastAnimation();
    mHasBegun = true;
}

// The counter or button of the head-up display to which a row flies at the end. Medals and points have none, so their
// rows fade with the toast.
static const SceneObject* CounterFor(const std::string& type) {
    if (type.empty()) return nullptr;
    if (const SceneObject* counter = ScriptIDRegistry::Inst().GetObject("hud." + type)) return counter;
    const bool isPlan = Context::Root().GetValueOrElse("objects." + type + ".tag", "") == "Blueprint";
    return ScriptIDRegistry::Inst().GetObject(isPlan ? "hud.Blueprints" : "hud.Inventory");
}

bool RewardToastController::FlyToCounters() {
    constexpr float SECONDS = 0.45f;
    bool isFlying = false;
    for (const auto& row : mVisibleRewards) {
        if (!row) continue;
        const SceneObject* home = CounterFor(mTypes[row->LootName()]);
        if (!home || !home->IsActiveInHierarchy()) continue;
        row->FlyTo(home->Position(), SECONDS);
        isFlying = true;
    }
    if (isFlying) mFlight = SECONDS;
    return isFlying;
}

void RewardToastController::Close() {
    if (mFlight > 0) return;
    if (!IsRunning() || !mPending.empty() || !FlyToCounters()) return ToastDialog::Close();
    mVisibleRewards.clear();  // rewards that are added from now on get new rows
}

void RewardToastController::OnFrame() {
    if (!WasSeen() && Clock::Seconds() >= mNewUntil) return Close();
    if (mFlight > 0 && (mFlight -= TimeManager::GetDt()) <= 0 && mPending.empty() && mVisibleRewards.empty())
        return ToastDialog::Close();
    mWait -= TimeManager::GetDt();
    if (IsRunning() && !mPending.empty()) {
        StayFor(REST);
        if (mWait <= 0) PlayNextPendingReward();
    }
    ToastDialog::OnFrame();
}

Vector3 RewardToastController::PlaceOf(size_t order, size_t count) const {
    const float steps = static_cast<float>(order);
    if (!m_IsSideBySide) return {0, -RewardPadding * steps, 0};
    return {RewardPadding * (steps - static_cast<float>(count - 1) / 2), 0, 0};
}

void RewardToastController::PlayNextPendingReward() {
    const Template* content = RewardTemplate.Get();
    const Reward next = std::move(mPending.front());
    mPending.pop_front();
    const bool isFull = mVisibleRewards.size() >= MAX_VISIBLE_REWARDS;
    if (isFull) {
        if (mVisibleRewards.front()) mVisibleRewards.front()->FadeAndRemoveItem();
        mVisibleRewards.pop_front();
    }
    const size_t order = mVisibleRewards.size();
    // leaves room for rows that are added later
    const size_t count = std::min(order + 1 + mPending.size(), MAX_VISIBLE_REWARDS);
    if (isFull || m_IsSideBySide)
        for (size_t i = 0; i < order; ++i)
            if (mVisibleRewards[i]) mVisibleRewards[i]->MoveItemTo(PlaceOf(i, count));
    auto* row = content ? AddRowTo(*RewardContainer, *content).Get<ToastReward>() : nullptr;
    if (!row) return;
    row->Object().SetLocalPosition(PlaceOf(order, count));
    row->SetLootInfo(next.Name, next.Count, next.Icon);
    mVisibleRewards.emplace_back(row);
    AudioEngine::PlayBank("uibattleresultreward");
    mWait = ANIMATION_TIME + (mVisibleRewards.size() >= MAX_VISIBLE_REWARDS ? m_WaitBetweenRewardPages : 0);
    StayFor(REST);
}

// ---- Rewards from other dialogs ----

static void OnRewardToastLoaded(SceneObject* toast, std::string_view title,
    std::vector<std::pair<std::string, int64_t>> rewards, std::string_view person, double newUntil) {
    auto* shown = toast ? toast->Get<RewardToastController>() : nullptr;
    if (!shown) return;
    shown->SetTitle(title);
    shown->SetFace(person.empty() ? "sybil" : person);
    shown->SetNewUntil(newUntil);
    for (const auto& [type, count] : rewards) shown->AddGenericTypeReward(type, count);
    shown->PlayToast({});
}

void ShowRewards(std::string_view title, std::vector<std::pair<std::string, int64_t>> rewards, std::string_view person,
    double newFor) {
    std::erase_if(rewards, [](const auto& reward) { return reward.second == 0; });
    if (rewards.empty()) return;
    UIManager::Inst().QueueToast({.Tag = "REWARDS",
        .Path = "UIAssets/Toasts/RewardToast.template",
        .DisplayTime = 4,
        .OnLoad = DialogLoadCall::Make<&OnRewardToastLoaded>(
            nullptr, std::string(title), std::move(rewards), std::string(person), Clock::Seconds() + newFor)});
}

}  // namespace qd
