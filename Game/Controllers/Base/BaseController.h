#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/GameController.h"

namespace qd {

// The player's base: one controller for each of its objects, at "instances.base". Main thread.
class BaseController : public GameController {
public:
    static constexpr std::string_view INSTANCE_CONTEXT_PATH = "instances.base";

    explicit BaseController(Ref<BaseGatewayConnection> baseComms);
    std::string_view ControllerTypeName() const override { return "BaseController"; }
    Context* CurrentContext() const override { return mInstancesContext.Get(); }
    int MapId() const override;
    void Dispose() override;
    BaseGatewayConnection* BaseComms() const { return mBaseComms.Get(); }

private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseController>();
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<Context> mInstancesContext;
};

}  // namespace qd
