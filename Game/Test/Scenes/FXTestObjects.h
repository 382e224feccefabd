// Components for developers' scenes. They show ships, buildings and objects of maps as the game's own views do.
#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"

namespace qd {

class Visual;

// One ship in a battle. Set either `type` or `path`.
class FXTestShip : public FXTestComponent {
    DESCRIBED(FXTestShip, FXTestComponent)
public:
    FIELD(std::string, type);  // id of the ship's definition, such as "HullA"
    FIELD(std::string, path);  // the folder of its look, such as "Ship/rebel_cruiser"
    FIELD(std::string, skin);
    FIELD(float, health) = 1;
    FIELD(float, shield) = 1;            // the strength of the ship's shield; 0: it has none
    FIELD(std::string, shieldName);      // one of the global `ShieldTypes`, such as "mirror"
    FIELD(bool, screenEnabled) = false;  // whether the ship's phase screen, a second shield, is on
    FIELD(std::string, screenName);      // one of the `PhaseScreenTypes`, such as "phase_ember"
    FIELD(bool, isPlayerShip) = true;
    FIELD(bool, hasEnded) = false;  // true: the ship was destroyed
    DESCRIBED_END
    void Run(float dt) override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
private:
    void UpdateStage() const;
    uint32_t mShip = 0;  // the ship's number in the battle, or 0
    std::string mType;
    std::vector<std::string> mParts;
};

// Many ships in rows, as in a large battle.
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

// Shows any other object as if a server had sent it: a building of a base, or a planet, star, gate or fleet on a map.
class FXTestObject : public FXTestComponent {
    DESCRIBED(FXTestObject, FXTestComponent)
public:
    FIELD(std::string, type);
    // Lines that a server could send about the object. "ID" in them stands for the object's id.
    FIELD(std::vector<std::string>, lines);
    FIELD(std::string, state);  // the name of a state of the object's look; empty: the state that the game chooses
    // whether the object looks as if the player had tapped it
    FIELD(bool, isSelected) = false;
    DESCRIBED_END
    void Run(float dt) override;
    Vector2 SeenAt() const override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
    virtual std::string Id() const;
    virtual std::string UsualLines() const { return {}; }  // the lines that are sent before `lines`
    int mNumber = 0;                                       // the object's id; the next numbers are the ids of its parts
private:
    Visual* Shown() const;
};
// A building on the grid of a base. The position of its scene object is in tiles.
class FXTestModule : public FXTestObject {
    DESCRIBED(FXTestModule, FXTestObject)
public:
    // Parts in the building's slots. Each text consists of the slot's id, a colon and the part's type.
    FIELD(std::vector<std::string>, parts);
    FIELD(std::string, shieldName);  // one of the global `ShieldTypes`
    DESCRIBED_END
protected:
    std::string UsualLines() const override;
    void Cleanup() override;
};
class FXTestMetaObject : public FXTestObject {
    DESCRIBED(FXTestMetaObject, FXTestObject)
    DESCRIBED_END
protected:
    std::string Id() const override;
};

}  // namespace qd
