#pragma once
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Asks the ship factory for a design, either for a new hull or for the refit of a ship. Raises `OnOpened` when the
// design opens, or `OnFailed` if the server refuses or hasn't answered after a long time. A design that opens after
// `OnFailed` is cancelled.
class OpenDesignRequest : public Disposable {
    using Text = std::string_view;
public:
    void Dispose() override;

    // Returns false if an earlier request still waits, or if there is no such factory or ship.
    bool Ask(Text idOrType, bool isRefit);
    bool IsWaiting() const { return !mAwaited.empty(); }
    const std::string& Awaited() const { return mAwaited; }
    // Call it when the design isn't needed any more. This object disposes itself once the server has answered, or has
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
    // The latest request. The server keeps only the design of this request.
    static inline const OpenDesignRequest* sLatest = nullptr;
};

}  // namespace qd
