#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseController;

// Finds out what some mystery boxes contain. The server may change the contents of these boxes at any time, so the
// definitions don't have them. This class asks the server for one box after another. Main thread.
class MysteryBoxContentsLinker : public Disposable {
    using Text = std::string_view;
public:
    // Both in seconds. `MAX_WAIT` is the time within which the server has to answer.
    static constexpr double DELAY_BETWEEN_QUERIES = 1, MAX_WAIT = 10;

    explicit MysteryBoxContentsLinker(BaseController& base);
    void Dispose() override;
    // `callback` is called with the box type once its contents are known. It is never called for types whose contents
    // don't have to be requested.
    void RequestUpdateBoxContents(Text boxType, Ref<CallWith<Text>> callback);
private:
    static constexpr Logger log = Log::GetLoggerForClass<MysteryBoxContentsLinker>();
    struct PendingBoxData {
        std::string BoxType;
        std::vector<Ref<CallWith<Text>>> Callbacks;
    };
    void StartNextQuery();
    void Wait(double seconds);
    void ResponseOnMysteryBoxInfo(const MysteryBoxData& data);
    WeakRef<BaseController> mBaseController;
    std::vector<PendingBoxData> mPendingBoxes;  // the query for the first one was sent
    std::string mCurrentQuery;
    // Ends when the next query may be sent, or when the server's answer is overdue.
    RunningTimer mTimer;
};

}  // namespace qd
