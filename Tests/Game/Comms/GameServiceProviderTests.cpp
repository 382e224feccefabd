/*
 * Tests the game's channels to its server against a scripted gateway that runs within the test.
 * The tests that need a server sign a client in, let one side say something, run frames until it
 * has arrived and compare the recorded text with the expected one. Because a listener appends to a
 * single string, this covers the order of messages as well as their content. One test feeds a
 * connection directly instead, to count allocations.
 */
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Platform/Base/Base64.h"
#include "Tests/Game/Comms/Messengers.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

// Keeps lost connections and broadcasts as lines of text. A loss is written with its code first,
// as in "dc GameServiceProvider: Not Connected".
struct Listener : ZelObject {
    Listener() { CommsEvents::OnCommsDisconnection.Add<&Listener::OnLoss>(this); }

    void OnLoss(std::string_view message, std::string_view code) { ((((Heard += code) += ' ') += message) += '\n'); }

    void OnBroadcast(int type, std::string_view text) {
        (Heard += std::to_string(type) + " " + std::string(text)) += '\n';
    }

    std::string Heard;
};

}  // namespace

// Tests three channels that share one connection, in both directions.
TEST(GameServiceProvider, PassesEachMessageToItsConnection) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    auto messenger = New<Messenger>();
    auto base = New<BaseGatewayConnection>(*session->Provider);
    auto sector = New<SectorGatewayConnection>(*session->Provider);
    auto social = New<PelorixGatewayConnection>(*session->Provider);
    messenger->ListenTo(*base);
    messenger->ListenTo(*sector);
    messenger->ListenTo(*social);
    ASSERT_TRUE(session->Enter());
    // The answer arrives as a line with the single token "*", and the sector channel gets it with
    // the map id -1.
    EXPECT_EQ(std::exchange(messenger->Heard, {}), "base *\nmap -1 *\n")
        << "all connections must receive the answer to the sign-in";
    EXPECT_EQ(session->Provider->UserId(), "77");

    CapturedLog log;
    const auto sayMap = [&](int mapId, std::string_view text) {
        proto::OBSectorResponse message;
        message.mapId = mapId;
        message.msg = text;
        gateway.Say(proto::OBActions::OB_SECTOR_RESPONSE, message);
    };
    const auto saySocial = [&](std::string_view text) {
        proto::OBPelorixResponse message;
        message.msg = text;
        gateway.Say(proto::OBActions::OB_PELORIX_RESPONSE, message);
    };
    // Lines may end in \r\n, empty lines are dropped, and a line with one space is kept. The text
    // k hasn't been defined yet, so ~k arrives as a null token, shown as (none).
    gateway.SayBase("a,b\r\n\r\n \nx,~k\nx,~k");
    // A~k passes on "A" and defines k, so a later ~k reads as "A", even on the next line. In
    // ~j,v~j the reference comes before its definition and stays null. A token with two tildes is
    // left unchanged, and ,a,, has four tokens, three of them empty but not null.
    gateway.SayBase("A~k,~k\n~k\n~j,v~j\na~b~c\n,a,,");
    // Base text can carry social messages, too: after a known prefix, the rest goes to the social
    // handler unsplit. "conv clientele" lacks the space that ends the prefix, so it stays a base
    // line.
    gateway.SayBase("conv client hi, you\nfriend client a,b\nconv clientele");
    // Sector lines are split at commas but don't use the defined texts, so ~k arrives as written.
    sayMap(9, "a,b\nc~k,~k");
    for (const char* text : {"chat client hello", "chat clienthello", "bproxy client p", "alli client a b",
             "conv client c", "friend client f", "gi notif 12,1", "gi resp throw", "gi resp x"})
        saySocial(text);
    // This is the last message sent, so all the others have been handled by then. It also shows
    // that a throwing handler doesn't stop later messages.
    EXPECT_TRUE(session->RunUntil([&] { return messenger->Heard.ends_with("info x\n"); }));
    EXPECT_EQ(messenger->Heard,
        "base a|b\nbase  \nbase x|(none)\nbase x|(none)\n"
        "base A|A\nbase A\nbase (none)|v\nbase a~b~c\nbase |a||\n"
        "conversation hi, you\nfriends a,b\nbase conv clientele\n"
        "map 9 a|b\nmap 9 c~k|~k\n"
        "chat hello\nproxy p\nalliance a b\nconversation c\nfriends f\nonline 12,1\ninfo x\n");
    EXPECT_EQ(log.Reports().find("stringTable"), log.Reports().rfind("stringTable"))
        << "the fault must be reported only once";
    EXPECT_NE(log.Lines().find("Invalid pelorix message: chat clienthello"), std::string::npos) << log.Lines();
    EXPECT_NE(log.Reports().find("CRITICAL.Game.DispatchPelorix"), std::string::npos) << log.Reports();

    base->Dispose();
    gateway.SayBase("late");
    base->Ping();
    EXPECT_EQ(base->PingRepeating(300), GameServiceProvider::NOT_REPEATED);
    EXPECT_EQ(session->TakeSaidText(), "");
    EXPECT_NE(log.Lines().find("Comms have been disposed"), std::string::npos);
    EXPECT_TRUE(messenger->Heard.ends_with("info x\n"));
}

namespace {
struct Counter : ZelObject {
    void OnLine(Tokens line) { Count += line.size(); }

    size_t Count = 0;
};
}  // namespace

TEST(GameGatewayConnection, ReadsLinesWithoutAllocatingMemory) {
    auto provider = New<GameServiceProvider>();
    auto counter = New<Counter>();
    auto base = New<BaseGatewayConnection>(*provider);
    base->OnLine.Set<&Counter::OnLine>(counter.Get());
    const std::string lines = "v,12,health,100~h\nv,13,health,~h\nv,14,name,a name that is longer than most of them\n";
    // This first call defines h and lets buffers grow, so the calls counted below can reuse what
    // it has set up.
    base->OnResponse(lines, -1);
    // without the first line, which contains a new text and so needs memory
    const std::string later = lines.substr(lines.find('\n') + 1);
    const size_t before = CountAllocations();
    for (int i = 0; i < 100; ++i) base->OnResponse(later, -1);
    EXPECT_EQ(CountAllocations(), before);
    // Three lines of four tokens at first, then 100 calls with two such lines: 12 + 800 = 812.
    EXPECT_EQ(counter->Count, 12u + 100 * 8);
}

TEST(GameServiceProvider, ReportsALostConnectionOnce) {
    auto listener = New<Listener>();
    auto nowhere = New<GameServiceProvider>();
    for (int i = 0; i < 3; ++i) nowhere->SendBaseMessage("ping");
    EXPECT_EQ(std::exchange(listener->Heard, {}), "dc GameServiceProvider: Not Connected\n");
    EXPECT_EQ(nowhere->SendPingRepeating(25), GameServiceProvider::NOT_REPEATED);
    // Heard was emptied above, so a further report from these calls would show up in the
    // comparison after the refused sign-in.
    nowhere->SendSamplePing();
    nowhere->SendDisconnectToGateway();

    ScriptedGateway gateway(false);
    auto session = New<SignedIn>(gateway);
    auto messenger = New<Messenger>();
    auto base = New<BaseGatewayConnection>(*session->Provider);
    messenger->ListenTo(*base);
    ASSERT_TRUE(session->Enter());
    EXPECT_EQ(messenger->Heard, "base *\n") << "a refused sign-in must be passed on, too";
    // The gateway sends the player id 77 even when it refuses, but the provider must not take it
    // over.
    EXPECT_EQ(session->Provider->UserId(), "");
    EXPECT_FALSE(session->Provider->SendPing());
    EXPECT_EQ(base->PingRepeating(300), GameServiceProvider::NOT_REPEATED);
    EXPECT_EQ(listener->Heard, "dc GameServiceProvider: Not Authenticated\n");
    gateway.Close();
    session->RunUntil([&] { return !session->Provider->IsConnected(); });
    base->Ping();
    session->Provider->Update();
    // the end of the connection was reported, too
    EXPECT_EQ(std::ranges::count(listener->Heard, '\n'), 2) << listener->Heard;
}

// Tries three sources of the text in order of preference. The translation for en_US wins over the
// one for de_DE and the plain text; without translations the plain text is shown; and if that is
// empty, a translation for another language is used.
TEST(GameServiceProvider, ShowsBroadcastsInThePlayersLanguage) {
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    auto listener = New<Listener>();
    session->Provider->OnBroadcastMessage.Add<&Listener::OnBroadcast>(listener.Get());
    proto::OBPlayerBroadcastMessage message;
    message.type = 3;
    message.text = "plain";
    for (const char* language : {"de_DE", "en_US"}) {
        auto& own = message.localisation.Add();
        own.lang = language;
        own.text = std::string("in ") + language;
    }
    gateway.Say(proto::OBActions::OB_PLAYER_BROADCAST_MESSAGE, message);
    message.localisation.Clear();
    gateway.Say(proto::OBActions::OB_PLAYER_BROADCAST_MESSAGE, message);
    auto& foreign = message.localisation.Add();
    foreign.lang = "fr_FR", foreign.text = "autre";
    message.text = "";
    gateway.Say(proto::OBActions::OB_PLAYER_BROADCAST_MESSAGE, message);
    session->RunUntil([&] { return listener->Heard.ends_with("autre\n"); });
    EXPECT_EQ(listener->Heard, "3 in en_US\n3 plain\n3 autre\n");
}

namespace {
std::string CredentialOf(proto::AuthPlatform platform) {
    return platform == proto::AuthPlatform::aso ? "SECRET-TOKEN" : "";
}
}  // namespace

TEST(GameServiceProvider, KeepsSecretsOutOfTheLog) {
    // Capturing starts before the sign-in, whose own credential is "SECRET", so the search below
    // covers that as well.
    CapturedLog log;
    ScriptedGateway gateway;
    auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    auto base = New<BaseGatewayConnection>(*session->Provider);
    Config::Inst().SetChatLanguage("en_US");
    doors::Accounts::AuthDataOf.SetFunction<&CredentialOf>();
    base->DeleteAccount("bye");
    // The function is shared by the whole program, so it must not stay set for later tests.
    doors::Accounts::AuthDataOf.Clear();
    base->SendPrivateConversationMessage("42", "7", "Ann", "a1", "TAG", "whisper", "de_DE");

    const std::vector<std::string> said = session->TakeSaid();
    ASSERT_EQ(said.size(), 2u);
    std::string payload;
    ASSERT_TRUE(said[0].starts_with("delacc ") && FromBase64(std::string_view(said[0]).substr(7), payload)) << said[0];
    EXPECT_EQ(payload, R"({"userID":"","banMessage":"bye","appleSessionToken":"SECRET-TOKEN"})");
    EXPECT_EQ(said[1], "conv base 42 send 7:Ann:a1:_:0 " + ToBase64("de_DE:whisper") + " en_US");
    // The encoded payload is searched for, too, since Base64 is easily turned back into the token.
    for (std::string_view secret :
        {std::string_view("SECRET"), std::string_view(said[0]).substr(7), std::string_view("whisper")})
        EXPECT_EQ(log.Lines().find(secret), std::string::npos) << log.Lines();
}

}  // namespace qd
