// Worlds, stars and what else lies on a map.
#pragma once
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Visual/RingDust.h"

namespace qd {

class SectorPlanetController;
class SectorRiftController;

// A planet with the line along which it goes round its star.
class MetaPlanet : public MetaObject {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    void UpdateController() override;
    std::string SecondLine() const override;
    std::string_view Sign() const override;
    std::string_view SoundOfChoice() const override { return "uiselectplanet"; }
    Stance GetStance() const override;
    MapLabel::Importance Importance() const override;
private:
    struct Orbit {
        Ref<GfxShape> Line;
        float Radius, Width, Range;
        uint8_t Alpha;
    };
    void OnPlanetOrbitSet();
    void OnVIPRankSet() { RefreshLabel(); }  // it comes with the owner's name
    WeakRef<SectorPlanetController> mPlanet;
    std::vector<Orbit> mOrbits;
};

// Loose ore or radium, where fleets dig.
class MetaField : public MetaObject {
protected:
    std::string SecondLine() const override { return "[/s.fleets_level]"; }
};

// What hums: comets, and what others have left behind. Some are there for a while only.
class MetaLandmark : public MetaObject {
public:
    void Render(const Vector2& place) override;
protected:
    std::string SecondLine() const override;
    std::string_view Loop() const override;
private:
    std::string mShownLine;
};

// Where fleets dock, heard when it comes and when it goes.
class MetaMarket : public MetaLandmark {
protected:
    void RegisterForControllerEvents() override;
    std::string SecondLine() const override;
    std::string_view Loop() const override { return IsScrapyard() ? "scrapyardmove" : "marketmove"; }
private:
    bool IsScrapyard() const;
    void OnCome() const;
    void OnGo() const;
    void Play(std::string_view bank) const;
};

// What fleets come through. It is open as long as any are awaited; closed, it is small and silent.
class MetaRift : public MetaObject {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    void UpdateController() override;
    std::string SecondLine() const override;
    float ScreenSize() const override;
private:
    void OnSpawnStart();
    void OnSpawn();
    void OnSpawnEnd();
    void Open(bool isAwaited);
    void Show(std::string_view effect, std::string_view bank) const;
    WeakRef<SectorRiftController> mRift;
    Ref<MapLoop> mHum;
    Vector2 mSeen{};
    float mOpen = 0;  // 0 to 1; it takes a moment
    double mLastSpawn = -100;
    bool mIsOpen = true, mIsAwaited = false;  // `mIsAwaited`: fleets are to come out of it
};

// A gate says where it leads, if that has a name.
class MetaGate : public MetaLandmark {
protected:
    std::string Name() const override;
    MapLabel::Importance Importance() const override { return MapLabel::WORLD; }
};

// The sun of a sector needs no name. Its light falls on the plane of the orbits.
class MetaStar : public MetaLandmark {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    std::string Name() const override { return {}; }
private:
    Ref<SceneObject> mLight;
    Ref<RingDust> mDust;
};

}  // namespace qd
