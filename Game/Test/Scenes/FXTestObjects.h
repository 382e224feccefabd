// Ships, buildings and all that stands on maps, as the game's own views show them.
#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"

namespace qd {

class Visual;

// In a battle.
class FXTestShip : public FXTestComponent {
    DESCRIBED(FXTestShip, FXTestComponent)
public:
    FIELD(std::string, type);  // its definition, such as "HullA"; else
    FIELD(std::string, path);  // the folder of its look, such as "Ship/rebel_cruiser"
    FIELD(std::string, skin);
    FIELD(float, health) = 1;
    FIELD(float, shield) = 1;            // 0: none
    FIELD(std::string, shieldName);      // one of the global `ShieldTypes`, such as "mirror"
    FIELD(bool, screenEnabled) = false;  // it hides behind its phase screen
    FIELD(std::string, screenName);      // one of the `PhaseScreenTypes`, such as "phase_ember"
    FIELD(bool, isPlayerShip) = true;
    FIELD(bool, hasEnded) = false;  // it is lost
    DESCRIBED_END
    void Run(float dt) override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
private:
    void Tell() const;
    uint32_t mShip = 0;  // 0: none
    std::string mType;
    std::vector<std::string> mParts;
};

// Many of them in rows: a whole fleet, as it looks in a battle.
class FXTestShipSpawner : public FXTestComponent {
public:
    struct TestShipItem {
        DESCRIBED_RECORD(TestShipItem)
        FIELD(std::string, path);
        FIELD(std::string, skin);
        DESCRIBED_END
    };
    struct TestShipSet {
        DESCRIBED_RECORD(TestShipSet)
        FIELD(std::string, name);
        FIELD(bool, enabled) = false;
        FIELD(std::vector<TestShipItem>, shipItems);
        DESCRIBED_END
    };
    DESCRIBED(FXTestShipSpawner, FXTestComponent)
    FIELD(float, rotationSpeed) = 0;  // degrees a second
    FIELD(float, spacing) = 100;
    FIELD(std::vector<TestShipSet>, shipData);
    DESCRIBED_END
protected:
    void BeginLoading() override;
    void Cleanup() override;
private:
    void SpawnItem(const TestShipItem& item, const std::string& name, const Vector2& place);
};

// Whatever is made by a server's lines: buildings at a base, worlds, stars, gates and fleets on a map.
class FXTestObject : public FXTestComponent {
    DESCRIBED(FXTestObject, FXTestComponent)
public:
    FIELD(std::string, type);
    FIELD(std::vector<std::string>, lines);  // about it, with "ID" for its number: "i,ID,powered,1"
    FIELD(std::string, state);               // of its look; empty for that which the game gives it
    FIELD(bool, isSelected) = false;         // as if it had been tapped: buildings show their shield
    DESCRIBED_END
    void Run(float dt) override;
    Vector2 SeenAt() const override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
    virtual std::string Id() const;
    virtual std::string UsualLines() const { return {}; }  // before its own
    int mNumber = 0;                                       // its id; the next ones are those of its parts
private:
    Visual* Shown() const;  // null until it is there
};
// On the grid of a base: its place is that of a tile.
class FXTestModule : public FXTestObject {
    DESCRIBED(FXTestModule, FXTestObject)
public:
    FIELD(std::vector<std::string>, parts);  // in its slots: "DC_01:WEA_REB_MOD_PYR_01_01"
    FIELD(std::string, shieldName);          // one of the global `ShieldTypes`
    DESCRIBED_END
protected:
    std::string UsualLines() const override;
    void Cleanup() override;
};
// On a map.
class FXTestMetaObject : public FXTestObject {
    DESCRIBED(FXTestMetaObject, FXTestObject)
    DESCRIBED_END
protected:
    std::string Id() const override;
};

}  // namespace qd
