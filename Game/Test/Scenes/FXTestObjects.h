// Ships, buildings and all that stands on maps, as the game's own views show them.
#pragma once
#include "Game/Test/Scenes/FXTestComponent.h"

namespace qd {

class Visual;

// In a battle.
class FXTestShip : public FXTestComponent {
    DESCRIBED(FXTestShip, FXTestComponent)
public:
    FIELD(std::string, type);                           // its definition, such as "HullA"; else
    FIELD(std::string, path);                           // the folder of its look, such as "Ship/rebel_cruiser"
    FIELD(float, health) = 1;
    FIELD(float, shield) = 1;                           // 0: none
    FIELD(bool, screenEnabled) = false;                 // the phase screen
    FIELD(bool, isPlayerShip) = true;
    FIELD(bool, hasEnded) = false;                      // it is lost
    DESCRIBED_END
    void Run(float dt) override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
private:
    void Tell() const;
    uint32_t mShip = 0;                                 // 0: none
};

// Whatever is made by a server's lines: buildings at a base, worlds, stars, gates and fleets on a map.
class FXTestObject : public FXTestComponent {
    DESCRIBED(FXTestObject, FXTestComponent)
public:
    FIELD(std::string, type);
    FIELD(std::vector<std::string>, lines);             // about it, with "ID" for its number: "i,ID,powered,1"
    FIELD(std::string, state);                          // of its look; empty for that which the game gives it
    DESCRIBED_END
    void Run(float dt) override;
    Vector2 SeenAt() const override;
protected:
    void BeginLoading() override;
    Loaded HasLoaded() override;
    void Cleanup() override;
    virtual std::string Id() const;
    virtual std::string UsualLines() const { return {}; }       // before its own
private:
    Visual* Shown() const;                              // null until it is there
    int mNumber = 0;
};
// On the grid of a base: its place is that of a tile.
class FXTestModule : public FXTestObject {
    DESCRIBED(FXTestModule, FXTestObject)
    DESCRIBED_END
protected:
    std::string UsualLines() const override;
};
// On a map.
class FXTestMetaObject : public FXTestObject {
    DESCRIBED(FXTestMetaObject, FXTestObject)
    DESCRIBED_END
protected:
    std::string Id() const override;
};

}  // namespace qd
