#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Controllers/ObjectController.h"
#include <optional>

namespace qd {

class BaseController;
class BaseGatewayConnection;

// Mirrors one object of the player's base; its node is "instances.base.ID". Objects whose kind has no class of its own
// use this class.
class BaseObjectController : public ObjectController {
public:
    static constexpr std::string_view OBJECT_TALLY_PATH = "/objectCount";

    void Init() override;
    void Dispose() override;
    void OnPropertySet(std::string_view name, const Value& value) override { OnBaseProperty.Raise(name, value); }
    virtual void OnInitialBaseDataLoaded() {}

    // Null once the session has ended. Using this null `Ref` throws an exception, which only ends the handling of the
    // current line or click.
    Ref<BaseController> Controller() const;
    Ref<BaseGatewayConnection> Comms() const;  // sends the player's orders to the server

    Event<std::string_view, const Value&> OnBaseProperty;
private:
    void ChangeTally(int by);
    std::string mCountedTag;  // the tag under which the object is counted; empty: it isn't counted
};

// An object that stands on the grid of the base.
class BaseGridPositionableController : public BaseObjectController, public IGridPositionableController {
public:
    bool Dispatch(Tokens line) override;
    // Call this when the player has moved or turned the object. The object stays where the player has put it until the
    // server has handled the move. Then it takes the server's last position, and turns back if the server has refused a
    // turn.
    void AwaitPlace();

    // The view that lets the player drag the object sets these values.
    bool IsRevertingLocation = false, IsInOriginalOrientation = true;
private:
    void ResponseOnInstanceMoved(LineSubject, int x, int y);
    void OnAck();
    void OnDenied(std::string_view target, std::string_view reason);
    static const LineTable<BaseGridPositionableController> LINES;
    struct Move {
        int AckNumber, Rotation;
    };
    std::vector<Move> mMoves;  // moves that the server hasn't answered yet
    int mHeldRotation = 0;     // the last rotation that the server has accepted
    std::optional<Vector2> mToldPlace;
};

// How much the player has of one resource. The resource's definition contains a link to this object, by which texts can
// show the amount.
class BaseResourceController : public BaseObjectController {
public:
    static constexpr std::string_view STATIC_RESOURCE_PATH = "static.resource",
                                      STATIC_RESOURCE_REDIRECT = ">!/static.resource";
    void Init() override;
    void Dispose() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
};

}  // namespace qd
