#pragma once
#include "Game/Controllers/Meta/LinearValue.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"

namespace qd {

// An object that circles a point in its sector, such as a planet. It has a position once the server has sent its orbit
// and an angle.
class SectorOrbitController : public MetaSpawnerController {
public:
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaSpawnerController::Dispatch(line); }
    Vector2 Pos() const override;
    bool IsMoving() const override { return mHasAngle && mAngle.Speed() != 0; }
    bool OrbitSet() const { return mOrbitSet; }
    const Vector2& OrbitPoint() const { return mOrbitPoint; }
    float OrbitRadius() const { return mOrbitRadius; }
    float OrbitAngle() const;  // degrees
    Event<> OnOrbitSet;
protected:
    virtual void ResponseOnInstanceOrbit(LineSubject, int x, int y, int radius, float degreesPerHour,
        std::optional<int> planet, std::optional<Text> look);
private:
    static const LineTable<SectorOrbitController> LINES;
    void ResponseOnInstanceAngle(LineSubject, float degrees);
    Vector2 mOrbitPoint{};
    float mOrbitRadius = 0;
    LinearValue mAngle;  // degrees
    bool mOrbitSet = false, mHasAngle = false;
};

class SectorRiftController : public SectorOrbitController {
protected:
    float SpawnEndTime() const override { return 10; }
};

// A planet on its sector's map.
class SectorPlanetController : public SectorOrbitController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || SectorOrbitController::Dispatch(line); }
    Text GetCurrentContextMenuState() const override;
    std::string PlayerName() const override { return Node().GetValueOrElse("ownerName", ""); }
    int PlanetId() const { return mPlanetId; }  // the id of the planet's map
    const std::string& PlanetVisual() const { return mPlanetVisual; }
    bool IsPlayerPlanet() const { return mIsPlayerPlanet; }
    Event<> OnVIPRankSet;
protected:
    void ResponseOnInstanceOrbit(LineSubject, int x, int y, int radius, float degreesPerHour, std::optional<int> planet,
        std::optional<Text> look) override;
private:
    static const LineTable<SectorPlanetController> LINES;
    void ResponseOnInstanceName(
        LineSubject, SkippedToken, Text owner, Text name, int level, int score, AllianceInfo alliance, Text vipRank);
    // The time at which fleets appear at a planet isn't shown.
    void ResponseOnSpawnTime(LineSubject, int /*time*/) {}
    int mPlanetId = -1;
    std::string mPlanetVisual;
    bool mIsPlayerPlanet = false;
};

}  // namespace qd
