#include "Game/Script/GameScripts.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Tests/Support/DialogStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct Answers : ZelObject, IScriptComms {
    void SkipTutorial() override { ++Skips; }
    void ResumeScript(std::string_view, std::string_view responseId) override { Ids.emplace_back(responseId); }
    void ReturnScriptVariable(std::string_view, std::string_view responseId, std::string_view) override { Ids.emplace_back(responseId); }
    void SendClientScriptVersion(std::string_view, int) override {}
    std::vector<std::string> Ids;
    int Skips = 0;
};

// What a script could write for a parameter of this type.
std::string_view GoodArgument(std::string_view type) {
    if (type == "bool") return "true";
    if (type.find("vec") != type.npos || type.find("Vector2") != type.npos) return "3,4";
    if (type == "Color32") return "FF8000";
    return "1";
}

}  // namespace

// With good arguments in a scene that has nothing of what they name, then with each one missing, broken or empty: nothing falls over, and the
// server hears what it waits for, once. A time-out ends what waits for the player.
TEST(ScriptCommands, AreAnsweredWhateverTheySay) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    EntityManager::Inst().Init();
    const auto comms = New<Answers>();
    const auto scripts = New<GameScripts>(*comms);
    ScriptManager& manager = ScriptManager::Inst();
    int count = 0;
    for (const std::string_view library : {"core", "common", "base", "combat", "meta"}) {
        const auto any = New<ScriptInstance>("any", *comms);
        std::vector<ScriptCommand> commands;
        for (const auto& part : manager.GetNewLibrary(library, *any)) commands.insert(commands.end(), part->GetCommands().begin(), part->GetCommands().end());
        for (const ScriptCommand& command : commands) {
            std::vector<std::vector<std::string_view>> rows(1);
            for (const std::string_view type : command.Parameters) rows[0].push_back(GoodArgument(type));
            for (size_t i = 0; i < command.Parameters.size(); ++i) {
                rows.emplace_back(rows[0].begin(), rows[0].begin() + static_cast<std::ptrdiff_t>(i));
                for (const std::string_view broken : {"", "one,two:three", "-99999999999"}) (rows.emplace_back(rows[0]))[i] = broken;
            }
            for (const auto& row : rows) {
                const std::string id = ToText(++count);
                std::string line = "crs,7," + id + ",test,1," + std::string(command.Name);
                for (const std::string_view argument : row) line += ",`" + std::string(argument);
                SCOPED_TRACE(line);
                for (const std::string& said : {std::string("nsc,7"), "crs,7,-1,test,0,loadLibrary,`" + std::string(library), std::string("crs,7,-1,test,0,setNextCallTimeout,`1"), line})
                    EXPECT_TRUE(manager.Dispatch(Split(said, ',')));
                for (int frame = 0; frame < 3; ++frame) {
                    stage.Frames(1);
                    manager.Update(0.6f);
                }
                const bool mayBeSilent = command.Answers == ScriptCommand::Answer::ON_FAILURE && comms->Ids.empty();
                EXPECT_EQ(comms->Ids, command.Answers == ScriptCommand::Answer::NEVER || mayBeSilent ? std::vector<std::string>() : std::vector{id});
                comms->Ids.clear();
                manager.Dispatch(Split("rasc,7", ','));
                manager.Update(0.1f);
            }
        }
    }
    EXPECT_GT(count, 300);
    EXPECT_TRUE(UIManager::Inst().UIRoot()->IsActive());
    scripts->Dispose();
    EntityManager::Inst().DeInit();
}

}  // namespace qd
