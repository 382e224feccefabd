#pragma once
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Asks the ship factory for a design, of a new hull or for the refit of a ship, and waits for it. It answers once: by
// `OnOpened`, or by `OnFailed` when the server refuses or is much too late, of which the player is warned before. A
// design that comes after `OnFailed` is cancelled, so that none stays open.
class DesignRequest : public Disposable {
    using Text = std::string_view;
public:
    void Dispose() override;

    // False if another design is awaited, or the factory or the ship is missing.
    bool Ask(Text idOrType, bool isRefit);
    bool IsWaiting() const { return !mAwaited.empty(); }
    const std::string& Awaited() const { return mAwaited; }
    // the caller wants no design any more; this disposes itself once the server has answered or is too late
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
    static inline const DesignRequest* sLatest = nullptr;  // the server keeps only the design that was asked for last
};

}  // namespace qd
