#include "Game/UIControllers/BattleResults/BattleResultToast.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

DESCRIBE(BattleResultToast)

// such as "12 Ore, 3 Radium"
static std::string LostResourcesText(const PlayerResult& own) {
    std::string all;
    for (const ResourceResult& held : own.resources.value_or(std::vector<ResourceResult>()))
        if (held.amount < 0)
            all += fmt::format("{}{} {}", all.empty() ? "" : ", ", -held.amount,
                Context::Root().Process("[/objects." + held.resType + ".name]"));
    return all.empty() ? "" : Context::Filled("[/s.battle_taken]", {all});
}

static bool HasLostNoShip(const PlayerResult& own) {
    return std::ranges::all_of(own.ships, [](const ShipResult& ship) { return ship.health > 0; });
}

// Returns advice after a defeat, or what raiders have taken from the player's base.
static std::string AdviceFor(const BattleResultDescr& report) {
    constexpr int STRONG_ENEMY_HEALTH = 50;  // in percent; an enemy with more health left was much stronger
    const PlayerResult* own = report.GetLocalPlayerResult();
    if (!own) return "";
    if (own->HasBase()) return LostResourcesText(*own);
    const auto enemy = std::ranges::find_if(
        report.players, [&](const PlayerResult& other) { return report.TeamOf(other) != report.TeamOf(*own); });
    if (enemy == report.players.end()) return "";
    std::string_view advice = "even";
    if (HasLostNoShip(*own)) advice = report.IsTimeOver ? "time" : "out";
    else if (enemy->HasBase()) advice = "base";
    else if (enemy->ships.size() > own->ships.size()) advice = "more";
    else if (enemy->health > STRONG_ENEMY_HEALTH) advice = "strong";
    return Context::Root().Process("[/s.battle_advice_" + std::string(advice) + "]");
}

// The last words of the beaten fleet. Each kind of fleet has words of its own. If the player beats the same kind again
// within an hour, general words are used instead.
static std::string LastWordsOf(const Context& target, const std::string& type, const std::string& battle) {
    // `REPEAT_AFTER`: seconds until the last words of this kind of fleet can be used again
    constexpr int REPEAT_AFTER = 3600, NUM_GENERAL = 8;
    const std::string own = target.GetValueOrElse("victoryMessage", "");
    if (own.empty()) return "";
    const Ref<Context> words = Context::Root().Get("hud.lastWords");
    if (battle.empty() || words->GetValueOrElse("battle", "") != battle) {
        const int now = ToInt(TimeManager::GetTimeSeconds()),
                  next = words->GetValueOrElse("others", 0) % NUM_GENERAL + 1;
        const bool isOwn = now - words->GetValueOrElse(type, -REPEAT_AFTER) >= REPEAT_AFTER;
        isOwn ? words->SetItem(type, now) : words->SetItem("others", next);
        words->SetItem("says", isOwn ? 0 : next);
        words->SetPlainText("battle", battle);
    }
    const int says = words->GetValueOrElse("says", 0);
    return target.Process(says == 0 ? own : "[/s.battle_last_words_" + ToText(says) + "]");
}

std::string BattleResultToast::MessageOf(const BattleResultDescr& report) {
    const std::string beaten(report.GetAITemplate());
    const BattleResultOutcome outcome = report.GetBattleResultOutcomeDisplay().Outcome;
    if (outcome == BattleResultOutcome::Loss) return AdviceFor(report);
    if (outcome == BattleResultOutcome::Draw) {
        const PlayerResult* own = report.GetLocalPlayerResult();
        if (report.IsTimeOver) return Context::Root().Process("[/s.battle_advice_time]");
        const bool hasLeft = own && !own->HasBase() && HasLostNoShip(*own);
        return hasLeft ? Context::Root().Process("[/s.battle_advice_early]") : "";
    }
    const Context* target = beaten.empty() ? nullptr : Context::Root().Exists("objects." + beaten);
    return target ? LastWordsOf(*target, beaten, report.BattleID) : "";
}

std::string BattleResultToast::NameOfMedals(int count) {
    return Context::Root().Process(std::abs(count) == 1 ? "[/s.battle_medal]" : "[/s.battle_medals]");
}

void BattleResultToast::ShowFlagship(const std::vector<ShipResult>& ships) {
    const Context *best = nullptr, *skin = nullptr;
    for (const ShipResult& ship : ships) {
        const Context* type = ship.health > 0 ? Context::Root().Exists("objects." + ship.shipType) : nullptr;
        if (!type || (best && type->GetValueOrElse("mass", 0.f) <= best->GetValueOrElse("mass", 0.f))) continue;
        best = type;
        skin = ship.skinId.empty() ? nullptr : type->Exists("skins." + ship.skinId);
    }
    if (best)
        m_Flagship->Load(
            (skin ? skin : best)->GetValueOrElse("template", ""), skin ? skin->GetValueOrElse("skin", "") : "");
}

void BattleResultToast::Init(const BattleResultDescr& report) {
    static constexpr std::string_view SOUNDS[] = {"uibattleslapdefeat", "uibattleslapvictory", "uibattleslapdraw"};
    mBattleId = report.BattleID;
    mSound = SOUNDS[static_cast<int>(report.GetBattleResultOutcomeDisplay().Outcome)];
    Context::Root().ClearData(BATTLE_TOAST_CONTEXT);
    report.WriteToToastContext(*Context::Root().Get(BATTLE_TOAST_CONTEXT));
    SetTitle(report.Title());
    m_Message->SetText(MessageOf(report));
    for (const auto& star : m_Stars) star->SetActive(false);

    const PlayerResult* own = report.GetLocalPlayerResult();
    if (!own) return;
    ShowFlagship(own->ships);
    mNumberOfStars = std::min<size_t>(own->NumberOfStars(), m_Stars.size());
    if (const int medals = own->scoreDelta; medals != 0) AddGenericReward(NameOfMedals(medals), medals, "item/medal");
    if (own->resources)
        for (const ResourceResult& held : *own->resources) AddGenericTypeReward(held.resType, held.bonus);
}

void BattleResultToast::OnFrame() {
    RewardToastController::OnFrame();
    if (m_Ground) m_Ground->SetAlpha(Object().Get<Widget>()->Alpha());
}

static void SetBattleToastShown(bool isTold) { Context::Root().SetItem("hud.isBattleTold", isTold ? 1 : 0); }

void BattleResultToast::OnZelDestroy() {
    SetBattleToastShown(false);
    if (m_Ground) m_Ground->Object().Destroy();
    RewardToastController::OnZelDestroy();
}

void BattleResultToast::StartToastAnimation() {
    const InterfaceRoot* screen = InterfaceRoot::Of(Object());
    SceneObject* overGame = screen ? screen->Object().FindChild("SceneHide") : nullptr;
    SceneObject* behindChat = screen ? screen->Object().FindChild("EventHUD") : nullptr;
    if (overGame && m_Ground) m_Ground->Object().SetParent(overGame);
    if (behindChat) Object().SetParent(behindChat);  // else the notice would cover the open chat and take its presses
    RewardToastController::StartToastAnimation();
    doors::Views::OnViewTypeChanged.Add<&BattleResultToast::Close>(this);
    SetBattleToastShown(true);
    AudioEngine::PlayBank(mSound);
    for (size_t i = 0; i < mNumberOfStars; ++i) m_Stars[i]->SetActive(true);
    if (mNumberOfStars > 0) AudioEngine::PlayBank("uibattleresultstar");
    for (const auto& bar : m_Bars) bar->ResetAnimation();
}

void BattleResultToast::OnReportClick() {
    constexpr float AT_ONCE = 1;
    OnReportClicked.Raise();
    SetAlphaDecayRate(AT_ONCE);
    Close();
}

}  // namespace qd
