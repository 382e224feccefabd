/*
 * Sends server lines to a base and checks the objects, build queues, time tokens and requests that
 * come out of them. Tell returns whether a line was taken, left by everyone or badly formed, and a
 * listener notes which objects and loading steps the base announces. Several tests let that
 * listener dispose an object or the whole base in the middle of a signal, because the code that
 * raised the signal must still be able to finish. Results are mostly read from the shared context
 * tree.
 */
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct BaseControllerTest : BaseTest {
    BaseControllerTest() {
        Define("Ore", {{"tag", "Resource"}});
        // The sizes are listed by rotation: a hut with rotation 1 is 3x2. Rotation 3 has no entry
        // and gets 2x2.
        for (const std::string type : {"Hut", "Hut2"})
            Define(type, {{"tag", "Module"}, {"name", type}, {"gridSize", "2x2,3x2"}});
        Define("Command1", {{"tag", "Outpost"}});
        Define("Lab1", {{"tag", "Research"}, {"name", "Lab"}});
        Base->OnNewBaseObject.Add<&Ear::ResponseOnObject>(Ears.Get());
        Base->OnInitialDataLoaded.Add<&Ear::ResponseOnLoaded>(Ears.Get());
    }

    struct Ear : Disposable {
        void ResponseOnObject(BaseObjectController& object) { Told += object.Id() + " "; }

        void ResponseOnLoaded(bool isAll) { Told += isAll ? "all " : "maps "; }

        void DisposeObject(BaseObjectController& object) { object.Dispose(); }

        void DisposeBase() { Scope->Dispose(); }

        void DisposeScoped() {  // disposes the base, or its first object
            // The temporary Ref holds the object until its Dispose has returned, even if the base
            // drops it meanwhile.
            if (Scope) Scope->Dispose();
            else Ref(Objects->FindFirstObj<BaseObjectController>())->Dispose();
        }

        std::string Told;
        // What the listener disposes when it is called: the base, or an empty object whose
        // disposal shows that a callback has run.
        Ref<Disposable> Scope;
        WeakRef<BaseController> Objects;
    };

    const Ref<Ear> Ears = New<Ear>();
};

}  // namespace

TEST_F(BaseControllerTest, CreatesObjectsFromServerLines) {
    // The rows share one base, so the first four create the objects that later rows and the checks
    // below rely on. A type without a definition is still taken, but an id or a type with a dot is
    // bad, since dots separate the parts of a context path.
    const struct {
        std::string_view Line, Result;
    } LINES[] = {
        // clang-format off
        {"t,1,Ore", "taken"}, {"t,2,Hut,1", "taken"}, {"t,3,Command1", "taken"}, {"t,4,Unheard", "taken"},
        {"t,5", "bad"}, {"t,,Hut", "bad"}, {"t,5.a,Hut", "bad"}, {"t,5,Hut.name", "bad"}, {"d,wide", "bad"}, {"q", "bad"},
        {"a,99,upgrade,0,10,0", "left"}, {"a", "bad"}, {"p,2,1", "bad"}, {"v,99,uc", "left"}, {"v,-1,ms", "left"}, {"v,-1,unheard", "left"}, {"v", "bad"},
        {"v,-1,gettut,x", "taken"}, {"x,1", "left"}, {"hs", "taken"},
        // clang-format on
    };

    for (const auto& row : LINES) EXPECT_EQ(Tell(row.Line), row.Result) << row.Line;
    EXPECT_EQ(Ears->Told, "1 2 3 4 all ");
    EXPECT_EQ(Base->FindObj<ModuleController>("2")->GridSize(), Vector2(3, 2));
    EXPECT_EQ(Base->GetMainBaseObject("Outpost"), Base->FindObj("3"));
    EXPECT_EQ(Shown("[instances.base.Ore.Id] [instances.base.Outpost.Id]"), "1 3");

    // The base keeps track of its Outpost, so after its disposal a null result is normal and
    // nothing is logged. "Store" is not kept at all, and asking for it is an error.
    const CapturedLog log;
    Base->FindObj("3")->Dispose();
    EXPECT_EQ(Base->GetMainBaseObject("Outpost"), nullptr);
    EXPECT_EQ(log.Reports(), "");
    EXPECT_EQ(Base->GetMainBaseObject("Store"), nullptr);
    EXPECT_NE(log.Reports(), "") << "a request for an object that the base doesn't keep must be reported";
    Tell("t,6,Hut,3");
    EXPECT_EQ(Base->FindObj<ModuleController>("6")->GridSize(), Vector2(2))
        << "a building without a size must get one, since players couldn't tap it otherwise";
}

TEST_F(BaseControllerTest, AnAnnouncedBuildingIsAPlacementUntilItIsConfirmed) {
    Tell("n,42,Hut");
    const auto* hut = Base->FindObj<ModuleController>("42");
    EXPECT_TRUE(hut->IsPlacement());
    Tell("t,42,Hut,1");
    EXPECT_EQ(Base->FindObj("42"), hut);
    EXPECT_FALSE(hut->IsPlacement());
    EXPECT_EQ(hut->GridRot(), 1);
    // The building is announced once, at its placement. The confirmation keeps the same object and
    // must not announce it again.
    EXPECT_EQ(Ears->Told, "42 ");
    Tell("t,42,Hut2");
    EXPECT_NE(Base->FindObj("42"), hut) << "a new type must replace the building that had this id";
    EXPECT_TRUE(hut->IsDisposed());
}

TEST_F(BaseControllerTest, ABuildQueueShowsTheBuildingThatOccupiesIt) {
    Tell("t,1,Hut");
    Tell("t,2,Lab1");
    Tell("a,1,upgrade,0,100,0");
    EXPECT_EQ(Base->Queues().GetCurrentBuildingModule("build"), Base->FindObj("1"));
    EXPECT_EQ(
        Shown(
            "[buildqueues.build.type] [buildqueues.build.contype] [buildqueues.build.building.Id] [buildqueues.build.build.duration]"),
        "Hut upgrade 1 100");
    EXPECT_EQ(Base->Queues().GetShortestQueue(), "/buildqueues.build.build");
    Tell("t,3,Hut2");
    Tell("a,3,upgrade,0,50,0");
    // The end of the first upgrade arrives only after building 3 has taken over the queue.
    Tell("ac,1,upgrade");
    EXPECT_EQ(Base->Queues().GetCurrentBuildingModule("build"), Base->FindObj("3"))
        << "the first building's end must not free a queue that another building uses";
    Base->FindObj("3")->Dispose();
    EXPECT_FALSE(Base->Queues().GetCurrentBuildingModule("build"));
    EXPECT_EQ(Shown("[buildqueues.build.type]"), "none");
}

TEST_F(BaseControllerTest, SurvivesListenersThatDisposeNewObjectsOrTheBase) {
    // This listener disposes the object while it is being announced. The line must still count as
    // taken, and the base must not keep the dead object.
    Base->OnNewBaseObject.Add<&Ear::DisposeObject>(Ears.Get());
    EXPECT_EQ(Tell("t,1,Hut"), "taken");
    EXPECT_EQ(Tell("t,2,Ore"), "taken");
    EXPECT_EQ(Base->AllObjects().size(), 0u);
    Base->OnNewBaseObject.RemoveAll(Ears.Get());
    Tell("t,1,Hut");
    Tell("t,2,Ore");
    Ears->Scope = Base;
    Base->OnInitialDataLoaded.Add<&Ear::DisposeBase>(Ears.Get());
    EXPECT_EQ(Tell("hs"), "taken");
    EXPECT_EQ(Base->AllObjects().size(), 0u);
    // Gives up the strong reference to the base, which the listener would otherwise keep.
    Ears->Scope = nullptr;
}

TEST_F(BaseControllerTest, DoesNotReportObjectsDisposedDuringTheirCreation) {
    Define("Hour", {{"tag", "TimeToken"}});
    Base->OnTimeTokenCreated.Add<&Ear::DisposeScoped>(Ears.Get());
    // The token's own signal comes before the general one for new objects, so after a disposal the
    // general one must stay silent and `Told` empty. The case that disposes the whole base comes
    // last, because the other one needs a working base.
    for (const bool endsBase : {false, true}) {
        Ears->Scope = endsBase ? Base : nullptr;
        Ears->Objects = Base.Get();
        EXPECT_EQ(Tell("t,7,Hour"), "taken");
        EXPECT_EQ(Ears->Told, "");
        EXPECT_EQ(Base->AllObjects().size(), 0u);
    }
    Ears->Scope = nullptr;
}

TEST_F(BaseControllerTest, HasTheSameContentAfterReloading) {
    const auto load = [&] {
        for (const std::string_view line :
            {"t,1,Ore", "t,2,Hut", "t,3,Command1", "t,4,Lab1", "a,2,upgrade,0,100,0", "hs"})
            Tell(line);
        return Shown(
            "[objectCount.tag.Module] [objectCount.type.ModuleController] [objectCount.tag.Resource] [buildqueues.build.buildingId] [instances.base.Outpost.Id]");
    };
    const std::string first = load();
    // One module counted by its tag and once more by its class, one resource, building 2 in the
    // queue and outpost 3. Counters that survived Clear would give higher numbers on the second
    // load.
    EXPECT_EQ(first, "1 1 1 2 3");
    Base->Clear();
    EXPECT_EQ(Shown("[objectCount.tag.Module] [buildqueues.build.type]"), "0 none");
    EXPECT_EQ(load(), first);
}

TEST_F(BaseControllerTest, ATimeTokenFitsOnlyItsQueueAndProducts) {
    Context& root = Context::Root();

    const struct {
        std::string_view Queue, Race, Process;
        bool IsValid;
    } ROWS[] = {
        {"upgrade", "", "upgrade", true},
        {"upgrade", "", "research", false},
        {"research", "tal,nal", "research", true},
        {"research", "wel", "research", false},
        {"refitship", "", "conship", false},
    };

    root.SetItem("objects.product.race", "nal");
    for (const auto& row : ROWS) {
        // Without this, a row that names no race would keep the condition of the row before it. A
        // condition can list several races: "tal,nal" fits the product's "nal", "wel" doesn't.
        root.ClearData("objects.token");
        root.SetItem("objects.token.queue", row.Queue);
        if (!row.Race.empty()) root.SetItem("objects.token.conditions.first.race", row.Race);
        EXPECT_EQ(TimeTokens::IsTimeTokenValidForQueue(
                      *root.Exists("objects.token"), root.Exists("objects.product"), row.Process, ""),
            row.IsValid)
            << row.Queue << " " << row.Race;
    }
    for (const int lab : {1, 2}) {
        const std::string queue = "buildqueues.research_" + ToText(lab), building = queue + ".building.";
        root.SetItem(queue + ".contype", "research");
        root.SetItem(building + "Id", lab);
        root.SetItem(building + "health", 1.f);
        root.SetItem(building + "powered", lab == 2 ? 1 : 0);
        root.SetItem(building + "activeProcess.tag", "research");
        root.SetItem(building + "product.race", "nal");
    }
    // The last row left the token without a race condition, so the queue alone decides here. Both
    // laboratories are doing research, and they differ only in their id and their power.
    root.SetItem("objects.token.queue", "research");
    EXPECT_EQ(TimeTokens::FindBuildingFor(*root.Exists("objects.token")), "/instances.base.2")
        << "a laboratory without power must be skipped";
}

TEST_F(BaseControllerTest, RequestsADamageResistanceOnceAndAlwaysCallsBack) {
    // Entries keep their place in the list: "ion" is found at 3, although "plasma" at 1 is left
    // out.
    Base->Requests().ResponseOnDamageResistance("hard", "laser:0.5;plasma:1.5;none;ion:0.25");
    EXPECT_EQ(Shown("[meta.damageResistance.keys.hard.0.res] [meta.damageResistance.keys.hard.3.res]"), "0.5 0.25");
    EXPECT_FALSE(Context::Root().Exists("meta.damageResistance.keys.hard.1"));
    const auto ask = [&](const char* key) {  // when this is answered, it disposes `Scope`
        const auto asker = New<Ear>();
        asker->Scope = New<Disposable>();
        Base->Requests().RequestDamageResistance(key, Call::Make<&Ear::DisposeBase>(asker.Get()));
        return asker;
    };
    TakeOrders();
    // The second request for "a" must join the first, so only one order for "a" goes out, but its
    // answer has to call back both askers.
    const Ref<Ear> askers[] = {ask("a"), ask("a"), ask("b")};
    EXPECT_EQ(TakeOrders(), "drd a\ndrd b\n");
    EXPECT_FALSE(askers[0]->Scope->IsDisposed() || askers[1]->Scope->IsDisposed());
    Tell("drd,a,ion:0.5");
    EXPECT_TRUE(askers[0]->Scope->IsDisposed() && askers[1]->Scope->IsDisposed() && !askers[2]->Scope->IsDisposed());
    // Reports a failure instead of an answer. The asker must be called back all the same, or it
    // would wait forever.
    Tell("drdf,b");
    EXPECT_TRUE(askers[2]->Scope->IsDisposed());
    Base->Dispose();  // a dialog can still use the base after that
    Ears->Scope = New<Disposable>();
    Base->Requests().RequestDamageResistance("soft", Call::Make<&Ear::DisposeBase>(Ears.Get()));
    EXPECT_TRUE(Ears->Scope->IsDisposed()) << "a request must be answered even if the base is disposed";
}

}  // namespace qd
