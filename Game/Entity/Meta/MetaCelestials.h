#pragma once
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Visual/RingDust.h"

namespace qd {

class SectorPlanetController;
class SectorRiftController;

// A planet with its orbit, drawn as a line.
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
    std::string_view SelectionSound() const override { return "uiselectplanet"; }
    Stance GetStance() const override;
    MapLabel::Importance Importance() const override;
private:
    struct Orbit {
        Ref<GfxShape> Line;
        float Radius, Width, Range;
        uint8_t Alpha;
    };
    void OnPlanetOrbitSet();
    void OnVIPRankSet() { RefreshLabel(); }  // the server sends the owner's name together with the rank
    WeakRef<SectorPlanetController> mPlanet;
    std::vector<Orbit> mOrbits;
};

// A field of ore or radium, where fleets mine.
class MetaField : public MetaObject {
protected:
    std::string SecondLine() const override { return "[/s.fleets_level]"; }
};

// A place with a sound, such as a comet. Some only exist for a limited time, which their label shows.
class MetaLandmark : public MetaObject {
public:
    void Render(const Vector2& place) override;
protected:
    std::string SecondLine() const override;
    std::string_view Loop() const override;
private:
    std::string mShownLine;
};

// A market at which fleets dock, or a scrapyard. There are sounds for when it appears and disappears.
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

// A rift through which the game's own fleets enter or leave the map. While it is closed, it is small and makes no
// sound.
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
    Ref<MapSoundLoop> mHum;
    Vector2 mSeen{};
    float mOpen = 0;  // 0: closed, 1: open; it changes slowly
    double mLastSpawn = -100;
    bool mIsOpen = true, mIsAwaited = false;  // `mIsAwaited`: fleets will come out of the rift
};

// A gate is named after the place to which it leads, if that has a name.
class MetaGate : public MetaLandmark {
protected:
    std::string Name() const override;
    MapLabel::Importance Importance() const override { return MapLabel::WORLD; }
};

// A star. It has no name, and its light falls on the plane of the orbits.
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
