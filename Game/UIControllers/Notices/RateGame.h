#pragma once
#include "Game/Doors/SupportInitData.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class BaseObjectController;
class RateGameController;

// Asks the player to rate the game when the server requests it. There is one object for each session.
class RateGame : public Disposable {
public:
    explicit RateGame(BaseController& base);
private:
    static constexpr Logger log{"RateGameFlowController"};
    void RegisterToRateGameController(BaseObjectController& made);
    void TriggerRateGame(std::string_view responseCode);
    void ShowRatePopup(std::string_view responseCode);
    void OnRateGamePopupResponse(std::string_view button, std::string_view responseCode);
    void OnGameReviewFormResult(ReviewResultType result, std::string_view responseCode);
    WeakRef<RateGameController> mController;
    bool mIsAsking = false;  // true from the server's request to the player's answer
};

}  // namespace qd
