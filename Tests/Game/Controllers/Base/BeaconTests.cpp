// The example in Docs/WriteAController.md. A test checks that the page shows the same code.
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Mirrored.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

class BeaconController : public BaseObjectController {
public:
    void Init() override {
        BaseObjectController::Init();                                                 // the base class comes first
        Write({{"reach", 2 * Node().GetValueOrElse("type.power", 0)}, {"uses", 0}});  // the values of a new beacon
    }

    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line); }

    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    void OnPropertySet(std::string_view name, const Value& value) override {  // the value is already in the data tree
        BaseObjectController::OnPropertySet(name, value);
        PROPERTIES.Dispatch(*this, name, value);
    }

    void Light() { Comms()->Command(Id(), "li"); }  // the player's order

    Event<> OnLit;
private:
    void ResponseOnLit(LineSubject, int seconds) {
        mColor.Set("white");
        mGlow.Start(seconds, 0, Call::Make<&BeaconController::ResponseOnDark>(this));
        // must be the last line, since a handler can dispose the beacon
        OnLit.Raise();
    }

    void ResponseOnDark() { mColor.Set("grey"); }

    void ResponseOnColor(std::string_view color) { mColor.Set(std::string(color)); }

    static const LineTable<BeaconController> LINES, EVENTS;
    static const PropertyTable<BeaconController> PROPERTIES;
    // the value "instances.base.7.shownColor", with its initial value
    Mirrored<std::string> mColor{*this, "shownColor", "grey"};
    Countdown mGlow{*this, "glow"};  // writes "glow.rem" and "glow.cur"
};

const LineTable<BeaconController> BeaconController::LINES{
    {decltype(LINES)::On<&BeaconController::ResponseOnLit>("a")},  // the message "a,ID,SECONDS"
};
const LineTable<BeaconController> BeaconController::EVENTS(
    {
        // the message "v,ID,d": the server has removed the beacon
        {decltype(EVENTS)::On<&BeaconController::Dispose>("d")},
    },
    2);
const PropertyTable<BeaconController> BeaconController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BeaconController::ResponseOnColor>("color")},  // the message "s,ID,color,red"
};

struct BeaconTest : BaseTest {
    BeaconTest() {
        Base->Register<BeaconController>("Beacon");
        Define("Beacon1", {{"tag", "Beacon"}, {"power", 5}});
        Tell("t,7,Beacon1");
    }
};

}  // namespace

TEST_F(BeaconTest, GlowsUntilItsTimeIsOver) {
    EXPECT_EQ(Shown("[instances.base.7.shownColor] [instances.base.7.reach]"), "grey 10");
    EXPECT_EQ(Tell("a,7,long"), "bad");
    EXPECT_EQ(Tell("a,7,30"), "taken");
    Wait(10);
    EXPECT_EQ(Shown("[instances.base.7.shownColor] [instances.base.7.glow.rem]"), "white 20");
    Set("7", "color", "red");
    EXPECT_EQ(Shown("[instances.base.7.shownColor]"), "red");
    Wait(21);
    EXPECT_EQ(Shown("[instances.base.7.shownColor]"), "grey");
}

TEST_F(BeaconTest, SendsTheOrderToLightAndIsRemovedByTheServer) {
    Base->FindObj<BeaconController>("7")->Light();
    EXPECT_EQ(TakeOrders(), "c 7 li\n");
    EXPECT_EQ(Tell("v,7,d"), "taken");
    EXPECT_EQ(Base->FindObj("7"), nullptr);
}

// ---- Another scope ----

namespace {
class HarbourController;
inline Slot<Ref<HarbourController>()> Harbour;  // belongs in Game/Doors/RootView.h

class HarbourController : public GameController {
public:
    HarbourController() : GameController("instances.harbour") {  // the path of its objects in the data tree
        // The kinds of its objects. Kinds with a class of their own need `Register`.
        SetDefaultType<ObjectController>();
        Harbour.SetObject(this);
        if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
            comms->On("alli client ").Set<&HarbourController::DispatchText>(this);
    }

    std::string_view ControllerTypeName() const override { return "HarbourController"; }

    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }

    bool IsOpen() const { return mIsOpen; }
private:
    void ResponseOnOpened(bool isOpen) { mIsOpen = isOpen; }

    static const LineTable<HarbourController> LINES;
    bool mIsOpen = false;
};

const LineTable<HarbourController> HarbourController::LINES{
    {decltype(LINES)::On<&HarbourController::ResponseOnOpened>("open")}};
}  // namespace

TEST(HarbourController, ReadsLinesOfItsServiceAndSkipsBrokenOnes) {
    Context::Init();
    const CapturedLog log;
    const auto provider = New<GameServiceProvider>();
    const auto comms = New<PelorixGatewayConnection>(*provider);
    const auto harbour = New<HarbourController>();
    provider->OnPelorixMessage.Raise("alli client t,7,Ship\ns,7,name,Ann\ni,7,crew,many\nopen,1\n");
    EXPECT_EQ(Context::Root().Process("[instances.harbour.7.name:N]"), "Ann");
    EXPECT_NE(Harbour()->FindObj("7"), nullptr);
    EXPECT_TRUE(harbour->IsOpen()) << "a line that can't be read must not stop the lines after it";
    EXPECT_NE(log.Lines().find("HarbourController can't read a line that begins with \"i\""), std::string::npos)
        << log.Lines();
    harbour->Dispose();
    provider->Dispose();
}

}  // namespace qd
