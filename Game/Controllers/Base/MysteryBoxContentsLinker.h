#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseController;

// Finds out what is in boxes that are packed anew while the game runs ("adminPanelBox"), as the definitions don't know
// it. This asks the server for one box after another, and writes the answer into the definition's "contents". The base
// makes it; main thread.
class MysteryBoxContentsLinker : public Disposable {
    using Text = std::string_view;
public:
    static constexpr double DELAY_BETWEEN_QUERIES = 1, MAX_WAIT = 10;  // seconds; `MAX_WAIT` to wait for an answer

    explicit MysteryBoxContentsLinker(BaseController& base);
    void Dispose() override;
    // Calls back with the type once its contents are known. For types that needn't or can't be asked for, it never
    // calls.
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
    std::vector<PendingBoxData> mPendingBoxes;  // the server has been asked for the first one
    std::string mCurrentQuery;
    // Runs until the next query may be sent, or until the wait for this one's answer ends.
    RunningTimer mTimer;
};

}  // namespace qd
