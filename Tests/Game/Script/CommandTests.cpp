/*
 * Sends the script manager text lines as a server would and checks what comes back through
 * IScriptComms. A script is opened with "nsc", given commands with "crs", moved on with Update and
 * closed with "rasc". The answers gather in an Answers object, which has to be emptied between two
 * cases. The managers are singletons that outlive a test, so each test disposes of its GameScripts
 * at the end.
 */
#include "Game/Script/GameScripts.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Widgets/Button.h"
#include "Tests/Game/Controllers/PlayerFleetsTest.h"
#include "Tests/Support/DialogStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// Stands in for the server. Both kinds of answer add their id to Ids, so a command that answers
// twice leaves two entries, while Data keeps only the last value.
struct Answers : ZelObject, IScriptComms {
    void SkipTutorial() override { ++Skips; }

    void ResumeScript(std::string_view, std::string_view responseId) override { Ids.emplace_back(responseId); }

    void ReturnScriptVariable(std::string_view, std::string_view responseId, std::string_view data) override {
        Ids.emplace_back(responseId);
        Data = data;
    }

    void SendClientScriptVersion(std::string_view, int) override {}

    std::vector<std::string> Ids;
    std::string Data;
    int Skips = 0;
};

int HomeOfScriptTest() { return 100; }

// Returns a valid value for a script's parameter of this type.
std::string_view GoodArgument(std::string_view type) {
    if (type == "bool") return "true";
    // This value contains a comma, so Split cuts it into two tokens. The backtick in front of an
    // argument shows where it begins.
    if (type.find("vec") != type.npos || type.find("Vector2") != type.npos) return "3,4";
    if (type == "Color32") return "FF8000";
    return "1";
}

}  // namespace

// Runs each command of scripts in an empty scene: with valid arguments, then with each one missing, broken or empty.
// The server must get exactly one answer if it waits for one. If the command waits for the player, it must end after a
// time.
TEST(ScriptCommands, AreAnsweredOnceEvenWithBrokenArguments) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    EntityManager::Inst().Init();
    const auto comms = New<Answers>();
    const auto scripts = New<GameScripts>(*comms);
    ScriptManager& manager = ScriptManager::Inst();
    int count = 0;
    for (const std::string_view library : {"core", "common", "base", "combat", "meta"}) {
        // This instance only serves to list the commands of the library. They are copied, because
        // the parts are gone after the inner loop. The commands themselves run in script 7.
        const auto any = New<ScriptInstance>("any", *comms);
        std::vector<ScriptCommand> commands;
        for (const auto& part : manager.GetNewLibrary(library, *any))
            commands.insert(commands.end(), part->GetCommands().begin(), part->GetCommands().end());
        for (const ScriptCommand& command : commands) {
            // The first row holds only valid arguments, and each parameter adds four more: one cut
            // off before it and three with a broken value. A command with two parameters thus gets
            // 1 + 2 * 4 = 9 rows.
            std::vector<std::vector<std::string_view>> rows(1);
            for (const std::string_view type : command.Parameters) rows[0].push_back(GoodArgument(type));
            for (size_t i = 0; i < command.Parameters.size(); ++i) {
                rows.emplace_back(rows[0].begin(), rows[0].begin() + static_cast<std::ptrdiff_t>(i));
                for (const std::string_view broken : {"", "one,two:three", "-99999999999"})
                    (rows.emplace_back(rows[0]))[i] = broken;
            }
            for (const auto& row : rows) {
                // The id is new for each row, so a late answer to an earlier row can't pass for
                // the answer to this one.
                const std::string id = ToText(++count);
                std::string line = "crs,7," + id + ",test,1," + std::string(command.Name);
                for (const std::string_view argument : row) line += ",`" + std::string(argument);
                SCOPED_TRACE(line);
                const std::string load = "crs,7,-1,test,0,loadLibrary,`" + std::string(library),
                                  limit = "crs,7,-1,test,0,setNextCallTimeout,`1";
                // The order matters: the script must exist before it loads the library, and the
                // timeout applies to the next call, so it comes directly before the tested line.
                for (const std::string& said : {std::string("nsc,7"), load, limit, line})
                    EXPECT_TRUE(manager.Dispatch(Split(said, ',')));
                // Three updates of 0.6 make 1.8, which is more than the timeout of 1, so a command
                // that waits for the player has run out by then.
                for (int frame = 0; frame < 3; ++frame) {
                    stage.Frames(1);
                    manager.Update(0.6f);
                }
                // A command that answers only on failure may stay silent, but if it does answer,
                // the same rule of exactly one answer holds.
                const bool mayBeSilent = command.Answers == ScriptCommand::Answer::ON_FAILURE && comms->Ids.empty();
                EXPECT_EQ(comms->Ids,
                    command.Answers == ScriptCommand::Answer::NEVER || mayBeSilent ? std::vector<std::string>()
                                                                                   : std::vector{id});
                // The list is emptied before the script is closed. An answer that is sent during
                // the closing stays in it and makes the next row fail.
                comms->Ids.clear();
                manager.Dispatch(Split("rasc,7", ','));
                manager.Update(0.1f);
            }
        }
    }
    // Without this check the test would pass even if the libraries had returned no commands.
    EXPECT_GT(count, 300);
    EXPECT_TRUE(UIManager::Inst().UIRoot()->IsActive());
    scripts->Dispose();
    EntityManager::Inst().DeInit();
}

// The player taps "a", "b" or "c" inside of the object "shop", and the server must be told which one. The object may
// appear late, and a tap on a child counts, too.
TEST(ScriptCommands, ReportWhichObjectThePlayerTaps) {
    // The places are 200 apart and the parts are 100 wide, so a tap can hit only one of them.
    static constexpr Vector2 PLACES[] = {{-200, 0}, {0, 0}, {200, 0}};

    // Tapped is an index into PLACES, or -1 for a tap beside the shop. Answer is the position of
    // the tapped object in the list that the command names, so "shop.c" gives "2".
    const struct {
        std::string_view Name;
        void (*Prepare)(SceneObject& part);
        int Tapped;
        std::string_view Answer;
    } ROWS[] = {
        {"a button", [](SceneObject& part) { part.Add<Button>(); }, 2, "2"},
        {"a picture without a button", [](SceneObject&) {}, 0, "0"},
        {"an object that contains a button",
            [](SceneObject& part) {
                // The inner button has no script id of its own. A tap on it must be reported as a
                // tap on the part around it.
                SceneObject& inner = *New<SceneObject>("Inner", &part);
                inner.Add<Widget>().Resize({50, 50}), inner.Add<HitArea>(), inner.Add<Button>();
            },
            1, "1"},
        {"nothing", [](SceneObject& part) { part.Add<Button>(); }, -1, ""},
    };

    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    EntityManager::Inst().Init();
    const auto comms = New<Answers>();
    const auto scripts = New<GameScripts>(*comms);
    ScriptManager& manager = ScriptManager::Inst();
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        comms->Data.clear();
        SceneObject& shop = stage.Stage.Add("Shop", {}, {900, 200});
        shop.Add<Panel>();
        shop.Add<ScriptIDRoot>().SetRootName("shop");
        manager.Dispatch(Split("nsc,7", ','));
        // The command is sent while the shop is still empty, so the script has to find the three
        // parts later.
        manager.Dispatch(Split("crs,7,r,test,1,reqClientInt,`inputOn,`-1,`shop.a,shop.b,shop.c", ','));
        for (int i = 0; i < 3; ++i) {
            SceneObject& part = stage.Stage.Add("Part", PLACES[i], {100, 100}, &shop);
            row.Prepare(part);
            if (!part.Get<HitArea>() && part.Get<Button>()) part.Add<HitArea>();
            SetScriptId(part, std::string(1, static_cast<char>('a' + i)));
        }
        manager.Update(0.1f);
        stage.Frames(2);
        // The shop is only 200 high, so a tap at a height of 300 misses it.
        stage.Stage.Tap(row.Tapped < 0 ? Vector2(0, 300) : PLACES[row.Tapped]);
        stage.Frames(1);
        manager.Update(0.1f);
        EXPECT_EQ(comms->Data, row.Answer);
        manager.Dispatch(Split("rasc,7", ','));
        shop.DestroyNow();
    }
    scripts->Dispose();
    EntityManager::Inst().DeInit();
}

struct ScriptFleetsTest : PlayerFleetsTest {};

// A script asks which of the player's fleets is away. It must get the last fleet near home, or the fleet that has
// fought last.
TEST_F(ScriptFleetsTest, AScriptLearnsWhichFleetIsAway) {
    // Makes map 100 the home sector, which is where both fleets go below. The door is global, so
    // it is cleared at the end.
    doors::Maps::HomeSector.SetFunction<&HomeOfScriptTest>();
    const auto comms = New<Answers>();
    const auto scripts = New<GameScripts>(*comms);
    // Each question uses a fresh script, and the exchange empties Data, so an old answer can't be
    // taken for a new one.
    const auto ask = [&] {
        ScriptManager::Inst().Dispatch(Split("nsc,7", ','));
        ScriptManager::Inst().Dispatch(Split("crs,7,r,test,1,reqClientInt,`getLaunchedFleet,`-1,`", ','));
        ScriptManager::Inst().Update(0.1f);
        ScriptManager::Inst().Dispatch(Split("rasc,7", ','));
        return std::exchange(comms->Data, "");
    };
    EXPECT_EQ(ask(), "-1");
    GoTo("60", 100);
    TellMap(100, "s,1000");
    GoTo("61", 100);
    Appear(100, "1", "60");
    Appear(100, "2", "61");
    EXPECT_EQ(ask(), "61");
    TimeManager::Update();
    // Object 1 belongs to fleet 60. While it fights, fleet 61 stays the answer; after "bc" the
    // fight is over, and 60 is the fleet that has fought last.
    TellMap(100, "ba,1,b1");
    EXPECT_EQ(ask(), "61") << "the other fleet must not be chosen, since it fights";
    TellMap(100, "bc,1,b1");
    EXPECT_EQ(ask(), "60");
    scripts->Dispose();
    doors::Maps::HomeSector.Clear();
}

}  // namespace qd
