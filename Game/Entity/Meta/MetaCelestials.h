// Worlds and stars on a sector's map.
#pragma once
#include "Game/Entity/Meta/MetaObject.h"

namespace qd {

class SectorPlanetController;

// A planet with the line along which it goes round its star.
class MetaPlanet : public MetaObject {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    void ClearControllerEvents() override;
    void UpdateController() override;
    std::string SecondLine() const override;
    std::string_view SoundOfChoice() const override { return "uiselectplanet"; }
    Stance GetStance() const override;
    MapLabel::Importance Importance() const override;
private:
    struct Orbit {
        Ref<GfxShape> Line;
        float Radius, Width, Range;
    };
    void OnPlanetOrbitSet();
    void OnVIPRankSet() { RefreshLabel(); }  // it comes with the owner's name
    WeakRef<SectorPlanetController> mPlanet;
    std::vector<Orbit> mOrbits;
};

// What hums: comets, and what others have left behind.
class MetaLandmark : public MetaObject {
protected:
    std::string_view Loop() const override { return "objectloop"; }
};

// A gate says where it leads, if that has a name.
class MetaGate : public MetaLandmark {
protected:
    std::string Name() const override;
};

// The sun of a sector needs no name. Its light falls on the plane of the orbits.
class MetaStar : public MetaLandmark {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    std::string Name() const override { return {}; }
private:
    Ref<GfxShape> mLight;
};

}  // namespace qd
