#pragma once
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// A player's base to which the test is the server: the fixture for everything that stands in one.
//
//     struct BeaconTest : BaseTest {};
//     Define("Beacon1", {{"tag", "Beacon"}, {"power", 5}});
//     EXPECT_EQ(Tell("t,7,Beacon1"), "taken");
//     Wait(3);
//     EXPECT_EQ(Shown("[instances.base.7.shownColor]"), "red");
class BaseTest : public testing::Test {
protected:
    BaseTest() { Base->OnDataReady(); }
    ~BaseTest() override {
        Base->Dispose();
        mProvider->Dispose();
    }
    // The definition "objects.TYPE".
    static void Define(const std::string& type, std::initializer_list<std::pair<std::string_view, ContextValue>> values) {
        const Ref<Context> definition = Context::Root().Get("objects." + type);
        if (!definition->Item("type")) definition->SetItem("type", type);
        for (const auto& [key, value] : values) definition->SetItem(key, value);
    }
    // A line as the server sends it; for properties there is `Set`. "taken", "left" to others, or "bad": it costs itself alone.
    std::string Tell(std::string_view line) const {
        try {
            return Base->Dispatch(Split(line, ',')) ? "taken" : "left";
        } catch (const BadLine&) { return "bad"; }
    }
    template <class T> void Set(const std::string& id, const std::string& name, const T& value) const {
        Context::Root().SetItem("instances.base." + id + "." + name, value);
        Base->SetObjectProperty(id, name, value);
    }
    // What the server names by "t,ID,TYPE", perhaps of a kind that the definition doesn't say.
    template <class T = BaseObjectController> T& Make(std::string_view id, std::string_view type, std::string_view kind = {}) const {
        Base->AddInstance({.Id = id, .Type = type, .Kind = kind});
        return dynamic_cast<T&>(*Ref(Base->FindObj(id)));
    }
    void Wait(double seconds) {                         // and a frame
        Time.Advance(seconds);
        MainThread::RunPosted();
        TimeManager::Update();
        Scheduler::Inst().Update();
    }
    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }       // as on a label
    // What the player has ordered since the last time, a line each.
    std::string TakeOrders() const {
        constexpr std::string_view BEGINNING = "BaseGatewayConnection: ";
        const std::string lines = Log.Lines();
        std::string orders;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(BEGINNING); at != line.npos) (orders += line.substr(at + BEGINNING.size())) += '\n';
        Log.Clear();
        return orders;
    }

    Clock::Manual Time;
    mutable CapturedLog Log;
private:
    // Before the base.
    struct Beginning { Beginning() { Context::Init(); Scheduler::RecreateSingleton(); TimeManager::Update(); } } mBeginning;
    const Ref<GameServiceProvider> mProvider = New<GameServiceProvider>();
protected:
    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*mProvider));
};

}  // namespace qd
