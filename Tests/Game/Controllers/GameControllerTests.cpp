#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/GameController.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Base64.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct Map : GameController {
    Map() : GameController("instances.map") {}

    std::string_view ControllerTypeName() const override { return "Map"; }

    void ResponseOnRemoved(ObjectController& object) { Removed += object.Id() + " "; }

    std::string Ids() const {
        std::string ids;
        for (const auto& object : AllObjects()) ids += object->Id() + " ";
        return ids;
    }

    std::string Removed;
};

struct Rock : ObjectController {
    void ResponseOnHealth(Context& node, int) { Told += ToText(node.GetValueOrElse("cur", -1)) + " "; }

    void DisposeAnother(ObjectController&) {
        if (Other) Other->Dispose();
        Dispose();
    }

    std::string Told;
    Ref<Disposable> Other;
};

struct Gem : Rock {};

struct Flag : ObjectController {
    bool ShouldClearContextOnDispose() const override { return false; }
};

class GameControllerTest : public testing::Test {
protected:
    GameControllerTest() {
        Context::Init();
        Scope->Register<Rock>("rock");
        Scope->Register<Gem>("gem", GameController::Instances::ONE);
        Scope->SetDefaultType<Flag>();
        Scope->OnObjectRemoved.Add<&Map::ResponseOnRemoved>(Scope.Get());
    }

    ~GameControllerTest() override { Scope->Dispose(); }

    template <class T> T& Make(std::string_view id, std::string_view kind) {
        return dynamic_cast<T&>(*Ref(Scope->CreateInstance({.Id = id, .Type = kind})));
    }

    const Ref<Map> Scope = New<Map>();
};

}  // namespace

TEST_F(GameControllerTest, FindsObjectsByIdUntilTheyAreDisposed) {
    const Ref<Rock> first = &Make<Rock>("1", "rock");
    Make<Flag>("2", "unheard of");
    Make<Rock>("3", "rock");
    const Ref<Rock> again = &Make<Rock>("1", "rock");
    EXPECT_TRUE(first->IsDisposed());
    EXPECT_EQ(Scope->Ids(), "2 3 1 ");
    EXPECT_EQ(Scope->Removed, "") << "a replaced object must not be reported as removed";
    EXPECT_EQ(Scope->FindObj("1"), again.Get());
    EXPECT_EQ(Scope->FindObj<Flag>("1"), nullptr);
    EXPECT_EQ(Scope->FindFirstObj<Rock>()->Id(), "3");

    again->Dispose();
    Scope->FindObj("2")->Dispose();
    EXPECT_EQ(Scope->Removed, "1 2 ");
    EXPECT_FALSE(Context::Root().Exists("instances.map.1"));
    EXPECT_TRUE(Context::Root().Exists("instances.map.2"))
        << "an object whose class keeps its node must stay in the data tree";

    Scope->Clear();
    EXPECT_EQ(Scope->Removed, "1 2 ");
    Make<Rock>("4", "rock");
    EXPECT_EQ(Scope->Ids(), "4 ");
}

TEST_F(GameControllerTest, KeepsOnlyTheLastObjectOfASingleInstanceClass) {
    Make<Rock>("1", "rock");
    Make<Gem>("2", "gem");
    Make<Gem>("3", "gem");
    EXPECT_EQ(Scope->Ids(), "1 3 ") << "a rock must stay when a new gem replaces the old one";
    Scope->RegisterOverride<Rock, Gem>();
    EXPECT_TRUE(dynamic_cast<Gem*>(Scope->CreateInstance({.Id = "4", .Type = "rock"})));
    EXPECT_EQ(Scope->Ids(), "1 3 4 ") << "a gem that is created as a rock must not replace the other gem";
}

TEST_F(GameControllerTest, SurvivesListenersThatDisposeObjects) {
    Rock& first = Make<Rock>("1", "rock");
    Rock& second = Make<Rock>("2", "rock");
    first.OnDisposing.Add<&Rock::DisposeAnother>(&first);
    first.Other = &second;
    second.OnDisposing.Add<&Rock::DisposeAnother>(&second);
    second.Other = Scope;
    Scope->Clear();
    EXPECT_EQ(Scope->Ids(), "");
    EXPECT_TRUE(Scope->IsDisposed());
}

// All objects of a base or map end one after another. A handler that is called meanwhile may look for other objects,
// but mustn't find any that has ended.
TEST_F(GameControllerTest, FindsNoDisposedObjectsWhileItIsCleared) {
    struct Observer : ZelObject {
        void Look(ObjectController&) {
            for (const auto& rock : Scope->FindAllObjectsOf<Rock>()) Found += rock->Node().TextForm() + "!";
            Scope->FindObj<Rock>([&](Rock& rock) { return Found += rock.Id() + " ", rock.Node(), false; });
            Found += Scope->FindObj("1") ? "1 is there" : "";
        }
        const Map* Scope = nullptr;
        std::string Found;
    };
    Make<Rock>("1", "rock");
    const Ref<Observer> observer = New<Observer>();
    observer->Scope = Scope.Get();
    Make<Flag>("2", "flag").OnDisposing.Add<&Observer::Look>(observer.Get());
    Scope->Clear();
    EXPECT_EQ(observer->Found, "");
}

// Tests the messages that bases, maps and other groups of objects have in common, and what they write to the data tree.
TEST_F(GameControllerTest, WritesValuesFromServerLinesToTheDataTree) {
    const struct {
        std::string Line;
        const char* Path;
        std::string Value;
    } ROWS[] = {
        // clang-format off
        {"i,12;34;,hp,5", "instances.map.34.hp", "5"},
        {"i,12;34;,hp,6", "instances.map.12.hp", "6"},
        {"f,7,speed,1.5", "instances.map.7.speed", "1.5"},
        {"l,7,xp,9000000000", "instances.map.7.xp", "9000000000"},
        {"i,7,hp,11", "instances.map.7.hp", "11"},
        {"s,7,motto,Hold", "instances.map.7.motto", "Hold"},
        {"b,7,flag,0", "instances.map.7.flag", "0"},
        {"b,7,flag,false", "instances.map.7.flag", "1"},  // only "0" means false
        {"s,Fleet,name,[/s.ok]", "objects.Fleet.name", "[/s.ok]"},  // a name is never read as mark-up
        {"s,7,original,>/objects.Fleet", "instances.map.7.original.name", "[/s.ok]"},  // ">/" refers to another object
        {"s,7,name,>/objects.Fleet", "instances.map.7.name", ">/objects.Fleet"},  // but not at the beginning of a name
        {"s64,Fleet,motto," + ToBase64("Ö, ~ ü"), "objects.Fleet.motto", "Ö, ~ ü"},
        {"f,7,hp,12.0", "instances.map.7.hp", "12"},  // the value was a whole number and must stay one
        {"s,7,hp,13", "instances.map.7.hp", "13"},
        {"i,7,speed,2", "instances.map.7.speed", "2"},
        {"i,7,xp,14", "instances.map.7.xp", "14"},
        {"i,7,motto,15", "instances.map.7.motto", "15"},
        {"t,8,gem", "instances.map.8.type.cut", "round"},
        {"d,7", "instances.map.7.name", ""},  // there were only values without an object
        {"d,8", "instances.map.8.type.cut", ""},
        // clang-format on
    };

    Context::Root().SetItem("objects.gem.cut", "round");
    for (const auto& row : ROWS) {
        EXPECT_TRUE(Scope->Dispatch(Split(row.Line, ','))) << row.Line;
        EXPECT_EQ(ToText(Context::Root().Item(row.Path)), row.Value) << row.Line;
    }
    EXPECT_EQ(Scope->Removed, "8 ");
    EXPECT_FALSE(Scope->Dispatch(Split("x,7", ',')));
}

TEST_F(GameControllerTest, RefusesMalformedLines) {
    Make<Rock>("5", "rock").CurrentContext()->SetItem("power", 3);
    for (const char* line : {"i,5,hp", "i", "i,5,hp,many", "i,5,hp,99999999999", "f,5,speed,1.5x", "f,5,speed,nan",
             "f,5,speed,inf", "l,5,xp,-", "i,,hp,5", "s64,Fleet,name,@@", "s,5.power,deeper,x", "t,5", "t,,rock",
             "t,5.power,rock", "d,", "d,5.power", "s,5;6;7,power,many"})
        EXPECT_THROW(Scope->Dispatch(Split(line, ',')), BadLine) << line;
    const auto power = [](const char* id) {
        return ToText(Context::Root().Item("instances.map." + std::string(id) + ".power"));
    };
    EXPECT_EQ(power("5") + power("6") + power("7"), "3manymany")
        << "a value that doesn't fit one object must still be set for the others";
    EXPECT_EQ(Scope->Ids(), "5 ");
}

namespace {
struct Alarm : ObjectController {
    void StartAgain() { mTimer.Start(60, 0, nullptr); }

    Countdown mTimer{*this, "timer"};
};
}  // namespace

TEST_F(GameControllerTest, ATimerEndsWithItsObjectEvenIfItIsRestarted) {
    Scheduler::RecreateSingleton();
    Scope->Register<Alarm>("clock");
    const Ref<Alarm> clock = &Make<Alarm>("1", "clock");
    clock->OnDisposing.Add<&Alarm::StartAgain>(clock.Get());
    clock->StartAgain();
    Scheduler::Inst().Update();
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "ProgressProcess 1");
    clock->Dispose();
    Scheduler::Inst().Update();
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "");
    EXPECT_THROW(clock->Node().SetItem("late", 1), EmptyReference) << "using a disposed object must throw an exception";
}

TEST_F(GameControllerTest, CallsBackOnceForEachChangeOfABoundValue) {
    Rock& rock = Make<Rock>("1", "rock");
    const auto bind = [&](std::string_view path) {
        rock.RegisterContextBind(path, "[cur]", Rock::ContextCall::Make<&Rock::ResponseOnHealth>(&rock, 0));
    };
    rock.CurrentContext()->SetItem("health.cur", 5);
    bind("health");
    bind("health");
    rock.CurrentContext()->SetItem("health.cur", 6);
    EXPECT_EQ(rock.Told, "6 ") << "each change must be reported once, even if the value is bound twice";
    rock.ClearContextBind("health", "[cur]");
    rock.CurrentContext()->SetItem("health.cur", 7);
    EXPECT_EQ(rock.Told, "6 ");

    const CapturedLog log;
    bind("shield");
    rock.Dispose();
    bind("health");
    EXPECT_NE(log.Lines().find("Unable to bind as context path does not exist 'shield'"), std::string::npos);
    EXPECT_NE(log.Lines().find("as current context is null"), std::string::npos);
}

}  // namespace qd
