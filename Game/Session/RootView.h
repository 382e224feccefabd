#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class BaseGatewayConnection;
class GameState;

// What one session shows of the game: it holds the player's scopes, hands them the lines that the session itself doesn't take, and
// switches views. Made once the connection's channels are there, disposed with the session. Main thread.
class RootView : public Disposable {
public:
    RootView(Ref<BaseGatewayConnection> baseComms, Ref<GameState> gameState);
    void Dispose() override;

    void OnGameStateReady();                            // the definitions are there
    void OnDataReady();                                 // so is all else: the base may be asked for
    void Update(float dt);                              // once a frame
    void DisposeView();                                 // the scene goes, in a frame before the rest

    // Throws `BadLine`; a line that nobody wants is dropped.
    void DispatchBase(Tokens line);
    // After the value was written into the tree.
    void OnBasePropertySet(std::string_view id, std::string_view name, const Value& value, bool isInstanceProperty);

    const Ref<BaseController>& Base() const { return mBaseController; }
private:
    Ref<BaseGatewayConnection> mBaseComms;
    Ref<GameState> mGameState;
    Ref<BaseController> mBaseController;
};

}  // namespace qd
