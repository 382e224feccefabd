#include "Game/UIControllers/Common/BattleToastDuplicates.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

// The base's server and the battle's server both report the end of a battle, at most this many seconds apart.
static constexpr double MOMENT = 5;

static std::string ScriptIdAt(double seconds) { return fmt::format("inBattleToast.{}", ToInt(seconds / MOMENT)); }

bool BattleToastDuplicates::IsToastExpected() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    return battle && !battle->IsPlayerSpectator() && doors::RootView::IsBattleShown();
}

void BattleToastDuplicates::Add(NoticeInit& notice) {
    notice.ScriptId = ScriptIdAt(TimeManager::GetTimeSeconds());
    notice.GameModes = "Base,Planet,Sector";
}

// The last battle whose end was reported by only one of the two servers. `EndedAt` is set if the battle's server was
// first, and `BaseReportedAt` if the base's server was first.
static struct {
    double EndedAt = -MOMENT, BaseReportedAt = -MOMENT;
    std::vector<std::string> Fighters;
    WeakRef<HUDNotificationManager> Session;
} sLast;

static bool IsToastOfThisSession() {
    const HUDNotificationManager* current = HUDNotificationManager::Current();
    return current && sLast.Session.Hold().Get() == current;
}

static std::vector<std::string> Fighters() {
    std::vector<std::string> names;
    const Ref<CombatController> battle = doors::RootView::Combat();
    for (int slot = 0; battle && slot < BattleParticipants::LIMIT; ++slot)
        if (const auto* fighter = battle->Participants().At(slot)) names.emplace_back(fighter->Name());
    return names;
}

void BattleToastDuplicates::AddResult(NoticeInit& notice, std::string_view other) {
    const double now = TimeManager::GetTimeSeconds();
    const auto isIn = [&](const std::vector<std::string>& names) {
        return std::ranges::find(names, other) != names.end();
    };
    if (IsToastExpected() && isIn(Fighters())) {
        sLast = {.BaseReportedAt = now, .Fighters = {}, .Session = {}};
        Add(notice);
    } else if (now - sLast.EndedAt < MOMENT && IsToastOfThisSession() && isIn(sLast.Fighters)) {
        sLast = {};
        notice.NoteType.clear();
    }
}

void BattleToastDuplicates::NoteEnd() {
    const double now = TimeManager::GetTimeSeconds();
    if (IsToastExpected() && now - sLast.BaseReportedAt >= MOMENT)
        sLast = {.EndedAt = now, .Fighters = Fighters(), .Session = HUDNotificationManager::Current()};
}

void BattleToastDuplicates::Close() {
    const double now = TimeManager::GetTimeSeconds();
    for (const double time : {now - MOMENT, now}) HUDNotificationManager::EndNotices(ScriptIdAt(time));
}

}  // namespace qd
