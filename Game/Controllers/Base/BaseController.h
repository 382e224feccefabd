#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/GameController.h"

namespace qd {

// The player's base: one controller for each of its objects, at "instances.base". Main thread.
class BaseController : public GameController {
public:
    static constexpr std::string_view INSTANCE_CONTEXT_PATH = "instances.base";

    explicit BaseController(Ref<BaseGatewayConnection> baseComms, Ref<class GameState> gameState = nullptr);
    std::string_view ControllerTypeName() const override { return "BaseController"; }
    Context* CurrentContext() const override { return mInstancesContext.Get(); }
    int MapId() const override;
    void Dispose() override;
    // SHIM
    void Init();
    void OnDataReady() {}
    void RefreshInstancesContext() {}
    void Update(float) {}
    bool DispatchBase(Tokens line);
    void OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstance);
    bool InitialDataLoaded() const { return mLoaded; }
    bool DataRequested = false;
    Event<bool> OnInitialDataLoaded;
    Event<BaseObjectController&> OnNewBaseObject;
    bool mLoaded = false;
    BaseGatewayConnection* BaseComms() const { return mBaseComms.Get(); }

private:
    static constexpr Logger log = Log::GetLoggerForClass<BaseController>();
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<Context> mInstancesContext;
};

}  // namespace qd
