/*
 * Drives ScriptManager with the text lines of a server and compares what comes back. Scripts sets
 * up a fresh manager for each case, with SentLines to receive its answers and NotingLibrary to
 * supply simple commands. Say passes on a line, Frames lets time pass, Sent takes the answers, and
 * `sNoted` holds what the commands received. The tests cover waits and time-outs, the order of
 * lines around popups, the search for objects by script id or scene path, and locks on input.
 */
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Platform/Widgets/InputLock.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {
namespace {

struct SentLines : ZelObject, IScriptComms {
    void SkipTutorial() override { Add("skp"); }

    void ResumeScript(std::string_view id, std::string_view responseId) override {
        Add(std::string(id) + " r," + std::string(responseId));
    }

    void ReturnScriptVariable(std::string_view id, std::string_view responseId, std::string_view data) override {
        Add(std::string(id) + " ret," + std::string(responseId) + "," + std::string(data));
    }

    void SendClientScriptVersion(std::string_view id, int version) override {
        Add(std::string(id) + " ver," + ToText(version));
    }

    void Add(std::string line) { Lines += (Lines.empty() ? "" : "; ") + line; }

    std::string Lines;
};

std::string sNoted;  // what the test's commands have received

struct NotingLibrary : ScriptFunctionLibrary {
    // A command declared with Answered is replied to even if it starts no wait, as `forget` shows.
    // One declared with Of sends nothing back.
    ScriptCommands GetCommands() const override {
        static constexpr ScriptCommand COMMANDS[] = {
            ScriptCommand::Of<&NotingLibrary::Note>("note"),
            ScriptCommand::Of<&NotingLibrary::Popup>("popup"),
            ScriptCommand::Answered<&NotingLibrary::Forget>("forget"),
            ScriptCommand::Answered<&NotingLibrary::Ask>("ask"),
            ScriptCommand::Answered<&NotingLibrary::WaitLong>("waitLong"),
        };
        return COMMANDS;
    }

    void Note(std::string_view what) { (sNoted += what) += "|"; }

    void Popup() { ScriptManager::Inst().Pause(); }

    void Forget() {}

    void Ask(int number) {
        // The wait is already finished when the script begins to wait for it. Its text still goes
        // out with the next frame, so 21 comes back as "7 ret,r1,42".
        const auto wait = New<ScriptWait>();
        wait->FinishWith(ToText(number * 2));
        Instance().WaitFor(wait);
    }

    // Nothing finishes this wait, so it lasts until a time-out, a later wait or the end of the
    // script.
    void WaitLong() { Instance().WaitFor(New<ScriptWait>()); }
};

struct Scripts {
    Scripts() {
        sNoted.clear();
        Context::Init();
        Manager.Init(*Comms);
        Manager.RegisterLibrary<NotingLibrary>("noting", ScriptManager::Given::ALWAYS);
    }

    // This body runs before the members are destroyed, so the manager is replaced while the Comms
    // that it was given still exist.
    ~Scripts() { ScriptManager::RecreateSingleton(); }

    // The line is split at every comma, even inside an argument. A backtick marks where an
    // argument begins, so "`Hi", " you" and "`there" are understood as the two arguments "Hi, you"
    // and "there".
    bool Say(std::string_view line) { return Manager.Dispatch(Split(line, ',')); }

    std::string Sent() { return std::exchange(Comms->Lines, {}); }

    void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) Manager.Update(0.25f);
    }

    CapturedLog Log;
    Ref<SentLines> Comms = New<SentLines>();
    ScriptManager& Manager = (ScriptManager::RecreateSingleton(), ScriptManager::Inst());
};

}  // namespace

TEST(Script, AnswersCommandsThatTheServerWaitsFor) {
    // Each row sends its lines after "nsc,7", which begins a script. Then `Frames` frames pass, each a quarter of a
    // second long.
    const struct {
        // In a "crs" line, the third part is the id that the answer repeats, the sixth is the
        // command, and its arguments follow. A sleep of 0.5 is answered after two frames, but one
        // of 0.6 isn't.
        std::string_view Name;
        std::vector<std::string_view> Lines;
        int Frames;
        // After a time-out, the answer bears the id of the command that waited: r2 of waitLong,
        // not r1 of setNextCallTimeout. A script that is replaced sends no answer for its open
        // wait, so only the new "7 ver,21" comes.
        std::string_view Sent, Noted = "";
    } ROWS[] = {
        // clang-format off
        {"a command without an answer", {"crs,7,r1,a,1,note,`Hi"}, 3, "", "Hi|"},
        {"arguments may have commas", {"crs,7,r1,a,1,note,`Hi, you,`there"}, 3, "", "Hi, you|"},
        {"no argument is an empty one", {"crs,7,r1,a,1,note"}, 3, "", "|"},
        {"a sleep", {"crs,7,r1,a,1,sleep,`0.5"}, 2, "7 r,r1"},
        {"it isn't over", {"crs,7,r1,a,1,sleep,`0.6"}, 2, ""},
        {"a ping takes one frame", {"crs,7,r1,a,1,ping"}, 1, "7 r,r1"},
        {"a value", {"crs,7,r1,a,1,ask,`21"}, 1, "7 ret,r1,42"},
        {"an answer is never forgotten", {"crs,7,r1,a,1,forget"}, 1, "7 r,r1"},
        {"not even with a broken argument", {"crs,7,r1,a,1,sleep,`soon"}, 1, "7 r,r1"},
        {"a broken argument changes nothing", {"crs,7,r1,a,1,setContextInt,`x.y,`one", "crs,7,r2,a,2,ping"}, 1, "7 r,r2"},
        {"each wait has the id of its command", {"crs,7,r1,a,1,sleep,`0.5", "crs,7,r2,a,2,note,`x"}, 2, "7 r,r1", "x|"},
        {"a second wait ends the first", {"crs,7,r1,a,1,waitLong", "crs,7,r2,a,2,ping"}, 1, "7 r,r1; 7 r,r2"},
        {"what is told twice is still waited for", {"crs,7,r1,a,1,waitLong", "crs,7,r1,a,1,waitLong"}, 2, ""},
        {"a time-out", {"crs,7,r1,a,1,setNextCallTimeout,`0.5", "crs,7,r2,a,2,waitLong"}, 2, "7 r,r2"},
        {"a time-out that does something", {"crs,7,r1,a,1,setNextCallTimeoutOrCall,`0.5,`note,`late", "crs,7,r2,a,2,waitLong"}, 2, "7 r,r2", "late|"},
        {"a time-out is for one wait", {"crs,7,r1,a,1,setNextCallTimeout,`0.5", "crs,7,r2,a,2,ping", "crs,7,r3,a,3,waitLong"}, 1, "7 r,r2"},
        {"calls on resume don't wait", {"crs,7,r1,a,1,callOnResume,`sleep,`9", "crs,7,r2,a,2,callOnResume,`note,`on", "crs,7,r3,a,3,ping"}, 9, "7 r,r3", "on|"},
        {"calls at its end", {"crs,7,r1,a,1,callOnEngineDestroy,`note,`bye", "rasc,7"}, 1, "", "bye|"},
        {"a new one of its id ends it", {"crs,7,r1,a,1,callOnEngineDestroy,`note,`bye", "crs,7,r2,a,2,ping", "nsc,7"}, 1, "7 ver,21", "bye|"},
        {"without its library", {"crs,7,r1,a,1,unloadLibrary,`noting", "crs,7,r2,a,2,note,`x", "crs,7,r3,a,3,ping"}, 1, "7 r,r3"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Scripts scripts;
        EXPECT_TRUE(scripts.Say("nsc,7"));
        // The version is sent at once, without a frame. Taking it here keeps it out of the row's
        // answers.
        EXPECT_EQ(scripts.Sent(), "7 ver,21");
        for (const std::string_view line : row.Lines) scripts.Say(line);
        scripts.Frames(row.Frames);
        EXPECT_EQ(scripts.Sent(), row.Sent);
        EXPECT_EQ(sNoted, row.Noted);
        EXPECT_EQ(scripts.Log.Reports(), "");
        // This matters for the row that passes "one" as a number for "x.y": not even the outer "x"
        // may be left behind.
        EXPECT_FALSE(Context::Root().Exists("x"));
    }
}

TEST(Script, IgnoresLinesForOthers) {
    Scripts scripts;
    EXPECT_FALSE(scripts.Say("v,12,ac,1"));
    EXPECT_FALSE(scripts.Say("crs,8,r1,a,1,ping"));
    // Ending an unknown script counts as handled, whereas a command for one is refused.
    EXPECT_TRUE(scripts.Say("rasc,8"));
    EXPECT_THROW(scripts.Say("crs,8,r1,a"), BadLine);
    scripts.Say("nsc,7");
    EXPECT_TRUE(scripts.Manager.HasRunningScript());
    scripts.Say("sdsc,7");
    EXPECT_FALSE(scripts.Manager.HasRunningScript());
    EXPECT_FALSE(scripts.Say("crs,7,r1,a,1,dance"));
}

// Sends the lines of two scripts in random order, with pauses. No line may be lost, repeated or overtaken, and each
// wait must be answered once.
TEST(Script, PausesKeepTheOrderOfLines) {
    std::mt19937 random(5);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int round = 0; round < 200; ++round) {
        Scripts scripts;

        struct Model {
            bool IsThere = false, CanBePaused = false;
        };

        Model models[2];
        // the number of the script, and what it records; an empty text ends the script
        std::deque<std::pair<int, std::string>> held;
        std::string expected;
        int pauses = 0, number = 0;
        const auto run = [&](int id, const std::string& what) {
            if (what.empty()) models[id] = {};
            else if (models[id].IsThere) expected += what + "|", pauses += what.starts_with("P");
        };
        const auto flush = [&] {
            while (!pauses && !held.empty()) {
                // This must be a copy, since pop_front destroys the element itself.
                const auto [id, what] = held.front();
                held.pop_front();
                // Lines that wait behind an end belong to a script that is gone, so they are
                // dropped.
                if (what.empty()) std::erase_if(held, [&](const auto& line) { return line.first == id; });
                run(id, what);
            }
        };
        for (int step = 0; step < 60; ++step) {
            const int id = any(2);
            const std::string script = ToText(id);
            const auto say = [&](const std::string& what, std::string_view line) {
                // A line is held back only if its script is there, can be paused, and a popup is
                // open. A script that hasn't asked for pauses goes on during a popup.
                if (models[id].IsThere && models[id].CanBePaused && pauses) held.emplace_back(id, what);
                else {
                    if (what.empty()) std::erase_if(held, [&](const auto& other) { return other.first == id; });
                    run(id, what);
                }
                scripts.Say(line);
            };
            switch (any(7)) {
                case 0:
                    // A script that is there is replaced in one of three cases. The new one starts
                    // at once, even during a pause, and the lines held back for the old one are
                    // lost.
                    if (models[id].IsThere && any(3)) break;
                    std::erase_if(held, [&](const auto& line) { return line.first == id; });
                    models[id] = {true, false};
                    scripts.Say("nsc," + script);
                    break;
                case 1:
                    // `held` can only describe notes and ends, so this command is left out
                    // whenever it would have to wait.
                    if (!models[id].IsThere || (models[id].CanBePaused && pauses)) break;
                    models[id].CanBePaused = true;
                    scripts.Say("crs," + script + ",r,a,1,setCanBePaused,`true");
                    break;
                case 2:
                    if (any(4) == 0) say("", "rasc," + script);
                    break;
                case 3: ++pauses, scripts.Manager.Pause(); break;
                case 4:
                    // One UnPause too many would be reported, so it is called only while the model
                    // counts a pause. Held lines run when that count reaches zero.
                    if (pauses) --pauses, scripts.Manager.UnPause(), flush();
                    break;
                default: {
                    // Each note has its own number, so a lost, repeated or overtaken line changes
                    // the text that is compared.
                    const std::string what = ToText(++number);
                    say(what, "crs," + script + ",r,a,1,note,`" + what);
                }
            }
            scripts.Frames();
            ASSERT_EQ(sNoted, expected) << "round " << round << ", step " << step;
        }
    }
}

// A line that has waited for a popup can open a popup itself. The lines after it must wait for that one, too.
TEST(Script, DelayedLinesWaitForTheNextPopup) {
    Scripts scripts;
    for (const std::string_view line : {"nsc,7", "crs,7,r,a,1,setCanBePaused,`true"}) scripts.Say(line);
    scripts.Manager.Pause();
    for (const std::string_view line : {"crs,7,r,a,2,note,`a", "crs,7,r,a,3,popup", "crs,7,r,a,4,note,`b", "rasc,7"})
        scripts.Say(line);
    EXPECT_EQ(sNoted, "");
    // This runs "a" and then the popup, which pauses again. So "b" and the end of the script have
    // to wait for the second UnPause.
    scripts.Manager.UnPause();
    EXPECT_EQ(sNoted, "a|");
    scripts.Manager.UnPause();
    EXPECT_EQ(sNoted, "a|b|");
    EXPECT_FALSE(scripts.Manager.HasRunningScript());
    // There were two pauses, one from the test and one from the popup, so a third call has nothing
    // to end.
    scripts.Manager.UnPause();
    EXPECT_NE(scripts.Log.Reports().find("Tutorial unpaused more"), std::string::npos);
}

TEST(Script, FindsObjectsByNamesUnderTheirRoots) {
    InterfaceStage stage;
    ScriptIDRegistry::RecreateSingleton();
    const auto find = [](std::string_view id) {
        const SceneObject* found = ScriptIDRegistry::Inst().GetObject(id);
        return found ? found->Name() : "none";
    };
    SceneObject& main = stage.Add("Main", {}, {100, 100});
    SceneObject& shop = stage.Add("Shop", {}, {100, 100}, &main);
    SceneObject& button = stage.Add("OkButton(Clone)", {}, {100, 100}, &shop);
    SetScriptId(button, "ok");
    EXPECT_EQ(find(" ok "), button.Name());
    shop.Add<ScriptIDRoot>().SetRootName("shop");
    // Under a root, an object is found by the root's name, a dot and its own id. The button got
    // its id before the root was there, so it has to be refreshed; afterwards the plain "ok" finds
    // nothing.
    button.Get<ScriptIDComponent>()->ForceRefresh();
    EXPECT_EQ(find("shop.ok") + find("shop") + find("ok"), button.Name() + "Shopnone");
    shop.Get<ScriptIDRoot>()->SetRootName("store");
    EXPECT_EQ(find("store.ok") + find("shop.ok"), button.Name() + "none");
    main.Add<ScriptIDRoot>().SetRootName("main");
    shop.Get<ScriptIDRoot>()->SetIncludesParentsInPath(true);
    EXPECT_EQ(find("main.store.ok") + find("main.store"), button.Name() + "Shop");
    main.Get<ScriptIDRoot>()->SetRootName("");
    EXPECT_EQ(find("store.ok"), button.Name());

    // An id can also be a path through the scene. Here the dots stand for the levels between, a
    // backslash works like a slash, and neither case nor "(Clone)" matters.
    EXPECT_EQ(find("UI Root/.../okbutton") + find("UI Root\\Main\\Shop"), button.Name() + "Shop");
    // Without the dots no level may be left out, and the path can't begin below the top.
    EXPECT_EQ(find("UI Root/OkButton") + find("Main/Shop"), "nonenone");

    SceneObject& second = stage.Add("Second", {}, {100, 100});
    // The later object takes over a name that is in use. When the earlier one is destroyed, it
    // must not remove an entry that is no longer its own.
    SetScriptId(second, "store.ok");
    button.DestroyNow();  // the name already belongs to "Second" by now
    EXPECT_EQ(find("store.ok"), "Second");
    second.DestroyNow();
    EXPECT_EQ(find("store.ok"), "none");
    ScriptIDRegistry::RecreateSingleton();
}

// For each row of locks, which objects can be touched. In the interface, B belongs to A, and C stands alone. In the
// scene, e2 belongs to e1, and e3 stands alone.
TEST(Script, LocksInputExceptForNamedObjects) {
    const struct {
        std::string_view Name;
        // These are the lines for script 7 and script 8. A lock leaves free what it names, but
        // what lies below only if the command says so: "lockInput,`a,e1" closes B and e2.
        std::vector<std::string_view> First, Second;
        // If a lock names only entities, the interface stays free. With a restriction to A, just A
        // and what is below it can be locked, so naming B closes A alone and leaves C and the
        // entities free.
        std::string_view Free;
    } ROWS[] = {
        // clang-format off
        {"no lock", {}, {}, "A B C e1 e2 e3"},
        {"one of each", {"lockInput,`a,e1"}, {}, "A e1"},
        {"with all below", {"lockInputAndChildren,`a,e1"}, {}, "A e1 e2"},
        {"only entities", {"lockInput,`e3"}, {}, "A B C e3"},
        {"everything", {"lockAllInput"}, {}, ""},
        {"but what is always free", {"alwaysEnableEntity,`c", "lockAllInput"}, {}, "C"},
        {"free again", {"lockAllInput", "stopLockingInput"}, {}, "A B C e1 e2 e3"},
        {"only within A", {"setInputLockOnlyOnParent,`a", "lockInput,`b"}, {}, "B C e1 e2 e3"},
        {"within A no longer", {"setInputLockOnlyOnParent,`a", "clearInputParentLockRestriction", "lockInput,`b"}, {}, "B"},
        {"two scripts, one ends", {"lockInput,`a,e1"}, {"lockInput,`a,e1", "rasc"}, "A e1"},
        {"two lock all, one ends", {"lockAllInput"}, {"lockAllInput", "rasc"}, ""},
        {"after each wait", {"enableAutoLock", "ping"}, {}, ""},
        {"an end frees all", {"setInputLockOnlyOnParent,`a", "lockInput,`b", "rasc"}, {}, "A B C e1 e2 e3"},
        // clang-format on
    };

    InterfaceStage stage;
    ScriptIDRegistry::RecreateSingleton();
    EntityManager::Inst().Init();
    SceneObject& a = stage.Add("A", {}, {100, 100});
    SceneObject& b = stage.Add("B", {}, {100, 100}, &a);
    SceneObject& c = stage.Add("C", {}, {100, 100});
    SetScriptId(a, "a"), SetScriptId(b, "b"), SetScriptId(c, "c");
    Ref<Entity> entities[] = {New<Entity>(), New<Entity>(), New<Entity>()};
    EntityManager::Inst().EntityRoot()->AddChild(entities[0]);
    entities[0]->AddChild(entities[1]);
    EntityManager::Inst().EntityRoot()->AddChild(entities[2]);
    for (int i = 0; i < 3; ++i) {
        entities[i]->Id = "e" + ToText(i + 1);
        // e1 reaches from 0 to 100, e2 covers the left half of it, and e3 begins at 500.
        entities[i]->SetArea({i == 2 ? 500.0f : 0, 0, i == 1 ? 50.0f : 100, 100});
    }
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Scripts scripts;
        for (const auto& [id, lines] : {std::pair("7", row.First), std::pair("8", row.Second)}) {
            scripts.Say("nsc," + std::string(id));
            for (const std::string_view line : lines)
                scripts.Say(line == "rasc" ? "rasc," + std::string(id)
                                           : "crs," + std::string(id) + ",r,a,1," + std::string(line));
        }
        // The ping needs this frame to be answered, and with enableAutoLock everything is locked
        // after that.
        scripts.Frames();
        std::string free;
        for (const SceneObject* object : {&a, &b, &c})
            if (InputLock::Allows(*object)) free += (free.empty() ? "" : " ") + object->Name();
        // The point for e2 also lies in e1, so a hit alone proves nothing, and the id must be
        // compared. The point for e1, at 75, is outside of e2.
        for (const auto& [id, place] :
            {std::pair("e1", Vector2(75, 50)), std::pair("e2", Vector2(25, 50)), std::pair("e3", Vector2(550, 50))})
            if (Entity* hit = EntityManager::Inst().EntityRoot()->FindAt(place); hit && hit->Id == id)
                free += (free.empty() ? "" : " ") + std::string(id);
        EXPECT_EQ(free, row.Free);
        EXPECT_EQ(scripts.Log.Reports(), "");
    }
    EntityManager::Inst().DeInit();
    ScriptIDRegistry::RecreateSingleton();
}

}  // namespace qd
