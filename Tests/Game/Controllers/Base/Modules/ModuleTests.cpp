/*
 * Drives the modules of a base with server lines and checks their nodes, events, menus and build
 * queues. Say() hands a line to the module that it names, Text() reads what the module has written
 * to its node, and a Diary notes the events in order. Wait() lets the timers of activities run on.
 * The last two tests are broader: one compares thousands of random lines with a small model of the
 * rules, the other disposes the module or its base from within its own events.
 */
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/Modules/ModuleStateManager.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include "Tests/Support/DialogRequests.h"
#include <random>

namespace qd {
namespace {

// Lab1 can be upgraded once, to Lab2. Mine and Lab2 have no upgrade, so their menu states end in
// "max".
struct ModuleTest : BaseTest {
    ModuleTest() {
        // The tag that the tests expect as the active process while nothing runs.
        Context::Root().SetItem("static.moduleState.tag", "NONE");
        Define("Lab1", {{"techType", "TAL"}, {"upgradesTo", ">!/objects.Lab2"}});
        Define("Lab2", {});
        Define("Mine", {{"tag", "Production"}, {"produces", "Ore"}, {"refund.Ore", 10}});
        Base->SetDefaultType<ModuleController>();
    }

    // Hides the template of the same name in BaseTest, which is why other kinds of objects are
    // made with BaseTest::Make below.
    ModuleController& Make(const std::string& id, const std::string& type, std::string_view kind = "Module") {
        return BaseTest::Make<ModuleController>(id, type, kind);
    }

    // Looks the module up for each line, since an earlier line may have removed it. False means
    // that there is no such module or that it didn't take the line. The second field must be the
    // id.
    bool Say(const std::string& line) {
        const auto tokens = Split(line, ',');
        auto* module = Base->FindObj<ModuleController>(tokens[1]);
        return module && (tokens[0] == "v" ? module->DispatchEvent(tokens) : module->Dispatch(tokens));
    }

    static std::string Text(const std::string& path) {
        return Context::Root().Process("[instances.base." + path + "]");
    }
};

// Writes down events in the order in which they are raised, so that one comparison checks their
// number, order and tags.
struct Diary : ZelObject {
    explicit Diary(ModuleController& module) {
        module.OnActivityBegun.Add<&Diary::OnBegun>(this);
        module.OnActivityStateChange.Add<&Diary::OnChange>(this);
        module.OnActivityRemoved.Add<&Diary::OnRemoved>(this);
        module.OnRefundExpired.Add<&Diary::OnRefundExpired>(this);
        module.OnUpgraded.Add<&Diary::OnUpgraded>(this);
        module.OnIsPoweredChanged.Add<&Diary::OnPower>(this);
    }

    void OnBegun(std::string_view tag) { (Text += "begun ") += tag, Text += "; "; }

    void OnChange(std::string_view tag) { (Text += "change ") += tag, Text += "; "; }

    void OnRemoved(std::string_view tag, bool completed) {
        (Text += completed ? "completed " : "cancelled ") += tag, Text += "; ";
    }

    void OnRefundExpired() { Text += "no refund; "; }

    void OnUpgraded() { Text += "upgraded; "; }

    void OnPower(bool isPowered) { Text += isPowered ? "power; " : "no power; "; }

    // Empties the text as well, so the next check sees just the events since this one.
    std::string Take() { return std::exchange(Text, {}); }

    std::string Text;
};

}  // namespace

TEST_F(ModuleTest, ShowsAnUpgradeFromStartToEnd) {
    ModuleController& lab = Make("12", "Lab1");
    EXPECT_EQ(Text("12.visstate") + Text("12.stateTag") + Text("12.activeProcess.tag"), "idleidleNONE");
    const auto diary = New<Diary>(lab);

    // After the tag come the finished part from 0 to 1, the duration in seconds and whether the
    // activity is paused.
    EXPECT_TRUE(Say("a,12,upgrade,0,120,0"));
    EXPECT_EQ(diary->Take(), "begun upgrade; change upgrade; ");
    EXPECT_EQ(Text("12.visstate") + " " + Text("12.activeProcess.duration") + " " + Text("12.product.type"),
        "building 120 Lab2");
    EXPECT_EQ(lab.GetCurrentContextMenuState(), "accel");
    Wait(60);
    EXPECT_EQ(Text("12.activeProcess.rem"), "60");

    EXPECT_TRUE(Say("a,12,upgrade,1,120,0")) << "progress of 100% must not end the upgrade before its time is over";
    // Sets the remaining time to 30 of 120 seconds, so 1 - 30 / 120 = 0.75 is done.
    EXPECT_TRUE(Say("aa,12,upgrade,30"));
    EXPECT_EQ(Text("12.activeProcess.cur"), "0.75");
    Wait(31);
    // The two changes come from the two lines above, which corrected the running upgrade without
    // beginning it again.
    EXPECT_EQ(diary->Take(), "change upgrade; change upgrade; completed upgrade; ");
    EXPECT_EQ(Text("12.visstate") + Text("12.activeProcess.tag"), "normalNONE");
    EXPECT_FALSE(Context::Root().Exists("instances.base.12.upgrade"));

    // The line names the old type. The first one turns Lab1 into Lab2; the second is taken, too,
    // but has no further effect.
    EXPECT_TRUE(Say("v,12,uc,Lab1"));
    EXPECT_TRUE(Say("v,12,uc,Lab1"));
    EXPECT_EQ(diary->Take(), "upgraded; ") << "the end of an upgrade that is already over must be ignored";
    EXPECT_EQ(Text("12.type.type"), "Lab2");
    EXPECT_TRUE(lab.IsMaxLevel());
    EXPECT_EQ(lab.GetCurrentContextMenuState(), "normalmax");
}

TEST_F(ModuleTest, ANewBuildingDisappearsOnlyIfTheServerCancelsIt) {
    // Holds the module, so that it can still be asked whether it is disposed after the base has
    // let it go.
    const Ref<ModuleController> lab = &Make("12", "Lab1");
    const auto diary = New<Diary>(*lab);
    Say("a,12,build,0.5,60,0");
    Say("a,12,upgrade,0,60,0");
    // An upgrade takes the place of the build, which counts as completed and leaves the module
    // alive. Only the cancelled build below removes it.
    EXPECT_EQ(diary->Take(), "change build; begun upgrade; completed build; change upgrade; ");
    Say("a,12,build,0.5,60,0");
    EXPECT_TRUE(Say("ac,12,build"));
    EXPECT_TRUE(lab->IsDisposed());
    // The module is gone, so nobody takes the line.
    EXPECT_FALSE(Say("ac,12,build"));
}

TEST_F(ModuleTest, AMineProducesUntilItIsFull) {
    Make("3", "Mine");
    Context::Root().SetItem("instances.base.3.cargo_capacity", 200);
    Say("a,3,prod,0.25,100,0");
    // A quarter of the capacity of 200 gives 50 ore. The refund adds the 10 of the mine itself,
    // which makes 60.
    EXPECT_EQ(Text("3.visstate") + " " + Text("3.stateTag") + " " + Text("3.prod.amount") + " "
            + Text("3.prod.prodRefund.Ore"),
        "normal prod 50 60");
    // The remaining three quarters take 75 seconds. A full mine keeps its production instead of
    // ending it.
    Wait(76);
    ModuleController& mine = *Base->FindObj<ModuleController>("3");
    EXPECT_EQ(Text("3.visstate") + " " + Text("3.prod.amount") + " " + std::string(mine.GetCurrentContextMenuState()),
        "prodfull 200 resfullmax");
    Say("a,3,prod,0,100,0");
    // The limit changes the menu but not the look of the mine.
    Context::Root().SetItem("instances.base.3.prodlim", 1);
    EXPECT_EQ(Text("3.visstate") + " " + std::string(mine.GetCurrentContextMenuState()), "normal reslimmax");
    Say("a,3,prod,1,100,0");
    EXPECT_EQ(Text("3.visstate"), "prodfull");
}

// A mine produces more if an asteroid lies beside it, to which it stretches its arm.
TEST_F(ModuleTest, AMinesArmPointsToTheAsteroidBesideIt) {
    Define("Vein", {{"tag", "BonusNode"}});
    Make("34", "Mine", "Production");
    // The arm is known to the production module only, not to the common base class.
    auto& mine = dynamic_cast<ProductionModuleController&>(*Ref(Base->FindObj("34")));
    BaseTest::Make<BaseObjectController>("90", "Vein");
    Tell("p,90,5,5");

    // The asteroid lies at 5,5. Just the four places that share an edge with it count, not a
    // diagonal one, one two steps away or its own place. The last row repeats the first, to check
    // that the arm comes back after there was none.
    const struct {
        const char* Place;
        MiningArmDirection Direction;
    } ROWS[] = {{"5,4", MiningArmDirection::LeftTop}, {"5,6", MiningArmDirection::RightBottom},
        {"6,5", MiningArmDirection::RightTop}, {"4,5", MiningArmDirection::LeftBottom},
        {"4,4", MiningArmDirection::None}, {"7,5", MiningArmDirection::None}, {"5,5", MiningArmDirection::None},
        {"5,4", MiningArmDirection::LeftTop}};

    for (const auto& row : ROWS) {
        Tell(std::string("p,34,") + row.Place);
        EXPECT_EQ(mine.GetMiningArmDirection(), row.Direction) << row.Place;
    }
    // At 3,4 the mine now covers 3 to 4 in both the first direction and, from 4 to 5, the second.
    // Its cell 4,5 touches the asteroid, so the arm points as it did for a small mine at 4,5.
    mine.SetGridSize({2, 2});
    Tell("p,34,3,4");
    EXPECT_EQ(mine.GetMiningArmDirection(), MiningArmDirection::LeftBottom)
        << "an asteroid beside the second row must count";
    // The mine itself doesn't move or get a line here, so it has to notice the loss by itself.
    Base->FindObj("90")->Dispose();
    EXPECT_EQ(mine.GetMiningArmDirection(), MiningArmDirection::None)
        << "there must be no arm once the asteroid is gone";
}

TEST_F(ModuleTest, AGoldMineShowsItsProductionAndUpgradePoints) {
    ModuleController& mine = Make("4", "Mine", "GoldMine");
    Context& node = *mine.CurrentContext();
    node.SetItem("cargo_capacity", 7);
    // This line gives the elapsed seconds, not a part from 0 to 1. After 300 of 600 seconds half
    // of 7 is ready, and 3.5 is rounded down to 3. With 900 of 600 seconds the amount stops at the
    // capacity.
    Say("gma,4,prod,300,600,0");
    EXPECT_EQ(Text("4.prod.rem") + " " + Text("4.prod.amount"), "300 3");
    Say("gma,4,prod,900,600,0");
    EXPECT_EQ(Text("4.prod.amount"), "7");
    node.SetItem("upgradePoints", 33.9f);
    // 33.9 of 100 points are rounded down to 33 %, 33.9 of 20 stop at 100 %, and 0 required points
    // give 0 % instead of a division by zero.
    for (const auto& [required, shown] : {std::pair{100, "33 %"}, {20, "100 %"}, {0, "0 %"}}) {
        node.SetItem("requiredPoints", required);
        // Writing the item alone changes just the node. This call tells the module, which then
        // works out the shown text.
        mine.OnPropertySet("requiredPoints", required);
        EXPECT_EQ(Text("4.displayPerc"), shown);
    }
}

TEST_F(ModuleTest, ALabIsAvailableForResearchUnlessItIsUpgraded) {
    Make("12", "Lab1", "Research");
    EXPECT_EQ(Text("12.labAvailable"), "1");
    Say("a,12,research,0,60,0");
    EXPECT_EQ(Text("12.labAvailable"), "1");
    Say("a,12,upgrade,0,60,0");
    EXPECT_EQ(Text("12.labAvailable"), "0");
}

TEST_F(ModuleTest, ShowsARepairOnceTheServerStartsIt) {
    ModuleController& lab = Make("12", "Lab1");
    // The repair arrives paused, so the module must not look as if it were being repaired yet.
    Say("a,12,repair,0,100,1");
    Context::Root().SetItem("instances.base.12.health", 0.5f);  // the server may send this value last
    lab.OnPropertySet("health", 0.5f);
    EXPECT_EQ(Text("12.visstate") + Text("12.repair.paused"), "normal1");
    Say("a,12,repair,0,100,0");
    EXPECT_EQ(Text("12.visstate") + Text("12.repair.paused"), "repairing0");
    // Half of the repair time restores half of the missing health: 0.5 + 0.5 / 2 = 0.75.
    Wait(50);
    EXPECT_EQ(Text("12.health"), "0.75");
    // Takes the place of the repair, so that look ends as well.
    Say("a,12,dying,0,0,0");
    EXPECT_EQ(Text("12.visstate"), "normal");
}

TEST_F(ModuleTest, RepairsTheShipsOfAFleetOneAfterAnother) {
    ModuleController& yardModule = Make("5", "Lab1");
    Context& yard = yardModule.Node();
    // Slot "x" isn't a number and has no repair time. It must be reported in the log without
    // stopping the repair of the others.
    for (const char* ship : {"0", "1", "x", "2"})
        Context::Root().SetItem("fleet.slots." + std::string(ship) + ".health", 0.5f);
    yard.SetItem("repairing", ">/fleet");
    yard.SetItem("repairmod", 0.5f);
    const CapturedLog log;
    Say("a,5,repairfleet,0,30,0");
    // These are the times of the three ships, which "repairmod" halves to 5, 10 and 15 seconds, 30
    // in all.
    yard.SetItem("repairs", "10:20:30");  // the server may send this value last
    yardModule.OnPropertySet("repairs", std::string("10:20:30"));
    EXPECT_EQ(
        log.Lines().find("[ERROR] [RepairFleet] A fleet in repair has no ship in slot x") == std::string::npos, false);
    const auto health = [] {
        return Context::Root().Process("[fleet.slots.0.health] [fleet.slots.1.health] [fleet.slots.2.health]");
    };
    Wait(10);
    // After 10 seconds the first ship is finished, and the second has had 5 of its 10 seconds: 0.5
    // + 0.5 * 5 / 10 = 0.75. The third still waits.
    EXPECT_EQ(health(), "1 0.75 0.5");
    Say("a,5,repairfleet,0.33333334,30,0");  // sent again, since another player has helped with the work
    Wait(0);
    // A third of 30 seconds is the same moment as before, so no ship's health may jump or be
    // counted from its repaired value.
    EXPECT_EQ(health(), "1 0.75 0.5");
    Wait(21);
    EXPECT_EQ(health(), "1 1 1");
}

TEST_F(ModuleTest, KnowsHowLongARefundIsPossible) {
    ModuleController& lab = Make("12", "Lab1");
    const auto diary = New<Diary>(lab);
    // The numbers are the length of the refund period and the part of it that is over. A part of 1
    // leaves nothing, hence no timer, while 0.5 of 30 leaves 15 seconds and 0.5 of 60 leaves 30.
    Say("rf,12,30,1");
    EXPECT_FALSE(Context::Root().Exists("instances.base.12.refundTimer"));
    Say("rf,12,30,0.5");
    EXPECT_EQ(lab.GetRefundRemainingTime(), 15);
    Say("rf,12,60,0.5");
    EXPECT_EQ(Text("12.refundTimer.rem"), "30");
    Wait(31);
    EXPECT_EQ(lab.GetRefundRemainingTime(), 0);
    Say("rf,12,60,0");
    // Ends the period that the line before has just started.
    Say("rf,12,60,1");
    Wait(0);
    EXPECT_EQ(diary->Take(), "no refund; no refund; ");
}

TEST_F(ModuleTest, OffersTimeTokensOnceAfterAnOrderHasBegun) {
    // Records the requests for this dialog, so the test can count them.
    const DialogRequests<TimeTokensUsageDialogInitData> dialogs;
    ModuleController& lab = Make("12", "Lab1");
    lab.QueueTimeTokensUsagePopup();
    // Production isn't what the player has ordered, so the popup stays queued.
    Say("a,12,prod,0,60,0");
    Wait(1);
    EXPECT_EQ(dialogs.Asked().size(), 0u);
    Say("a,12,upgrade,0,60,0");
    // The upgrade has used up the queued popup, and a further activity must not open a second one.
    Say("a,12,repair,0,60,0");
    Wait(1);
    ASSERT_EQ(dialogs.Asked().size(), 1u);
    EXPECT_EQ(dialogs.Asked()[0]->BuildingContextPath, "/instances.base.12");
    const CapturedLog log;
    lab.QueueTimeTokensUsagePopup();
    // A refused bulk purchase and a denied action for this module each have to drop the queued
    // popup. Were one still queued, the 31 seconds below would log a timeout.
    Base->OnBulkPurchaseAccept.Raise(false);
    lab.QueueTimeTokensUsagePopup();
    doors::RootView::OnActionDenied.Raise("12", "busy");
    for (int i = 0; i < 31; ++i) Wait(1);
    EXPECT_EQ(log.Lines().find("TIMEOUT"), std::string::npos) << "a refused purchase must not be reported as a timeout";
    lab.QueueTimeTokensUsagePopup();
    for (int i = 0; i < 31; ++i) Wait(1);
    EXPECT_NE(log.Lines().find("TIMEOUT"), std::string::npos);
    // The popup was given up with the timeout, so an upgrade that begins afterwards must not open
    // it. The count stays at 1.
    Say("a,12,upgrade,0,60,0");
    Wait(1);
    EXPECT_EQ(dialogs.Asked().size(), 1u);
}

// ---- Random messages ----

namespace {

// What the random test expects of an activity. A module holds one activity for each priority, and
// the lowest number decides its look. An empty Look isn't compared, and an empty Queue means that
// no build queue is taken.
struct Activity {
    std::string_view Tag;
    int Priority;
    std::string_view Look, Queue;
};

// Equal priorities replace each other, such as "upgrade" and "craft". The research queue ends in
// the "techType" of Lab1. A priority above 5 marks a tag that the module doesn't know and must
// ignore.
constexpr Activity ACTIVITIES[] = {
    // clang-format off
    {"build", 3, "building", "build"}, {"upgrade", 3, "building", "build"}, {"concomp", 3, "building", "edit"},
    {"conship", 3, "active", "shipconstruction"}, {"research", 3, "active", "research_TAL"}, {"craft", 3, "active", "craft"},
    {"repairfleet", 4, "active", "repair"}, {"repair", 1, "", ""}, {"unpow", 2, "normal", ""}, {"prod", 4, "prodfull", ""},
    {"dying", 1, "normal", ""}, {"nonsense", 9, "", ""},
    // clang-format on
};

// Goes through the child nodes as well. It reports the key of the first infinite or undefined
// number and then stops. Such values could come from durations of 0 or a progress of 1e30.
bool HasOnlyNumbers(const Context& node) {
    for (std::string_view key : node.Keys()) {
        const ContextValue value = node.GetRawValue(key);
        if (const Context* child = value.Node() ? value.GetContext() : nullptr; child && !HasOnlyNumbers(*child))
            return false;
        if (float number = 0; value.IsNumber() && value.Read(number) && !std::isfinite(number))
            return ADD_FAILURE() << key << " isn't a finite number", false;
    }
    return true;
}

}  // namespace

TEST_F(ModuleTest, StaysConsistentAfterRandomServerLines) {
    // The fixed seed gives the same lines in each run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto pick = [&](auto... choices) { return std::array{choices...}[random() % sizeof...(choices)]; };

    struct Held {
        const Activity* Is;
        bool IsPaused;
    };

    // The map is sorted, so its first entry is the activity that decides the look, and walking
    // through it gives the order of the queue names.
    std::map<int, Held> held;  // by priority
    const CapturedLog log;
    Make("12", "Lab1");
    for (int step = 0; step < 20'000; ++step) {
        const Activity& activity = ACTIVITIES[random() % std::size(ACTIVITIES)];
        const std::string tag(activity.Tag);
        // Another activity with the same priority doesn't count as held. Production and dying have
        // no timer here: they stay when their time is over.
        const bool isHeld = held.contains(activity.Priority) && held[activity.Priority].Is == &activity,
                   hasTimer = tag != "prod" && tag != "dying";
        std::string line;
        switch (random() % 8) {
            case 0:
            case 1:
            case 2:
            case 3: {
                const std::string completed = pick("0", "0.5", "-1", "1", "1e30"),
                                  duration = pick("100", "1000", "0", "-5"), paused = pick("0", "1");
                line = "a,12," + tag + "," + completed + "," + duration + "," + paused;
                Say(line);
                if (activity.Priority > 5) break;
                // Reads the result from the text: "1" and "1e30" begin with a 1, and just "0" and
                // "-5" have fewer than three characters. A progress of "-1" isn't over.
                const bool isOver = completed[0] == '1' || duration.size() < 3;
                // A line that is already over starts nothing, but removes another activity of the
                // same priority. If the same activity is held, it stays until its own timer ends,
                // as in the upgrade test.
                if (!isOver || !hasTimer) held[activity.Priority] = {&activity, paused == "1"};
                else if (!isHeld) held.erase(activity.Priority);
                break;
            }
            case 4: {
                const std::string remaining = pick("0", "50", "100000", "-3");
                Say(line = "aa,12," + tag + "," + remaining);
                // A new remaining time can't start an activity, and means nothing to one without a
                // timer.
                if (!isHeld || !hasTimer) break;
                // Matches "-3", which ends the activity like "0" does. The other values also
                // resume a paused one.
                if (remaining.size() == 2 && remaining != "50") held.erase(activity.Priority);
                else if (remaining == "0") held.erase(activity.Priority);
                else held[activity.Priority].IsPaused = false;
                break;
            }
            case 5:
                Say(line = "ac,12," + tag);
                if (isHeld) held.erase(activity.Priority);
                // Cancelling a build disposes the module, so the test goes on with a new one that
                // holds nothing.
                if (isHeld && tag == "build") Make("12", "Lab1"), held.clear();
                break;
            case 6:
                if (random() % 2) {
                    // About one step in 16 comes here, some 12 seconds in all, while an activity
                    // that goes on has at least 50 seconds left. So no timer is expected to end.
                    Wait(0.01);
                    line = "a moment";
                } else {
                    // Longer than the largest duration of 1000, even after a line with 100000
                    // remaining seconds. What isn't paused and has a timer must be over.
                    Wait(5000);
                    line = "hours";
                    std::erase_if(held, [](const auto& entry) {
                        return !entry.second.IsPaused && entry.second.Is->Tag != "prod"
                            && entry.second.Is->Tag != "dying";
                    });
                }
                break;
            default: {
                const int power = pick(0, 1);
                // Power must not change which activities are held, so the model stays as it is.
                Base->FindObj<ModuleController>("12")->OnPropertySet("powered", power);
                line = "power " + ToText(power);
            }
        }
        std::string expected, names;
        for (const auto& [priority, entry] : held) expected += std::string(entry.Is->Tag) + " ";
        const ModuleController& module = *Base->FindObj<ModuleController>("12");
        for (std::string_view name : module.GetAllActiveQueueNames()) (names += name) += " ";
        // "idle" is always there and comes last, after the held activities by priority.
        ASSERT_EQ(names, expected + "idle ") << "after " << line;
        const std::string look = Text("12.visstate"),
                          focused = held.empty() ? "normal" : std::string(held.begin()->second.Is->Look);
        // A new module looks idle until something changes its look, so that state isn't compared.
        if (!focused.empty() && look != "idle") {
            ASSERT_EQ(look, focused) << "after " << line;
        }
        // Checks the free queues, too: one that an ended activity still occupied would block other
        // modules.
        for (std::string_view queue : BaseNames::BUILD_QUEUES) {
            const bool isTaken = std::ranges::any_of(
                held, [&](const auto& entry) { return entry.second.Is->Queue == queue; });
            ASSERT_EQ(Base->Queues().GetCurrentBuildingModule(queue), isTaken ? &module : nullptr)
                << queue << " after " << line;
        }
        if (step % 16 == 0) {
            ASSERT_TRUE(HasOnlyNumbers(*module.CurrentContext())) << "after " << line;
        }
    }
}

// ---- Listeners that dispose objects ----

namespace {

// Disposes its victim at the first event that it hears. An empty Victim afterwards proves that the
// event was raised.
struct Ender : ZelObject {
    void End() {
        // Victim is emptied before the call, because disposing may raise the same event again and
        // would otherwise lead back here.
        if (Victim) std::exchange(Victim, nullptr)->Dispose();
    }

    Ref<Disposable> Victim;
};

}  // namespace

TEST_F(ModuleTest, SurvivesListenersThatDisposeItOrItsBase) {
    struct Row {
        const char* Name;
        void (*Listen)(ModuleController& module, Ender* ender);
    };

    // The macro uses the event's name both as text for messages and as the member to listen to.
    // The lambdas capture nothing, so they convert to plain function pointers.
    static constexpr Row EVENTS[] = {
#define ON(EVENT) {#EVENT, [](ModuleController& module, Ender* ender) { module.EVENT.Add<&Ender::End>(ender); }}
        ON(OnActivityBegun),
        ON(OnActivityStateChange),
        ON(OnActivityRemoved),
        ON(OnQueuedModuleChange),
        ON(OnContextMenuStateChange),
        ON(OnIsPoweredChanged),
        ON(OnBaseProperty),
        ON(OnRefundExpired),
        ON(OnUpgraded),
        ON(OnDisposing),
        ON(OnDisposed),
#undef ON
    };
    for (const Row& row : EVENTS)
        for (const bool endsBase : {false, true})
            for (int first = 0; first < 3; ++first) {  // listens from the beginning, or only after some messages
                SCOPED_TRACE(std::string(row.Name) + (endsBase ? " ends the base" : " ends the module"));
                // Uses a base of its own, so that it can be disposed without touching the one that
                // the other tests use.
                const Ref<BaseController> base = New<BaseController>(nullptr);
                base->SetDefaultType<ModuleController>();
                const auto make = [&](const std::string& id) {
                    base->AddInstance({.Id = id, .Type = "Lab1", .Kind = "Module"});
                    return Ref(base->FindObj<ModuleController>(id));
                };
                // These references keep both objects in memory after they are disposed, so the
                // checks at the end can still ask them.
                const Ref<ModuleController> module = make("1"), other = make("2");
                const auto ender = New<Ender>();
                ender->Victim = endsBase ? Ref<Disposable>(base) : Ref<Disposable>(module);
                // The lines are chosen so that each listed event is still raised after the latest
                // start, which is before the fifth line. The last two dispose the module for the
                // events that accompany this.
                static constexpr const char* LINES[] = {"a,1,research,0,50,0", "a,1,upgrade,0,50,0",
                    "a,1,repair,0,50,0", "rf,1,5,0", "rf,1,5,1", "wait", "a,1,craft,0,50,0", "ac,1,craft",
                    "v,1,rc,Lasers", "v,1,uc,Lab1", "power", "a,1,build,0,50,0", "ac,1,build"};
                int said = 0;
                for (const char* line : LINES) {
                    if (said++ == first * 2) row.Listen(*module, ender.Get());
                    if (std::string_view(line) == "wait") {
                        Wait(100);
                        continue;
                    }
                    // The victim may already be gone. Then the remaining lines are skipped, but
                    // the waiting isn't.
                    if (auto* found = base->FindObj<ModuleController>("1")) {
                        const auto tokens = Split(line, ',');
                        if (tokens.size() == 1) found->OnPropertySet("powered", 0);
                        else if (line[0] == 'v') EXPECT_TRUE(found->DispatchEvent(tokens));
                        else EXPECT_TRUE(found->Dispatch(tokens));
                    }
                }
                EXPECT_TRUE(!ender->Victim) << "the event was never raised";
                EXPECT_TRUE(module->IsDisposed());
                // The neighbour must go on working if just the module was disposed, and must be
                // unreachable if its base was.
                EXPECT_EQ(base->DispatchToObject("2", Split("a,2,upgrade,0,50,0", ',')), !endsBase);
                base->Dispose();
                Wait(1);
                // Timers of the disposed module or base would still be counted here. This is
                // checked after both are gone and a second has passed.
                EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "") << "no timer must be left";
            }
}

}  // namespace qd
