/*
 * Runs BattleSocketConnection against a scripted server and checks the states it reads, the events
 * it raises and the commands it sends. Battle holds the client's side: its event handlers write to
 * Told, and TakeFrames empties the queue of states. Nothing proceeds unless Connection->Update is
 * called, which RunUntil does in each frame. The tests first wait for "connected", then let the
 * server send frames made by StateFrame. The last test moves the states from the stream to
 * datagrams and back.
 */
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Comms/Combat/DatagramAssembler.h"
#include "Game/Doors/Session.h"
#include "QDProto/BattleCommands.h"
#include "Tests/Game/Comms/ScriptedServer.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/DatagramServer.h"
#include "Tests/Support/HttpsServer.h"
#include <random>

namespace qd {
namespace {

using comms::BattleState;
using comms::client::Command;

// Answers pings like a battle's server.
std::string AnswerPing(Stream& stream, const Command& command) {
    // Other commands are returned as text for the server to keep. A ping leaves none, so tests can
    // count the kept commands without regard to pings.
    if (!command.pingCommand) return ToText(command);
    BattleState pong;
    pong.pingResponse.Make().id = command.pingCommand->id;
    stream.Send(Framed(pong));
    return {};
}

// Builds one message for the stream: its length, then the state. `fill` runs after the frame
// number is set. Packed messages go through Pack first, so their length is that of the packed
// bytes.
std::string StateFrame(int frameNum, auto fill, Packing packing = Packing::PLAIN) {
    BattleState state;
    state.frameNum = frameNum;
    fill(state);
    if (packing == Packing::PLAIN) return Framed(state);
    std::string message, packed;
    EXPECT_TRUE(Encode(state, message));
    Pack(message, packed);
    std::string frame;
    // Writes the length as a varint, 7 bits at a time with the lowest first; the high bit says
    // that more follow. 300 becomes AC 02. The loop ends at the first rest below 128, so even a
    // length of 0 takes one byte.
    for (size_t length = packed.size();; length >>= 7) {
        frame += static_cast<char>(length < 0x80 ? length : (length & 0x7F) | 0x80);
        if (length < 0x80) return frame + packed;
    }
}

std::string StateFrame(int frameNum, Packing packing = Packing::PLAIN) {
    return StateFrame(frameNum, [](BattleState&) {}, packing);
}

// The client's side of a running battle.
struct Battle : ZelObject {
    explicit Battle(const std::vector<int>& ports)
        : Connection(New<BattleSocketConnection>(7, "localhost", "127.0.0.1", ports)) {
        Connection->OnConnected.Add<&Battle::OnConnected>(this);
        Connection->OnConnectionFailed.Add<&Battle::OnFailed>(this);
        Connection->OnBattleJoined.Add<&Battle::OnJoined>(this);
        Connection->OnCombatRejected.Add<&Battle::OnRejected>(this);
        Connection->OnBattleDisconnected.Add<&Battle::OnDisconnected>(this);
    }

    // Closes the connection while the object that its events point to still exists.
    ~Battle() override { Connection->Dispose(); }

    bool RunUntil(const std::function<bool()>& isDone) {
        // The comma makes Update run before the condition is checked, so the condition sees what
        // this frame has brought.
        return RunFramesUntil([&] { return Connection->Update(0), isDone(); });
    }

    // Told is never emptied, so an event that came earlier fulfils this at once.
    bool RunUntilTold(std::string_view what) {
        return RunUntil([&] { return Told.find(what) != Told.npos; });
    }

    // Takes states until the queue gives null. They are gone afterwards, so callers who wait for
    // several frames must collect the results.
    std::string TakeFrames() {
        std::string frames;
        while (const auto state = Connection->NextBattleState()) frames += std::to_string(state->frameNum) + " ";
        return frames;
    }

    void OnConnected() { Told += "connected "; }

    void OnFailed() { Told += "failed "; }

    void OnJoined() { Told += "joined "; }

    void OnRejected(uint32_t reason) { Told += "rejected" + std::to_string(reason) + " "; }

    void OnDisconnected(BattleSocketConnection&) { Told += "lost "; }

    Ref<BattleSocketConnection> Connection;
    std::string Told;
};

}  // namespace

// Depending on the protocol's version, each state begins with a flag or not. Broken messages come between good ones.
TEST(BattleSocketConnection, ReadsStatesFromPacketsOfAnySize) {
    constexpr auto FLAGGED = Packing::FLAGGED;
    const auto version = [](uint32_t version) { return [=](BattleState& state) { state.version = version; }; };
    // A message with a correct length but unreadable content. The literal is split because "abc"
    // are hex digits too and would become part of the escape.
    const std::string broken =
        "\x03"
        "abc";
    // State 2 sets version 3, so the states after it are flagged; state 5 sets version 0, and
    // state 6 is plain again. Three messages are broken, but at most two in a row, which the
    // connection must survive. In the next test, three in a row end it.
    const std::string stream = StateFrame(1) + broken + broken + StateFrame(2, version(3)) + StateFrame(3, FLAGGED)
        + StateFrame(
            4, [](BattleState& state) { state.battleLog = std::string(2000, 'x'); }, FLAGGED)
        + broken + StateFrame(5, version(0), FLAGGED) + StateFrame(6);
    // The fixed seed makes the pieces the same in each run, so a failure can be repeated.
    std::mt19937 random(3);
    // Sends everything in one piece, then single bytes, then pieces of 1 to 50 bytes.
    for (size_t longest : {stream.size(), size_t{1}, size_t{50}}) {
        ScriptedServer<Command> server(AnswerPing);
        auto battle = New<Battle>(server.Ports());
        ASSERT_TRUE(battle->RunUntilTold("connected"));
        for (std::string_view rest = stream; !rest.empty();) {
            const size_t count = std::min(rest.size(), longest == stream.size() ? longest : 1 + random() % longest);
            server.Send(rest.substr(0, count));
            rest.remove_prefix(count);
            // Now and then the client reads in between, so it also meets messages of which just a
            // part has arrived.
            if (random() % 8 == 0) battle->Connection->Update(0);
        }
        std::string frames;
        // Six states give six times a digit and a space, which is 12 characters.
        battle->RunUntil([&] { return frames += battle->TakeFrames(), frames.size() >= 12; });
        EXPECT_EQ(frames, "1 2 3 4 5 6 ") << "pieces of up to " << longest;
    }
}

TEST(BattleSocketConnection, ReportsTheServersAnswerToJoining) {
    // Such a state answers the request to join and isn't queued, so its frame number 0 is missing
    // from the expected frames.
    const auto answer = [](uint32_t state) {
        return StateFrame(0, [=](BattleState& s) { s.battleConnection.Make().connectionState = state; });
    };
    const std::string last = StateFrame(9, [](BattleState& state) { state.battleLog = "won"; });

    const struct {
        std::string_view Name;
        std::string Says, Told, Frames;
    } ROWS[] = {
        // clang-format off
        {"joined, and the last state closes the connection", answer(0) + StateFrame(8) + last, "connected joined lost ", "8 9 "},
        {"the battle isn't found", answer(1), "connected rejected1 lost ", ""},
        {"the battle is full", answer(2), "connected rejected2 lost ", ""},
        {"an error", answer(3), "connected rejected3 lost ", ""},
        {"an error that comes later", answer(0) + answer(3) + StateFrame(8), "connected joined lost ", "8 "},
        {"the server uses another protocol", "\x03" "abc" "\x03" "abc" "\x03" "abc" + StateFrame(1), "connected lost ", ""},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        CapturedLog log;
        ScriptedServer<Command> server(AnswerPing);
        auto battle = New<Battle>(server.Ports());
        ASSERT_TRUE(battle->RunUntilTold("connected")) << row.Name;
        server.Send(row.Says);
        // The server closes right after sending, yet the client must still handle what was sent
        // before. An error after joining counts as no rejection, and state 8 behind it is still
        // read.
        server.Close();
        EXPECT_TRUE(battle->RunUntilTold("lost")) << row.Name;
        // Another update would reveal a second "lost ".
        battle->Connection->Update(0);
        EXPECT_EQ(battle->Told, row.Told) << row.Name;
        EXPECT_EQ(battle->TakeFrames(), row.Frames) << row.Name;
    }
}

TEST(BattleSocketConnection, SendsCommands) {
    CapturedLog log;
    ScriptedServer<Command> server(AnswerPing);
    auto battle = New<Battle>(server.Ports());
    BattleSocketConnection& connection = *battle->Connection;
    // There is no connection yet, so the command fails with a log line instead of waiting; it
    // isn't among the kept commands either.
    connection.SetAIMode(1);
    EXPECT_NE(log.Lines().find("Unable to send command"), std::string::npos);
    ASSERT_TRUE(battle->RunUntilTold("connected"));

    using namespace BattleCommandExtentions;
    connection.ConnectToBattle("b1", "u1", true, "Ann", 1, 2);
    Command command;
    // ANY_DIRECTION leaves the direction out of the message, while the rotation below writes 0.5.
    AddMoveCommand(command, 5, 1, 2, ANY_DIRECTION, true);
    AddRotationCommand(command, 5, 0.5f, false);
    AddAttackCommand(command, 5, 6);
    AddPrimaryTargetCommand(command, 5, -1);
    AddCancelCommand(command, 5);
    AddAbilityCommand(command, 5, "slot", true);
    // With both flags set, the message gets syncSpeed and syncRotSpeed.
    connection.ShouldSyncGroupedUnits = connection.CurrentSelectionIsGroup = true;
    connection.SendCommand(command);
    connection.SendNextTutorialStep();
    connection.LeaveBattleCommand();
    // The four are connect, one message with all six unit commands, the tutorial step and leaving.
    ASSERT_TRUE(battle->RunUntil([&] { return server.Kept().size() == 4; }));
    std::string kept;
    for (const std::string& text : server.Kept()) kept += text + "\n";
    EXPECT_EQ(kept,
        R"({connect={userId=7, battleId="b1", battleUId="u1", isSpectator=True, playerName="Ann", clientVersion=14, aiMode=1, devicePlatform=2, enablePvEReplay=False, udp_mode=0, testBattleSide=2, mapId=0}}
{unitCommands={unit=5, move={strafe=True, x=1, y=2}}, unitCommands={unit=5, move={direction=0.5, strafe=False}}, unitCommands={unit=5, attack={target=6}}, unitCommands={unit=5, primaryTarget={target=-1}}, unitCommands={unit=5, cancelAction={}}, unitCommands={unit=5, ability={slotId="slot", active=True}}, syncSpeed=True, syncRotSpeed=True}
{tutorial={resumeScript={}}}
{leaveBattle={}}
)");
}

// The server offers to send states as datagrams (UDP). The client's first datagram is lost, and later some of the
// server's.
TEST(BattleSocketConnection, ReceivesStatesAsDatagrams) {
    ScriptedServer<Command> server(AnswerPing);
    DatagramServer datagrams;
    auto battle = New<Battle>(server.Ports());
    ASSERT_TRUE(battle->RunUntilTold("connected"));
    // The battle's id is needed later: the client names it again in its first datagram.
    battle->Connection->ConnectToBattle("b1", "", false, "Ann", 1, 0);
    server.Send(StateFrame(0, [&](BattleState& state) { state.udp.Make().testpacketsize = 900; }));
    // Version 3 makes the client expect flagged states, so the next one is sent that way.
    server.Send(StateFrame(1, [](BattleState& state) { state.version = 3; }));
    server.Send(StateFrame(
        1,
        [&](BattleState& state) {
            state.udp.Make().port = static_cast<uint32_t>(datagrams.Port());
            state.udp.Make().pingInterval = 200;
        },
        Packing::FLAGGED));

    // Waits for the client's next datagram.
    comms::client::UDPClientMessage message;
    // Moves the server's clock by 0.05 seconds per frame and runs the deadlines, so that repeated
    // requests and pings come due without real waiting. A datagram no longer than its header
    // doesn't count.
    const auto hear = [&] {
        std::string datagram;
        return battle->RunUntil([&] {
            if (datagram.size() > UDPHeader::SIZE) return true;
            server.Time.Advance(0.05);
            Network::RunDeadlines();
            return datagrams.Receive(datagram);
        }) && Decode(std::string_view(datagram).substr(UDPHeader::SIZE), message);
    };
    // The first request is taken and left unanswered, as if it had been lost.
    ASSERT_TRUE(hear());
    ASSERT_TRUE(hear()) << "the client must send its request again until the server answers";
    EXPECT_EQ(ToText(message), "{connect={userId=7, battleId=\"b1\"}}");

    const auto send = [&](int seqNum, int frameNum) {
        BattleState state;
        state.frameNum = frameNum;
        std::string bytes, datagram;
        ASSERT_TRUE(Encode(state, bytes));
        // Fragment 0 is marked as the last one too, so the whole state is in one datagram.
        UDPHeader{static_cast<uint16_t>(seqNum), 0, UDPHeader::LAST_FRAGMENT}.AppendTo(datagram);
        Pack(bytes, datagram);
        datagrams.Send(datagram);
    };
    // 3 comes twice, 4 never, and 5 after 6. The empty datagram that follows must not disturb the
    // connection.
    for (int i : {2, 3, 3, 6, 5}) send(i, i);
    datagrams.Send("");
    send(7, 7);
    std::string frames;
    EXPECT_TRUE(battle->RunUntil([&] { return frames += battle->TakeFrames(), frames.ends_with("7 "); })) << frames;
    EXPECT_TRUE(frames == "1 2 3 5 6 7 " || frames == "1 2 3 6 7 ")
        << frames << ": a late state counts only if it arrives within the same frame";

    // Skips other messages, such as repeated requests, until a ping comes or nothing more is
    // heard.
    while (hear() && !message.ping) {}
    // The step from 3 to 6 passes over 4 and 5, which gives skipped=2; the late 5 gives
    // outOfOrder=1.
    EXPECT_EQ(ToText(message), "{ping={pingNum=1, lastFrameNum=7, skipped=2, outOfOrder=1, maxUpdateDeltaTime=0}}");
    battle->Connection->DisposeUDPConnection();
    // Still flagged, because the version set before also holds after the datagrams have ended.
    server.Send(StateFrame(8, Packing::FLAGGED));
    EXPECT_TRUE(battle->RunUntil([&] { return battle->Connection->NumQueuedStates() == 1; }))
        << "without datagrams, states must still arrive by the stream";
    // The answer to the test packet size of 900 from the beginning went over the stream.
    EXPECT_EQ(server.Kept().back(), "{udpResponse={testpacket=900}}");
}

}  // namespace qd
