/*
 * Requests views from a ViewSwitcher and counts the connections that stay open. A request holds
 * its connection until a view takes it over or the request is dropped, so the count shows whether
 * something was kept too long. The events of the switcher are noted as text to check their order.
 */
#include "Game/Controllers/GameController.h"
#include "Game/Doors/Views.h"
#include "Game/Session/PowerSaving.h"
#include "Game/Session/ViewSwitcher.h"
#include "Platform/Base/EnumNames.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

namespace {

struct EmptyScope : GameController {
    EmptyScope() : GameController("instances.empty") {}

    std::string_view ControllerTypeName() const override { return "EmptyScope"; }
};

// Imitates a connection that a view needs. `sOpen` is the number of open ones.
struct Connection : ZelObject {
    Connection() { ++sOpen; }

    ~Connection() override { --sOpen; }

    inline static int sOpen = 0;
};

// The view shares the connection with its request and keeps it open for as long as the view lives.
struct EmptyView : CommonView {
    explicit EmptyView(Ref<Connection> held) : CommonView(*New<EmptyScope>()), Held(std::move(held)) {}

    void Init(Ref<Worker>) override {}

    void Update(float) override {}

    Ref<Connection> Held;
};

struct Listener : ZelObject {
    // The new type must be announced while no view is current; otherwise "too late" appears in the
    // text.
    void OnType(ViewType view) { Heard += std::string(EnumName(view)) + (ISceneView::Current() ? " too late," : ","); }

    void OnComplete() { Heard += "complete,"; }

    std::string Heard;
};

}  // namespace

TEST(ViewSwitcher, DroppedRequestsReleaseTheirConnections) {
    DialogStage stage(320, 200, DialogStage::Texts::NONE);
    // A fixed battery level keeps the real one of the machine out of the test. It is set back to
    // -1 at the end.
    PowerSaving::ForceBatteryLevel = 1;
    const auto switcher = New<ViewSwitcher>();
    const auto listener = New<Listener>();
    doors::Views::OnViewTypeChanged.Add<&Listener::OnType>(listener.Get());
    doors::Views::OnViewSwitchComplete.Add<&Listener::OnComplete>(listener.Get());
    const auto request = [](ViewType kind, int mapId) {
        // The connection is made together with the request, not when Make runs, so even a request
        // that never gets a view has opened one.
        doors::Views::RequestView(
            {.Kind = kind, .MapId = mapId, .Make = [held = New<Connection>()] { return New<EmptyView>(held); }});
    };
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) switcher->Update(0.02f), stage.Stage.Frame();
    };
    request(ViewType::Planet, 301);
    request(ViewType::Sector, 300);  // directly after the first request
    run(1);
    // Two requests came in before the first update. The one for the planet has been dropped with
    // its connection, and its type is never announced.
    EXPECT_EQ(Connection::sOpen, 1);
    run(8);
    EXPECT_EQ(std::exchange(listener->Heard, ""), "Sector,complete,");
    EXPECT_EQ(doors::Views::CurrentMapId(), 300);
    EXPECT_FALSE(doors::Views::ChangeViewPending());
    EXPECT_EQ(Connection::sOpen, 1);  // the connection of the visible view

    request(ViewType::Combat, ViewRequest::NO_MAP);
    run(9);
    EXPECT_EQ(std::exchange(listener->Heard, ""), "Combat,");
    EXPECT_EQ(doors::Views::CurrentMapId(), ViewRequest::NO_MAP);
    // After the same nine frames as before, the combat view is still pending, but the connection
    // of the old view is already closed.
    EXPECT_TRUE(doors::Views::ChangeViewPending());
    EXPECT_EQ(Connection::sOpen, 1);

    request(ViewType::Planet, 301);
    // The last request hasn't been seen by an update yet. Dispose must release its connection as
    // well as the one of the combat view.
    switcher->Dispose();
    run(1);
    EXPECT_EQ(Connection::sOpen, 0);
    PowerSaving::ForceBatteryLevel = -1;
}

}  // namespace qd
