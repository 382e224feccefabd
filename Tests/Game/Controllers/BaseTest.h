#pragma once
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

// A player's base to which the test is the server: the fixture for everything that stands in one.
//
//     struct BeaconTest : BaseTest {};
//     Define("Beacon1", {{"tag", "Beacon"}, {"power", 5}});
//     EXPECT_EQ(Tell("t,7,Beacon1"), "taken");
//     Wait(3);
//     EXPECT_EQ(Shown("[instances.base.7.shownColor]"), "red");
class BaseTest : public ScopeTest {
protected:
    BaseTest() { Base->OnDataReady(); }
    ~BaseTest() override {
        Base->Dispose();
        doors::RootView::OnFullBaseDataLoaded.Raise();  // ends orders that still wait: their timers hold them
    }
    // Gives the base a line as the server sends it. For properties there is `Set`. The result is "taken", "left" if the
    // line is for others, or "bad" if it can't be read.
    std::string Tell(std::string_view line) const {
        try {
            return Base->Dispatch(Split(line, ',')) ? "taken" : "left";
        } catch (const BadLine&) {
            return "bad";
        }
    }
    template <class T> void Set(const std::string& id, const std::string& name, const T& value) const {
        Context::Root().SetItem("instances.base." + id + "." + name, value);
        Base->SetObjectProperty(id, name, value);
    }
    // Makes the object of the line "t,ID,TYPE". Its kind is the tag of its definition, unless one is given.
    template <class T = BaseObjectController> T& Make(
        std::string_view id, std::string_view type, std::string_view kind = {}) const {
        Base->AddInstance({.Id = id, .Type = type, .Kind = kind});
        return dynamic_cast<T&>(*Ref(Base->FindObj(id)));
    }
    // What the player has ordered since the last time, a line each.
    std::string TakeOrders() const { return ScopeTest::TakeOrders("BaseGatewayConnection: "); }

    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*Provider));
};

}  // namespace qd
