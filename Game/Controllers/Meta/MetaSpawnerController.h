#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

// An object on a map where fleets that belong to no player appear at certain times. Dialogs can show these values of
// the object:
// - "nextSpawn": the next fleet of each activity, with the time until it appears
// - "isSpawning": 1 until `OnSpawnEnd`, then 0
// - "numToSpawn": how many fleets were planned when `OnSpawnStart` was raised
class MetaSpawnerController : public MetaObjectController {
public:
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    float NextSpawnTime() const;  // seconds until the next fleet appears; -1: there will be none
    Event<> OnSpawnStart, OnSpawn, OnSpawnEnd;
protected:
    // seconds between the last fleet and `OnSpawnEnd`
    virtual float SpawnEndTime() const { return 0; }
private:
    static const LineTable<MetaSpawnerController> LINES;
    struct Spawn {
        std::string Activity, Template;
        int Level = 0;
        double Time = 0;  // when the fleet appears, in seconds of `TimeManager`
        // The fleet's entry in "nextSpawn". That list only has the next fleet of each activity, so this is null for
        // later ones.
        Ref<Context> Shown = nullptr;
    };
    void ResponseOnActivity(LineSubject, Text timetable);
    void Show(Spawn& spawn);
    void OnTemplateLoaded(Text /*name*/) { TriggerContextMenuStateChange(); }
    void OnActivityTimerComplete(std::string activity);
    std::vector<Spawn> ClearActivities();
    void UpdateSpawnQueue();
    void EndSpawn();
    std::vector<Spawn> mSpawns;
    Countdown mSpawnerEndTimer{*this};
    int mPreviousQueuedFleets = 0;
};

// A field of ore or radium, where fleets dig.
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

// A place where fleets appear for some time.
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
