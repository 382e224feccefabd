#pragma once
#include "LocalServer/ClientConnection.h"
#include "LocalServer/Fights/Battles.h"
#include "Platform/Base/Clock.h"
#include "Platform/Net/Datagrams.h"
#include "Platform/Net/Network.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/BattleState.h"
#include "QDProto/Framing.h"

namespace qd::server {

// The connection of one client to a battle. The client first sends pings, then the secret text that allows its player
// to join the battle. From then on it learns what happens, and gives orders to its player's fleets. Used only on the
// network's thread.
class BattleSession : public ClientConnection, public BattleClient {
public:
    using ClientConnection::ClientConnection;
    ~BattleSession() override;
    bool IsKnown() const override { return mBattle != nullptr || mNextGalleryState.IsSet(); }

    // ---- For its battle ----

    void Send(const comms::BattleState& state) override;
    int Player() const override { return mPlayer; }
    bool IsWatching() const override { return mIsWatching; }
    void WriteWatcher(comms::SpectatorState& state, bool isHere) const override;
    void End() override;
private:
    static constexpr FrameLimits LIMITS{64 << 10, 64 << 10};
    // In a battle, more data than usual may wait, so a client that reads nothing for a while still gets the whole
    // battle later.
    size_t MostUnsent() const override { return mBattle ? Stream::MAX_WAITING : ClientConnection::MostUnsent(); }
    void Receive(std::string_view bytes) override;
    void Handle(const comms::client::Command& command);
    void Join(const comms::client::Connect& connect);
    // sends a prepared battle for developers, beginning with the message number `index`
    void ShowGallery(int player, int index);
    void SwitchAi(bool isOn);
    void NoteOrderGiven();
    const char* RunCommand(const comms::client::UnitCommand& command, float speed);
    void Log(std::string_view what) const;
    void OfferDatagrams(const comms::client::Connect& connect);
    void OnDatagram(std::string_view datagram);
    void SendDatagrams(std::string_view message);

    FrameReader mFrames{LIMITS};
    comms::client::Command mReceived;
    RunningBattle* mBattle = nullptr;
    int mPlayer = 0;
    std::string mName;
    bool mIsWatching = false;
    NetworkTimer mNextGalleryState;

    // Sends the news of the battle, after the first datagram from the client has arrived.
    Ref<DatagramSocket> mDatagrams;
    // the player's id that the client sent when it joined; its datagrams must contain the same id
    int mClaimedPlayer = 0;
    double mHeardAt = -1;  // when the client's last datagram arrived; -1: none yet
    uint16_t mSeqNum = 0;
};

}  // namespace qd::server
