#include "Game/UIControllers/Common/Tally/TallyBars.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Motion.h"

namespace qd {

DESCRIBE(TallyBar)
DESCRIBE(ContextFleetCommanderXPBar)
DESCRIBE_RECORD(ContextMultiResourceBar::ResourceBar)
DESCRIBE(ContextMultiResourceBar)

// ---- The base class ----

void TallyBar::StopSound() {
    if (const auto sound = std::exchange(mSoundTally, nullptr)) sound->FadeOut();
}

void TallyBar::ResetAnimation() {
    StopSound();
    mLerping = false;
    Context* context = Context::Root().Exists(PathComponent->FullContextPath());
    const std::optional<Way> way = context ? Read(*context) : std::nullopt;
    Object().SetActive(way.has_value());
    if (!way) return;
    Show(0);
    mWay = *way;
    mDelayTime = m_StartDelay;
    mLerpTimeCurrent = 0;
    mLerping = mWay != Way::NONE;
    if (!mLerping) OnFinished.Raise();
}

void TallyBar::OnFrame() {
    if (!mLerping) return;
    if (mDelayTime > 0) {
        mDelayTime -= TimeManager::GetDt();
        return;
    }
    const bool isUp = mWay == Way::UP;
    if (!mSoundTally || mSoundTally->IsOver())
        AudioEngine::Inst().Play(
            mSoundTally = AudioEngine::Inst().GetSoundFromBankName(isUp ? "uitally" : "uitallynegative"));
    mLerpTimeCurrent += TimeManager::GetDt();
    if (mLerpTimeCurrent < mSpeed)
        return Show(std::clamp(Easing::GetEaseFunc(mEaseType)(mLerpTimeCurrent, 0, 1, mSpeed), 0.0f, 1.0f));
    mLerping = false;
    Show(1);
    StopSound();
    AudioEngine::PlayBank(isUp ? "uitallycomplete" : "uitallycompletenegative");
    OnEnd(mWay);
    OnFinished.Raise();
}

int TallyBar::SetBar(Sprite& bar, const Widget& back, double part) {
    const int width = std::isfinite(part) ? static_cast<int>(part * back.Width()) : 0,
              seen = width > 0 && width >= bar.MinimumWidth() ? width : 0;
    bar.SetWidth(width);
    bar.SetEnabled(seen > 0);
    return seen;
}

// ---- The XP of a commander ----

std::optional<TallyBar::Way> ContextFleetCommanderXPBar::Read(Context& context) {
    const std::string id = context.GetValueOrElse("fleetCommanderId", "");
    const Context* commander = DefinitionOf(id);
    if (!commander) return std::nullopt;
    if (IconPathComponent) IconPathComponent->SetPath("/objects." + id);
    mMaxLevel = commander->GetValueOrElse("maxLevel", FleetCommanderXP::NO_LIMIT);
    mXPStart = context.GetValueOrElse("fleetComanderXPStart", int64_t());
    mXPEnd = context.GetValueOrElse("fleetComanderXPEnd", int64_t());
    const auto level = [&](int64_t total) {
        return FleetCommanderXP::GetFleetCommanderLevelFromTotalXP(total, mMaxLevel).Number;
    };
    if (level(mXPStart) == mMaxLevel) return std::nullopt;
    if (mMaxLevel > 0 && level(mXPEnd) == mMaxLevel) mXPEnd = FleetCommanderXP::GetFleetCommanderTotalXP(mMaxLevel, 0);
    return mXPStart < mXPEnd ? Way::UP : Way::NONE;
}

void ContextFleetCommanderXPBar::Show(double part) {
    const int64_t total = mXPStart + static_cast<int64_t>(part * static_cast<double>(mXPEnd - mXPStart));
    const FleetCommanderXP::Level level = FleetCommanderXP::GetFleetCommanderLevelFromTotalXP(total, mMaxLevel);
    barSprite->SetFillAmount(level.LevelXP > 0 ? static_cast<float>(level.XP) / static_cast<float>(level.LevelXP) : 1);
    if (xpLabel) xpLabel->SetText(level.LevelXP > 0 ? ToText(level.XP) + " / " + ToText(level.LevelXP) : "");
    if (!levelLabel) return;
    levelLabel->SetText(Context::Filled(
        level.Number == mMaxLevel ? "[/s.fleet_commander_max_stats_header]" : "[/s.fleet_commander_stats_header]",
        {level.Number}));
}

// ---- The cargo of a fleet ----

std::optional<TallyBar::Way> ContextMultiResourceBar::Read(Context& context) {
    const Context* resources = context.Exists("resources");
    if (!resources) return std::nullopt;
    mCargoStart = resources->GetValueOrElse("cargo.cargoStart", 0.0f);
    mCargoEnd = resources->GetValueOrElse("cargo.cargoEnd", 0.0f);
    mCapacity = resources->GetValueOrElse("resCap", 0);
    const int times = std::max(resources->GetValueOrElse("cargo.cargo.max", 1), 1);
    mPreviousMax = mCapacity * times;
    mBarValues.clear();
    bool isAny = false;
    for (const ResourceBar& bar : ResourceBars) {
        const int start = resources->GetValueOrElse(bar.resourceType + ".start", 0),
                  amount = resources->GetValueOrElse(bar.resourceType + ".amount", 0);
        mBarValues.emplace_back(start, start + amount);
        isAny |= amount != 0;
    }
    if (!isAny || mCapacity <= 0) return std::nullopt;  // the cargo hasn't changed, or the fleet can't carry any
    for (const auto& shown : {m_FullCelebration, m_FiveTimesCelebration})
        if (shown) shown->SetActive(false);
    if (NegativeBar) NegativeBar->Object().SetActive(false);
    const float full = FullBackingBar->Object().LocalPosition().x + FullBackingBar->LocalRect().x
        + static_cast<float>(FullBackingBar->Width() / times);
    for (const auto& mark : {PercentOneHundredLabel, m_FullCelebration}) {
        if (!mark) continue;
        Vector3 place = mark->LocalPosition();
        place.x = full;
        mark->SetLocalPosition(place);
    }
    for (const auto& mark : {PercentOneHundredLabel, PercentFiveHundredLabel})
        if (mark) mark->SetActive(times > 1);
    if (mCargoStart < mCargoEnd) return Way::UP;
    return mCargoStart > mCargoEnd ? Way::DOWN : Way::NONE;
}

static void Celebrate(const WeakRef<SceneObject>& mark, const WeakRef<SceneObject>& celebration) {
    if (!celebration) return;
    if (mark) mark->SetActive(false);  // the celebration is at the same place as the mark
    celebration->SetActive(true);
}

void ContextMultiResourceBar::Show(double part) {
    const float left = FullBackingBar->Object().LocalPosition().x + FullBackingBar->LocalRect().x;
    float x = left;
    double sum = 0;
    for (size_t i = 0; i < ResourceBars.size(); ++i) {
        const auto [start, end] = mBarValues[i];
        const double value = std::lerp(start, end, part);
        sum += value;
        Sprite* bar = ResourceBars[i].barSprite.Get();
        if (!bar) continue;
        const int width = SetBar(*bar, *FullBackingBar, value / mPreviousMax);
        Vector3 place = bar->Object().LocalPosition();
        place.x = x - bar->LocalRect().x;
        bar->Object().SetLocalPosition(place);
        x += static_cast<float>(width);
    }
    if (ResourceLabel) ResourceLabel->SetText(StringUtil::ProcessTextFormat(ToText(static_cast<int64_t>(sum)), ","));
    // this bar covers the amount that has been lost
    if (NegativeBar && mCargoStart > mCargoEnd) {
        double before = 0;
        for (const auto& value : mBarValues) before += value.first;
        NegativeBar->Object().SetActive(true);
        SetBar(*NegativeBar, *FullBackingBar, (before - sum) / mPreviousMax);
        Vector3 place = NegativeBar->Object().LocalPosition();
        place.x = x - NegativeBar->LocalRect().x;
        NegativeBar->Object().SetLocalPosition(place);
    }
    if (mCargoStart < 1 && sum > mCapacity) Celebrate(PercentOneHundredLabel, m_FullCelebration);
}

void ContextMultiResourceBar::OnEnd(Way way) {
    if (way == Way::DOWN && NegativeBar) {
        FadeAway(NegativeBar->Object(), 0.5f);
        NegativeBar->Object().SetActive(false);
    }
    if (way != Way::UP) return;
    if (mCargoStart < 5 && mCargoEnd >= 5) Celebrate(PercentFiveHundredLabel, m_FiveTimesCelebration);
    else if (mCargoStart < 1 && mCargoEnd >= 1) Celebrate(PercentOneHundredLabel, m_FullCelebration);
}

}  // namespace qd
