#pragma once
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

// For tests of objects in the player's base. The test takes the place of the server.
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
        // ends orders that still wait for an answer, since their timers keep them alive
        doors::RootView::OnFullBaseDataLoaded.Raise();
    }
    // Sends a message to the base; for properties there is `Set`. Returns "taken", "left" if the message isn't for the
    // base, or "bad" if it can't be read.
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
    // Creates an object as the message "t,ID,TYPE" does. By default, its kind is the tag of its definition.
    template <class T = BaseObjectController> T& Make(
        std::string_view id, std::string_view type, std::string_view kind = {}) const {
        Base->AddInstance({.Id = id, .Type = type, .Kind = kind});
        return dynamic_cast<T&>(*Ref(Base->FindObj(id)));
    }
    // Returns the player's orders since the last call, one on each line.
    std::string TakeOrders() const { return ScopeTest::TakeOrders("BaseGatewayConnection: "); }

    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*Provider));
};

}  // namespace qd
