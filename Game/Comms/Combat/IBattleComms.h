#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "QDProto/Forward.h"
#include <string>

namespace qd {

// The connection by which players and spectators send commands to a battle's server. Main thread.
class IBattleComms {
public:
    virtual ~IBattleComms() = default;
    virtual bool IsConnected() const = 0;
    virtual bool IsTutorial() const = 0;
    virtual void SetIsTutorial(bool isTutorial) = 0;
    virtual std::string ConnectionDetails() const = 0;

    virtual void ConnectToBattle(std::string_view battleIndex, std::string_view battleUId, bool isSpectator,
        std::string_view playerName, uint32_t aiMode, int testBattleSide) = 0;
    virtual void ConnectToEncounter(std::string_view encounterId, uint32_t fleetId, std::string_view fleetEncounterId,
        std::string_view playerName, uint32_t aiMode) = 0;
    virtual void SendClientReadyCommand(int userId) = 0;
    virtual void SendNextTutorialStep() = 0;
    virtual void SendNextTutorialStepID(int id) = 0;
    // Sends a command. If the command is for ships, this function also sets whether they all fly at the same speed.
    virtual void SendCommand(comms::client::Command& command) = 0;
    virtual void SetAIMode(uint32_t mode) = 0;
    virtual void SetSpawnShipMode(uint32_t mode) = 0;

    virtual void Update(float dt) = 0;
    virtual void DisposeUDPConnection() = 0;
    virtual void DisconnectExpected() = 0;  // call this before the client closes the connection on purpose

    Event<> OnConnectionFailed;
    Event<> OnBattleJoined;
};

// The connection where there is no server, such as in a replay: it is always connected, and ignores all commands.
class NullBattleComms : public Disposable, public IBattleComms {
public:
    bool IsConnected() const override { return true; }
    bool IsTutorial() const override { return false; }
    void SetIsTutorial(bool) override {}
    std::string ConnectionDetails() const override { return {}; }
    void ConnectToBattle(std::string_view, std::string_view, bool, std::string_view, uint32_t, int) override {}
    void ConnectToEncounter(std::string_view, uint32_t, std::string_view, std::string_view, uint32_t) override {}
    void SendClientReadyCommand(int) override {}
    void SendNextTutorialStep() override {}
    void SendNextTutorialStepID(int) override {}
    void SendCommand(comms::client::Command&) override {}
    void SetAIMode(uint32_t) override {}
    void SetSpawnShipMode(uint32_t) override {}
    void Update(float) override {}
    void DisposeUDPConnection() override {}
    void DisconnectExpected() override {}
};

}  // namespace qd
