#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

// An object on a map from which fleets of the game come, by a timetable. "nextSpawn" has the next fleet of each
// activity: "activityId", "activityType", "fleetTemplate", "level" and "timer.rem"; "isSpawning" is 1 as long as any
// are awaited, and "numToSpawn" how many there were at first.
class MetaSpawnerController : public MetaObjectController {
public:
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    float NextSpawnTime() const;  // seconds until the next fleet comes; -1 without one
    Event<> OnSpawnStart, OnSpawn, OnSpawnEnd;
protected:
    virtual float SpawnEndTime() const { return 0; }  // how many seconds it stays open after the last fleet
private:
    static const LineTable<MetaSpawnerController> LINES;
    struct Spawn {
        std::string Activity, Template;
        int Level = 0;
        double Time = 0;  // when it comes, by the clock of the frames
        // Its entry in "nextSpawn"; empty while an earlier one of its activity is there.
        Ref<Context> Shown = nullptr;
    };
    void ResponseOnActivity(LineSubject, Text timetable);
    void Show(Spawn& spawn);
    void OnTemplateLoaded(Text /*name*/) { TriggerContextMenuStateChange(); }
    void OnActivityTimerComplete(std::string activity);
    std::vector<Spawn> ClearActivities();
    void UpdateSpawnQueue();
    void EndSpawn();
    std::vector<Spawn> mSpawns;  // those that are still to come
    Countdown mSpawnerEndTimer{*this};
    int mPreviousQueuedFleets = 0;
};

class PlanetAsteroidController : public MetaSpawnerController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaSpawnerController::Dispatch(line); }
    float RemainingTime() const override {
        return NextSpawnTime() >= 0 ? NextSpawnTime() : MetaSpawnerController::RemainingTime();
    }
private:
    static const LineTable<PlanetAsteroidController> LINES;
    void ResponseOnConstAttr(LineSubject, int level, Text boost);
    void ResponseOnVarAttr(LineSubject, Text player, Text spawnLevel, SkippedToken, std::optional<int> lowRange,
        std::optional<int> highRange);
};

class PlanetComplexController : public MetaSpawnerController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaSpawnerController::Dispatch(line); }
private:
    static const LineTable<PlanetComplexController> LINES;
    void ResponseOnVarAttr(LineSubject, std::optional<float> time) {
        if (time) SetTimer(*time / 1000);
    }
};

}  // namespace qd
