#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseController;

// Some boxes are packed anew while the game runs ("adminPanelBox"): the definitions don't know what is in them. This
// asks the server, for one box after another, and writes the answer into the definition's "contents". Made by the base;
// main thread.
class MysteryBoxContentsLinker : public Disposable {
    using Text = std::string_view;
public:
    static constexpr double DELAY_BETWEEN_QUERIES = 1, LONGEST = 10;  // seconds; `LONGEST` to wait for an answer

    explicit MysteryBoxContentsLinker(BaseController& base);
    void Dispose() override;
    // Calls with the type once its contents are known; never for a type that needn't or can't be asked for.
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
    std::vector<PendingBoxData> mPendingBoxes;  // the first is asked for
    std::string mCurrentQuery;
    // Runs until the next query, or until nobody waits for this one any more.
    RunningTimer mTimer;
};

}  // namespace qd
