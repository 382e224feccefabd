#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

const LineTable<MetaSpawnerController> MetaSpawnerController::LINES{
    // when fleets appear here: ACTIVITY:MILLISECONDS:FLEET:LEVEL;…
    {decltype(LINES)::On<&MetaSpawnerController::ResponseOnActivity>("act")}};
const LineTable<PlanetAsteroidController> PlanetAsteroidController::LINES{
    {decltype(LINES)::On<&PlanetAsteroidController::ResponseOnConstAttr>("ac")},  // values that never change
    {decltype(LINES)::On<&PlanetAsteroidController::ResponseOnVarAttr>("av")}};   // values that change
const LineTable<PlanetComplexController> PlanetComplexController::LINES{
    {decltype(LINES)::On<&PlanetComplexController::ResponseOnVarAttr>("av")}};  // how long the object stays

void MetaSpawnerController::Init() {
    MetaObjectController::Init();
    Write({{"numToSpawn", 0}, {"isSpawning", 0}});
    Node().Get<ContextList>("nextSpawn");
}

void MetaSpawnerController::Dispose() {
    if (CurrentContext() && Scope()) ClearActivities();
    MetaObjectController::Dispose();
}

// ---- Timetable ----

std::vector<MetaSpawnerController::Spawn> MetaSpawnerController::ClearActivities() {
    for (const Spawn& spawn : mSpawns)
        if (spawn.Shown) Controller()->Timers().RemoveProcess(spawn.Shown->Get("timer"));
    Node().Get<ContextList>("nextSpawn")->Clear();
    return std::exchange(mSpawns, {});
}

// `timetable` lists the fleets that will appear here. For each fleet it contains the activity to which the fleet
// belongs, the milliseconds until it appears, its type and its level. The server always sends the whole timetable.
void MetaSpawnerController::ResponseOnActivity(LineSubject, Text timetable) {
    const double now = TimeManager::GetTimeSeconds();
    const std::vector<Spawn> old = ClearActivities();
    for (const Text entry : Split(timetable, ';')) {
        const std::vector<Text> parts = Split(entry, ':');
        double time = 0;
        int level = 0;
        if (parts.size() < 4 || !FromText(parts[1], time) || time <= 0 || !FromText(parts[3], level)) continue;
        mSpawns.push_back({.Activity = std::string(parts[0]),
            .Template = std::string(parts[2]),
            .Level = level,
            .Time = now + time / 1000});
    }
    std::ranges::stable_sort(mSpawns, {}, &Spawn::Time);
    for (Spawn& spawn : mSpawns) Show(spawn);
    UpdateSpawnQueue();
    TriggerContextMenuStateChange();
    // The fleet has appeared if it was due and isn't in the new timetable.
    const auto hasCome = [&](const Spawn& spawn) {
        return spawn.Time - now < 1
            && std::ranges::none_of(
                mSpawns,
                [&](const Spawn& next) {
                    return next.Activity == spawn.Activity && std::abs(next.Time - spawn.Time) < 1;
                });
    };
    for (auto come = std::ranges::count_if(old, hasCome); come > 0; --come) OnSpawn.Raise();
}

void MetaSpawnerController::Show(Spawn& spawn) {
    if (std::ranges::any_of(
            mSpawns, [&](const Spawn& other) { return other.Shown && other.Activity == spawn.Activity; }))
        return;
    const std::string theme = "activityThemes." + (spawn.Activity.empty() ? "none" : spawn.Activity);
    // The theme says how the activity is shown. The server may send it later, so the default theme is used until then.
    if (!Context::Root().Exists(theme)) Context::Root().SetItem(theme, ">!/static.defaultActivityTheme");
    spawn.Shown = Node().Get<ContextList>("nextSpawn")->Get(IContextList::ADD_TO_LIST_STR);
    spawn.Shown->SetPlainText("activityId", spawn.Activity);
    spawn.Shown->SetItem("activityType", ">/" + theme);
    spawn.Shown->SetItem("fleetTemplate", ">/objects." + spawn.Template);
    spawn.Shown->SetItem("level", spawn.Level);
    // This object's context menu shows the fleet's name, so the fleet's definition may have to be requested first.
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets();
        fleets && FleetTemplateManager::RequiresRequest(spawn.Template))
        fleets->TemplateManager().RequestFleetTemplate(
            spawn.Template, FleetTemplateManager::Loaded::Make<&MetaSpawnerController::OnTemplateLoaded>(this));
    Controller()->Timers().AddProcess(spawn.Shown->Get("timer"),
        std::max(0.0, spawn.Time - TimeManager::GetTimeSeconds()),
        Call::Make<&MetaSpawnerController::OnActivityTimerComplete>(this, spawn.Activity));
}

void MetaSpawnerController::OnActivityTimerComplete(std::string activity) {
    const auto come = std::ranges::find_if(
        mSpawns, [&](const Spawn& spawn) { return spawn.Shown && spawn.Activity == activity; });
    if (come == mSpawns.end()) return;
    mSpawns.erase(come);
    if (const auto next = std::ranges::find(mSpawns, activity, &Spawn::Activity); next != mSpawns.end()) Show(*next);
    std::vector<Ref<Context>> shown;  // in the order of the timetable, since the context menu shows the first entry
    for (const Spawn& spawn : mSpawns)
        if (spawn.Shown) shown.push_back(spawn.Shown);
    Node().Get<ContextList>("nextSpawn")->Replace(shown);
    UpdateSpawnQueue();
    TriggerContextMenuStateChange();
    OnSpawn.Raise();
}

float MetaSpawnerController::NextSpawnTime() const {
    return mSpawns.empty() ? -1
                           : static_cast<float>(std::max(0.0, mSpawns.front().Time - TimeManager::GetTimeSeconds()));
}

void MetaSpawnerController::UpdateSpawnQueue() {
    const int queued = static_cast<int>(mSpawns.size()), previous = std::exchange(mPreviousQueuedFleets, queued);
    if (queued == previous) return;
    if (queued == 0) {
        Node().SetItem("numToSpawn", 0);
        if (SpawnEndTime() <= 0) return EndSpawn();
        mSpawnerEndTimer.Run(New<ScheduledCall>(Call::Make<&MetaSpawnerController::EndSpawn>(this), SpawnEndTime()));
    } else if (previous == 0) {
        mSpawnerEndTimer.End();
        Write({{"numToSpawn", queued}, {"isSpawning", 1}});
        OnSpawnStart.Raise();
    }
}

void MetaSpawnerController::EndSpawn() {
    Node().SetItem("isSpawning", 0);
    OnSpawnEnd.Raise();
}

// ---- Asteroids and complexes ----

void PlanetAsteroidController::Init() {
    MetaSpawnerController::Init();
    Write({{"timer.rem", -1.f}, {"spawnlevel", "0"}, {"playerId", OWNER_NONE_STR}, {"lowRange", 0}, {"highRange", 0}});
}

void PlanetAsteroidController::ResponseOnConstAttr(LineSubject, int level, Text boost) {
    Node().SetPlainText("boost", boost);
    Level.Set(level);
}

void PlanetAsteroidController::ResponseOnVarAttr(LineSubject, Text player, Text spawnLevel, SkippedToken,
    std::optional<int> lowRange, std::optional<int> highRange) {
    Node().SetPlainText("spawnlevel", spawnLevel);
    if (lowRange && highRange) Write({{"lowRange", *lowRange}, {"highRange", *highRange}});
    SetPlayerId(player);
}

void PlanetComplexController::Init() {
    MetaSpawnerController::Init();
    Node().SetItem("timer.rem", -1.f);
}

}  // namespace qd
