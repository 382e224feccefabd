#include "Game/Controllers/Combat/CombatReplayController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/BattleRadar.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/UIManagement/ReusableIndicator.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/LayoutTable.h"
#include <bitset>
#include <deque>

namespace qd {

// The parts of a battle's head-up display that need code. The other parts are bound to the data tree.
class CombatHUDController : public ZelBehaviour {
    DESCRIBED(CombatHUDController, ZelBehaviour)
public:
    FIELD(std::vector<WeakRef<ContextPathComponent>>, m_HealthBars);  // in the order of the enumeration `Place`
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Commands);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AllButton);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_FocusButton);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_AutoButton);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_CraftButton);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_FasterButton);
    REQUIRED_FIELD(WeakRef<ReusableIndicator>, m_Touch);
    FIELD(float, m_CommandWidth) = 76;
    FIELD(float, m_CardWidth) = 128;  // the width of a ship's card, including the gap beside it
    METHOD(OnRetreatClick);
    METHOD(OnWatchersClick);
    METHOD(OnStopClicked);
    METHOD(OnToggleAllSelectionClicked);
    METHOD(OnFocusClicked);
    METHOD(OnToggleAIClicked);
    METHOD(OnToggleSpawnShipMode);
    METHOD(OnReplayPlayPauseButtonClick);
    METHOD(OnReplayFastForwardButtonClick);
    METHOD(OnReplayRestartButtonClick);
    METHOD(OnShareReplayButtonClick);
    DESCRIBED_END
    void OnRetreatClick();
    void Retreat();
    void OnWatchersClick();  // shows the names of the spectators until the next tap

    void OnStopClicked() {
        if (BattleOrders* orders = OrdersForSelection()) orders->CancelActionsOnSelectedShips();
    }

    void OnToggleAllSelectionClicked() {
        if (BattleOrders* orders = Orders()) orders->ToggleSelectAll();
    }

    void OnFocusClicked() {
        if (BattleOrders* orders = OrdersForSelection()) orders->FocusFire();
    }

    void OnToggleAIClicked() {
        if (BattleOrders* orders = Orders()) orders->ToggleAIMode();
    }

    void OnToggleSpawnShipMode() {
        if (BattleOrders* orders = Orders()) orders->ToggleSpawnShipMode();
    }

    void OnReplayPlayPauseButtonClick();
    void OnShareReplayButtonClick();

    void OnReplayFastForwardButtonClick() {
        if (CombatReplayController* replay = Replay()) replay->FastForward();
    }

    void OnReplayRestartButtonClick() {
        if (CombatReplayController* replay = Replay()) replay->Restart();
        for (Modifier& modifier : mModifiers) modifier.Left = modifier.Total;
        mKnown.reset();
        mHasSeenAll = false;
    }
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    enum Place { FIRST, ENEMY, ALLY, SECOND_ENEMY };

    void ShowParticipants(const CombatController& battle);
    void ShowTime(const CombatController& battle);
    void ShowCountdown(const CombatController& battle);
    void ShowModifiers(const CombatController& battle);
    void ShowNews(const CombatController& battle);
    void AddNews(std::string_view text) {
        if (mNews.empty() || mNews.back() != text) mNews.emplace_back(text);
    }
    void ShowOrders(const CombatController& battle);
    void ShowTouch(const Vector2& place) { m_Touch->Reset(place); }
    void OnStarWon();

    static BattleOrders* Orders() { return CombatView::Current() ? &CombatView::Current()->Orders() : nullptr; }

    BattleOrders* OrdersForSelection();  // returns null and shows a message if no ship is selected

    static CombatReplayController* Replay() {
        return dynamic_cast<CombatReplayController*>(doors::RootView::Combat().Get());
    }

    struct Modifier {
        Ref<Context> Shown;
        float Total, Left;
    };  // `Total` and `Left` are seconds

    std::vector<Modifier> mModifiers;
    std::bitset<BattleParticipants::LIMIT> mKnown;  // the participants that have been announced
    bool mHasSeenAll = false, mHasModes = false;
    std::deque<std::string> mNews;  // messages that wait to be shown; the first one is visible now
    double mNewsUntil = 0, mRetreatAt = 0;
    int mTimerSeconds = -1, mCountdownTimerSeconds = -1;
};
DESCRIBE(CombatHUDController)

static constexpr std::string_view TIME = "dialog.combathud.time", COUNTDOWN = "dialog.combathud.countdown",
                                  MODIFIERS = "dialog.combathud.modifiers";
static constexpr std::string_view NEWS = "dialog.combathud.news";
static constexpr std::string_view LEAVES = "dialog.combathud.leaves", LEADS = "dialog.combathud.leads",
                                  SPAWNS = "dialog.combathud.spawns";
static constexpr std::string_view RADAR = "dialog.combathud.radar", WATCHERS = "dialog.combathud.watchers";
static constexpr std::string_view SPEED = "dialog.combathud.speed", FIRST_NAME = "dialog.combathud.first";

static int SecondsOf(float milliseconds) { return static_cast<int>(std::floor(milliseconds / 1000)); }

void CombatHUDController::OnCreated() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle) return;
    for (const std::string_view text : {TIME, COUNTDOWN, NEWS, SPEED, FIRST_NAME}) Context::Root().SetItem(text, "");
    for (const std::string_view flag : {LEAVES, LEADS, SPAWNS, RADAR, WATCHERS}) Context::Root().SetItem(flag, 0);
    for (const comms::CombatModifier& modifier : battle->Facts().OwnModifiers) {
        const Ref<Context> node = Context::Root().Get<ContextList>(MODIFIERS)->Get("NEW");
        const Context* type = Context::Root().Exists("objects." + std::string(*modifier.type));
        const std::string icon = type ? type->GetValueOrElse("icon", "") : "";
        node->SetItem("icon", icon.empty() ? std::string("icon.shield") : icon);
        node->SetItem("left", 0.f);
        const float seconds = static_cast<float>(modifier.time) / 1000;
        mModifiers.push_back({node, seconds, seconds});
    }
    battle->OnStarWon.Add<&CombatHUDController::OnStarWon>(this);
    OnFrame();
}

void CombatHUDController::OnFrame() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle || battle->IsDisposed()) return;
    ShowParticipants(*battle);
    ShowTime(*battle);
    ShowCountdown(*battle);
    ShowModifiers(*battle);
    ShowNews(*battle);
    ShowOrders(*battle);
    Context::Root().SetItem(RADAR, CombatView::Current() && CombatView::Current()->Radar().IsNeeded() ? 1 : 0);
}

// The name for the player's side. It is the name of their fleet, since the player knows their own name.
static std::string PlayerSideName(const CombatBattleParticipantInfo& first) {
    const Context& root = Context::Root();
    const int fleet = CombatView::Current() ? CombatView::Current()->InitParams().FleetId : 0;
    const std::string name = fleet > 0 && first.UserId() == Config::Inst().USER_ID_INT
        ? root.GetValueOrElse(fmt::format("instances.base.{}.name", fleet), "")
        : "";
    return name.empty() ? root.GetValueOrElse("instances.combat.participants.0.name", "") : name;
}

// Shows who takes part. For spectators there may be several players on the first side and no enemy on the other.
void CombatHUDController::ShowParticipants(const CombatController& battle) {
    bool hasEnemy = false;
    // all four places are empty at first; a replay that starts again has no participants yet
    std::array<std::string, SECOND_ENEMY + 1> paths{"/", "/", "/", "/"};
    for (int slot = 0; slot < BattleParticipants::LIMIT; ++slot) {
        const CombatBattleParticipantInfo* participant = battle.Participants().At(slot);
        if (!participant) continue;
        size_t place = FIRST;
        if (slot != FIRST && battle.IsFriendlySide(participant->Side())) place = ALLY;
        else if (slot != FIRST) place = std::exchange(hasEnemy, true) ? SECOND_ENEMY : ENEMY;
        paths[place] = "/instances.combat.participants." + ToText(slot);
        if (slot == FIRST) Context::Root().SetPlainText(FIRST_NAME, PlayerSideName(*participant));
    }
    for (size_t place = 0; place < std::min(paths.size(), m_HealthBars.size()); ++place)
        if (m_HealthBars[place]) m_HealthBars[place]->SetPath(paths[place]);
}

void CombatHUDController::ShowTime(const CombatController& battle) {
    const BattleFacts& facts = battle.Facts();
    const int seconds = SecondsOf(facts.BattleRemainingTimer >= 0 ? facts.BattleRemainingTimer : facts.BattleDuration);
    if (std::exchange(mTimerSeconds, seconds) == seconds) return;
    // -1: the time isn't known
    Context::Root().SetItem(TIME, seconds < 0 ? "" : StringUtil::FormatCombatTimer(seconds));
}

struct JoinOrStartCountdown {
    float Left = 0;  // milliseconds
    const char* Text = "[/s.combat_start_countdown]";
};

// The countdown until the player's fleet joins the battle. For spectators and fleets that take part from the start, it
// is the countdown until the battle begins.
static JoinOrStartCountdown FindJoinOrStartCountdown(const CombatController& battle) {
    const int own = battle.Participants().IndexOf(Config::Inst().USER_ID_INT);
    const CombatBattleParticipantInfo* player = battle.Participants().At(own);
    if (player && player->JoinTime.IsRunning()) {
        const bool comesLater = player->HasJoinTime && battle.CurrentState() != CombatState::CountDown;
        if (comesLater) return {player->JoinTime.Left(), "[/s.combat_join_countdown]"};
        return {player->JoinTime.Left()};
    }
    if (battle.WaveStartCountdownTimer() > 0) return {battle.WaveStartCountdownTimer(), "[/s.combat_wave_countdown]"};
    if (battle.CurrentState() == CombatState::CountDown) return {battle.BattleStartCountdownTimer()};
    return {};
}

void CombatHUDController::ShowCountdown(const CombatController& battle) {
    const JoinOrStartCountdown next = FindJoinOrStartCountdown(battle);
    const int seconds = next.Left > 0 ? static_cast<int>(std::ceil(next.Left / 1000)) : -1;
    if (std::exchange(mCountdownTimerSeconds, seconds) == seconds) return;
    Context::Root().SetItem(
        COUNTDOWN, seconds < 0 ? "" : Context::Filled(next.Text, {StringUtil::FormatCombatTimer(seconds)}));
}

void CombatHUDController::ShowModifiers(const CombatController& battle) {
    const float pace = battle.IsReplay() ? static_cast<float>(TimeManager::TimeScale) : 1;
    for (Modifier& modifier : mModifiers) {
        if (battle.CurrentState() == CombatState::Begun)
            modifier.Left = std::max(modifier.Left - TimeManager::GetDt() * pace, 0.f);
        modifier.Shown->SetItem("left", std::ceil(modifier.Left));
    }
}

void CombatHUDController::ShowNews(const CombatController& battle) {
    constexpr double TIME_TO_READ = 3.5, TIME_FOR_LETTER = 0.04;
    for (int slot = 0; slot < BattleParticipants::LIMIT; ++slot) {
        const CombatBattleParticipantInfo* participant = battle.Participants().At(slot);
        if (!participant || mKnown.test(static_cast<size_t>(slot))) continue;
        mKnown.set(static_cast<size_t>(slot));
        if (!mHasSeenAll || slot < ALLY || !battle.IsFriendlySide(participant->Side())) continue;
        mNews.push_back(Context::Filled("[/s.combat_ally_joined]", {participant->Name()}));
    }
    mHasSeenAll = battle.HasReceivedFullState();
    const double now = TimeManager::GetTimeSeconds();
    if (!mNews.empty() && mNewsUntil > 0 && now > mNewsUntil) {
        mNews.pop_front();
        mNewsUntil = 0;
    }
    if (!mNews.empty() && mNewsUntil == 0)
        mNewsUntil = now + std::max(TIME_TO_READ, TIME_FOR_LETTER * static_cast<double>(mNews.front().size()));
    Context::Root().SetPlainText(NEWS, mNews.empty() ? std::string() : mNews.front());
}

BattleOrders* CombatHUDController::OrdersForSelection() {
    BattleOrders* orders = Orders();
    if (!orders || !orders->SelectedShips().empty()) return orders;
    AddNews(Context::Root().Process("[/s.combat_none_chosen]"));
    return nullptr;
}

void CombatHUDController::ShowOrders(const CombatController& battle) {
    const auto isOwn = [](const auto& ship) {
        return HasCard(*ship) && !ship->Vitals.IsDead() && !ship->Vitals.HasEscaped();
    };
    BattleOrders* orders = Orders();
    const bool leads = orders && orders->Rules.ShowsButtonsForAll && !battle.IsReplay() && !battle.IsPlayerSpectator()
        && std::ranges::any_of(battle.Ships(), isOwn);
    Context::Root().SetItem(LEADS, leads ? 1 : 0);
    Context::Root().SetItem(SPAWNS,
        std::ranges::any_of(battle.Ships(), [&](const auto& ship) { return isOwn(ship) && ship->IsSpawnerShip(); })
            ? 1
            : 0);
    Context::Root().SetItem(LEAVES, orders && orders->CanRetreat() && !orders->IsRetreating() ? 0 : 1);
    if (const CombatReplayController* replay = Replay()) {
        Context::Root().SetItem(SPEED, TimeManager::TimeScale > 1 ? fmt::format("x{}", TimeManager::TimeScale) : "");
        m_FasterButton->SetButtonEnabled(!replay->IsPaused());
    }
    if (!leads) return;
    if (!std::exchange(mHasModes, true)) {
        orders->BeginModes();
        orders->OnTouched.Add<&CombatHUDController::ShowTouch>(this);
        orders->OnNews.Add<&CombatHUDController::AddNews>(this);
    }
    m_AllButton->SetSelected(orders->AreAllShipsSelected());
    m_FocusButton->SetSelected(orders->IsFocused());
    m_AutoButton->SetSelected(Context::Root().GetValueOrElse("dialog.combathud.aimode", 0) == 1);
    m_CraftButton->SetSelected(orders->LaunchesCraft());
    const auto ships = std::ranges::count_if(battle.Ships(), [](const auto& ship) { return HasCard(*ship); });
    const float cards = static_cast<float>(std::min<std::ptrdiff_t>(ships, CardStrip::GROUPS)) * m_CardWidth;
    const auto* root = Object().GetInAncestors<InterfaceRoot>();
    const int columns = std::max(static_cast<int>((root->Size().x - cards - 40) / m_CommandWidth), 1);
    if (m_Commands->Columns() == columns) return;
    m_Commands->SetColumns(columns);
    m_Commands->RepositionLater();
}

// The first tap makes the fleet retreat, and with a second tap the player leaves the battle at once, while the fleet
// fights on. Spectators, and players who can't retreat, leave with the first tap.
void CombatHUDController::OnRetreatClick() {
    constexpr double SECOND_TAP = 1;
    BattleOrders* orders = Orders();
    const double now = TimeManager::GetTimeSeconds();
    if (orders && orders->CanRetreat() && !orders->IsRetreating()) {
        if (!CombatView::Current()->InitParams().IsClientBase) return Retreat();
        (void)doors::Popups::Ask(
            {.Tag = "leaveBattle",
                .Title = "[/s.battle_retreat_title]",
                .Message = "[/s.battle_retreat_question]",
                .Buttons = {{"[/s.battle_leave_stay]", "no"}, {"[/s.combat_retreat]", "yes", ButtonType::Red}}},
            Call::Make<&CombatHUDController::Retreat>(this));
        return;
    }
    if (now - mRetreatAt > SECOND_TAP) doors::Views::LeaveBattle();
}

void CombatHUDController::Retreat() {
    if (BattleOrders* orders = Orders()) orders->Retreat();
    mRetreatAt = TimeManager::GetTimeSeconds();
}

void CombatHUDController::OnWatchersClick() {
    Context& root = Context::Root();
    root.SetItem(WATCHERS, root.GetValueOrElse(WATCHERS, 0) == 0 ? 1 : 0);
}

void CombatHUDController::OnReplayPlayPauseButtonClick() {
    CombatReplayController* replay = Replay();
    if (!replay) return;
    if (replay->IsFinished()) OnReplayRestartButtonClick();
    else replay->TogglePause();
}

// Shares the replay in the chat, with the names of two opponents. One is the player, or the first participant if the
// player wasn't in this battle. The other is somebody from the other side.
void CombatHUDController::OnShareReplayButtonClick() {
    const CombatReplayController* replay = Replay();
    if (!replay) return;
    const BattleParticipants& all = replay->Participants();
    const int own = all.IndexOf(Config::Inst().USER_ID_INT), fighter = std::max(own, 0);
    int enemy = fighter == 0 ? 1 : 0;
    for (int slot = BattleParticipants::LIMIT - 1; slot >= 0; --slot)
        if (all.At(slot) && all.At(fighter) && all.At(slot)->Side() != all.At(fighter)->Side()) enemy = slot;
    const auto nameOf = [](int slot) {
        return Context::Root().GetValueOrElse(fmt::format("instances.combat.participants.{}.name", slot), "x");
    };
    doors::Chat::ShareReplay(
        nameOf(enemy), replay->ReplayId(), own == BattleParticipants::NONE ? nameOf(fighter) : std::string());
}

void CombatHUDController::OnStarWon() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    const bool isLesson = doors::RootView::TutorialState() == TutorialStateType::Active;
    if (battle && !isLesson && !battle->Facts().EnemyIsAlienBase) AudioEngine::PlayBank("uibattlestar");
}

}  // namespace qd
