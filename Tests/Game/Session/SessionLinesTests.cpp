/*
 * Feeds lines of the server protocol into a GatewaySession and checks their effects on the data
 * tree, the maps and the listeners. Lines for the base go through BaseComms, and lines for a map
 * go through SectorComms with the id of the map. The fixture connects a session to a root view and
 * starts each test with a fresh tree. Some tests also check the captured log, since a broken line
 * must be reported without stopping the lines after it.
 */
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Session/GatewaySession.h"
#include "Game/Session/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Base64.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <set>

namespace qd {
namespace {

// The order of the members matters: View is built from Session and Definitions, so it must be
// declared after them.
struct SessionLinesTest : testing::Test {
    SessionLinesTest() {
        Context::Init();
        Session->SetRootView(*View, *Definitions);
    }

    // The view goes first, because it uses the comms of the session. The door is cleared since one
    // test sets it, and the last Init leaves no values in the tree for the next test.
    ~SessionLinesTest() override {
        View->Dispose();
        Session->Dispose();
        CommsEvents::IsDisconnecting.Clear();
        Context::Init();
    }

    void Hear(std::string_view line) { Session->BaseComms()->Dispatch(line); }

    static std::string At(std::string_view path) { return ToText(Context::Root().Item(path)); }

    World Scene;
    CapturedLog Log;
    Ref<GatewaySession> Session = New<GatewaySession>();
    Ref<GameState> Definitions = New<GameState>();
    Ref<RootView> View = New<RootView>(Session->BaseComms(), Definitions);
};

static bool IsEnding() { return true; }

}  // namespace

TEST_F(SessionLinesTest, WriteTheirValuesToTheDataTree) {
    // All rows write to the same tree. Lists use a double comma between entries, so "cgf,a:1,,b:2"
    // sets two flags. Line is a std::string because one row is put together at run time.
    const struct {
        std::string Line;
        const char* Path;
        std::string Value;
    } ROWS[] = {
        // the session doesn't know this message, so the base gets it
        {"s,7,name,Ada", "instances.base.7.name", "Ada"},
        {"sto,greeting," + ToBase64("Good day, [s0]"), "s.greeting", "Good day, [s0]"},
        {"cgf,a:1,,b:2", "gameflags.b", "2"},
        {"cgf,irsec_end_time:77", "gameflags.irsecEvent.endTime", "77"},
        {"ral,5:3,,9:1", "dialog.bookmarks.recentattackers", "instances.base.5,"},
        {"ral,5:3", "instances.base.5.attackCount", "3"},
        {"*", "platform.enableBrag", "0"},
        {"ft,90", "dialog.freeTimeSeconds", "90"},
        {"#,anything", "anything", ""},
    };

    for (const auto& row : ROWS) {
        Hear(row.Line);
        EXPECT_EQ(At(row.Path), row.Value) << row.Line;
    }
    EXPECT_EQ(Log.Reports(), "");
}

// A message that can't be read must be ignored, and the next one must be read.
TEST_F(SessionLinesTest, BrokenLinesAreIgnored) {
    const char* ROWS[] = {
        "i,7,hp,many",
        "i,7,hp",
        "sto,key,%",
        "cgf,a",
        "cgf,irsec_end_time:soon",
        "ral,5",
        "ft,",
        "dcc,1",
        "dcc,1,b",
        "cls",
        "abt",
        "v,0,lang",
    };
    Hear("s,7,name,Ada");
    // Holds the kinds that have already failed. The kind is the text before the first comma, or
    // the whole line if it has none, as with "cls". Of the two broken "i" lines, only the first
    // may be reported.
    std::set<std::string> codes;
    int count = 0;
    for (const char* line : ROWS) {
        Log.Clear();
        Hear(line);
        // Only the first broken message of each kind is reported.
        const bool isNew = codes.insert(std::string(line).substr(0, std::string_view(line).find(','))).second;
        EXPECT_EQ(Log.Reports().find("CRITICAL.Game.DispatchBase: Failed processing base message") != std::string::npos,
            isNew)
            << line;
        // A valid line follows each broken one. Its number grows each time, so a value left from
        // the round before can't hide that it was lost.
        Hear("i,1,count," + ToText(++count));
        EXPECT_EQ(At("instances.base.1.count"), ToText(count)) << line;
    }
    EXPECT_EQ(At("instances.base.7.name"), "Ada");
    Hear(" i,1,count,0");  // a message that begins with a space has no receiver
    CommsEvents::IsDisconnecting.SetFunction<&IsEnding>();
    Hear("i,1,count,0");
    // Neither of the two lines above may have set the count to 0, so it still has the value from
    // the last round.
    EXPECT_EQ(At("instances.base.1.count"), ToText(count)) << "messages must be ignored while the session ends";
}

namespace {
struct Player : ZelObject {
    // The text of the notice is at index 2 of the event, which is "first" for the line
    // "vp,1,2,|,7,first".
    void OnPast(Tokens, Tokens event, bool) { (Told += event[2]) += ' '; }

    void OnDenied(std::string_view id, std::string_view reason) { ((Told += id) += reason) += ' '; }

    std::string Take() { return std::exchange(Told, {}); }

    std::string Told;
};
}  // namespace

TEST_F(SessionLinesTest, PastNoticesWaitUntilTheBaseIsLoaded) {
    const auto player = New<Player>();
    doors::RootView::OnPersistentNotification.Add<&Player::OnPast>(player.Get());
    Hear("vp,1,2,|,7,first");
    // This line alone must not release the notices. They wait for OnControllerDataLoaded, then
    // arrive in their old order, and later ones are passed on directly.
    Hear("hs");
    Hear("vp,1,2,|,7,second");
    EXPECT_EQ(player->Take(), "");
    doors::Views::OnControllerDataLoaded.Raise();
    EXPECT_EQ(player->Take(), "first second ");
    Hear("vp,1,2,|,7,third");
    EXPECT_EQ(player->Take(), "third ");
}

TEST_F(SessionLinesTest, LinesOfAMapReachThatMap) {
    const Ref<MetaConnectionHandle> map = doors::Maps::Connect(100, MetaConnectionType::Spectator);
    // The middle line is broken on purpose. It must be reported, and the object in the line after
    // it must still reach the map.
    for (const char* line : {"s,1000", "s,wide", "t,7,Rock"}) Session->SectorComms()->Dispatch(line, 100);
    EXPECT_NE(map->Controller()->FindObj("7"), nullptr);
    EXPECT_NE(Log.Reports().find("CRITICAL.Game.DispatchMeta: Failed processing meta message"), std::string::npos);
    map->Dispose();
}

// The player opens a map while the server is sending it for a fleet. The client then receives the whole map again. The
// view may only show the second answer, since it replaces all objects of the first one.
TEST_F(SessionLinesTest, AMapIsCompleteOnlyAfterItsLastAnswer) {
    Ref<MetaConnectionHandle> fleet = doors::Maps::Connect(100, MetaConnectionType::Fleet),
                              view = doors::Maps::Connect(100, MetaConnectionType::Spectator);
    // Two connections to map 100 mean two full answers, each ending with "eof". After the first
    // one the view must still count as incomplete.
    for (const bool isLast : {false, true}) {
        for (const char* line : {"s,1000", "t,7,Rock", "eof"}) Session->SectorComms()->Dispatch(line, 100);
        EXPECT_EQ(view->Controller()->InitialDataLoaded(), isLast);
    }
    SafeDispose(fleet), SafeDispose(view);
}

TEST_F(SessionLinesTest, RefusalsReachWaitingDialogs) {
    const auto player = New<Player>();
    doors::RootView::OnActionDenied.Add<&Player::OnDenied>(player.Get());
    Hear("v,12,ad,busy");
    Hear("v,13,ad,stkc,Shield");
    // The listener gets the id and the reason. The extra word "Shield" is not part of the reason.
    EXPECT_EQ(player->Take(), "12busy 13stkc ");
}

TEST_F(SessionLinesTest, ABTestGroupsAreSetOnlyOnce) {
    struct Listener : ZelObject {
        void OnTestGroups() { ++Count; }

        int Count = 0;
    };

    const auto listener = New<Listener>();
    Session->OnTestGroups.Add<&Listener::OnTestGroups>(listener.Get());
    EXPECT_EQ(Session->Lines()->GetABTestConfig("shop"), "default");
    Hear("abt,,shop:blue;;music:loud");
    EXPECT_EQ(Session->Lines()->GetABTestConfig("shop"), "blue");
    EXPECT_EQ(At("config.ab.music"), "loud");
    // The second line comes too late: the group stays "blue", and the listener has been called
    // only once.
    Hear("abt,,shop:red");
    EXPECT_EQ(Session->Lines()->GetABTestConfig("shop"), "blue");
    EXPECT_EQ(listener->Count, 1);
}

TEST_F(SessionLinesTest, ChangeLootTables) {
    Context::Root().Get("objects.Ore");
    const Ref<ContextList> items = Context::Root().Get<ContextList>("lootTables.Chest.items");
    // The number after "v" says whom the change is for. With 12 the list must stay empty, while
    // the same line with -1 fills it.
    Hear("v,12,lto,Chest,Replace,3,Ore:1:0:9,");  // only for the object 12
    EXPECT_EQ(items->ListCount(), 0);
    Hear("v,-1,lto,Chest,Replace,3,Ore:1:0:9,");
    // A table that the test hasn't prepared must not disturb the change to Chest. The 9 at the end
    // of "Ore:1:0:9" becomes maxVersion.
    Hear("v,-1,lto,Nowhere,Replace,3,Ore:1:0:9,");
    EXPECT_EQ(At("lootTables.Chest.items.0.maxVersion"), "9") << Log.Reports();
}

}  // namespace qd
