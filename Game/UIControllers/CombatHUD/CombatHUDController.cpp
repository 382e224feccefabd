#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// The display of one battle. Most of it is bound to the battle's data; here are the times, who has come, and the sound of a star.
class CombatHUDController : public ZelBehaviour {
    DESCRIBED(CombatHUDController, ZelBehaviour)
public:
    FIELD(std::vector<WeakRef<ContextPathComponent>>, m_HealthBars);    // as `Place` counts
    METHOD(OnRetreatClick);
    DESCRIBED_END
    void OnRetreatClick() { doors::Views::LeaveBattle(); }              // the fleet fights on
protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    enum Place { FIRST, ENEMY, ALLY, SECOND_ENEMY };
    void ShowParticipants(const CombatController& battle);
    void ShowTime(const CombatController& battle);
    void ShowCountdown(const CombatController& battle);
    void OnStarWon();
    int mTimerSeconds = -1, mCountdownTimerSeconds = -1;        // that are shown
};
DESCRIBE(CombatHUDController)

static constexpr std::string_view TIME = "dialog.combathud.time", COUNTDOWN = "dialog.combathud.countdown";
static int SecondsOf(float milliseconds) { return static_cast<int>(std::floor(milliseconds / 1000)); }

void CombatHUDController::OnCreated() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle) return;
    Context::Root().SetItem(TIME, "");
    Context::Root().SetItem(COUNTDOWN, "");
    battle->OnStarWon.Add<&CombatHUDController::OnStarWon>(this);
    OnFrame();
    NOT_BUILT("who joins and who watches, warnings, modifiers, the buttons for all ships and those of a replay");
}
void CombatHUDController::OnZelDestroy() {
    Context::Root().ClearData("dialog.combathud");
    ZelBehaviour::OnZelDestroy();
}
void CombatHUDController::OnFrame() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle || battle->IsDisposed()) return;
    ShowParticipants(*battle);
    ShowTime(*battle);
    ShowCountdown(*battle);
}

// An ally may come at any time.
void CombatHUDController::ShowParticipants(const CombatController& battle) {
    for (int slot = 0; slot < BattleParticipants::LIMIT; ++slot) {
        const CombatBattleParticipantInfo* participant = battle.Participants().At(slot);
        if (!participant) continue;
        const size_t place = slot == ALLY && !battle.IsFriendlySide(participant->Side()) ? SECOND_ENEMY : slot;
        if (place < m_HealthBars.size() && m_HealthBars[place]) m_HealthBars[place]->SetPath("/instances.combat.participants." + ToText(slot));
    }
}

void CombatHUDController::ShowTime(const CombatController& battle) {
    const BattleFacts& facts = battle.Facts();
    const int seconds = SecondsOf(facts.BattleRemainingTimer >= 0 ? facts.BattleRemainingTimer : std::max(facts.BattleDuration, 0.f));
    if (std::exchange(mTimerSeconds, seconds) == seconds) return;
    Context::Root().SetItem(TIME, battle.IsReplay() ? StringUtil::FormatCombatReplayTimer(seconds) : StringUtil::FormatCombatTimer(seconds));
}

// Until the player's own fleet may fight, else until anybody may.
void CombatHUDController::ShowCountdown(const CombatController& battle) {
    const int own = battle.Participants().IndexOf(Config::Inst().USER_ID_INT);
    const CombatBattleParticipantInfo* player = battle.Participants().At(own);
    const bool isWave = battle.CurrentState() == CombatState::WaveStartCountDown;
    const float left = player && player->JoinTime.IsRunning() ? player->JoinTime.Left() : isWave ? battle.Facts().WaveStartCountdownTimer
        : battle.CurrentState() == CombatState::CountDown ? battle.BattleStartCountdownTimer() : 0;
    const int seconds = left > 0 ? SecondsOf(left) : -1;
    if (std::exchange(mCountdownTimerSeconds, seconds) == seconds) return;
    Context::Scratch().SetItem("s0", StringUtil::FormatCombatTimer(seconds));
    Context::Root().SetItem(COUNTDOWN, seconds < 0 ? "" : Context::Scratch().Process(isWave ? "[/s.combat_wave_countdown]" : "[/s.combat_start_countdown]"));
}

void CombatHUDController::OnStarWon() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    const bool isLesson = doors::RootView::TutorialState() == TutorialStateType::Active;
    if (battle && !isLesson && !battle->Facts().EnemyIsAlienBase) AudioEngine::PlayBank("uibattlestar");
}

}  // namespace qd
