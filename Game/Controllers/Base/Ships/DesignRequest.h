#pragma once
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Asks the ship factory for a design, of a new hull or for the refit of a ship, and waits for it. Exactly one event
// follows: `OnOpened`, or `OnFailed` if the server refuses or takes far too long. In the latter case the player is
// warned before. A design that comes after `OnFailed` is cancelled, so that none stays open.
class DesignRequest : public Disposable {
    using Text = std::string_view;
public:
    void Dispose() override;

    // False if the request already waits for another design, or if the factory or the ship is missing.
    bool Ask(Text idOrType, bool isRefit);
    bool IsWaiting() const { return !mAwaited.empty(); }
    const std::string& Awaited() const { return mAwaited; }
    // Call it when the design isn't needed any more. The request disposes itself once the server has answered or has
    // taken too long.
    void Leave();

    Event<EditHullController&> OnOpened;
    Event<> OnFailed;
private:
    void OnNewEditHull(Text id);
    void OnActionDenied(Text id, Text reason);
    void OnTimeout();
    void StartTimer(double seconds);
    void HideNoAnswer();
    bool IsAnswerTo(const EditHullController& design, const std::string& awaited) const;
    std::string mAwaited, mGivenUp, mFactoryId;
    bool mIsLeft = false, mIsNoAnswerShown = false;
    RunningTimer mTimer;
    // the latest request; the server keeps only the design of this one
    static inline const DesignRequest* sLatest = nullptr;
};

}  // namespace qd
