#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseController;

// Finds out the contents of boxes that the server changes while the game runs ("adminPanelBox"), as the definitions
// don't have them. It asks the server for one box after another, and writes the answer to "contents" of the box's
// definition. The base makes this object; main thread.
class MysteryBoxContentsLinker : public Disposable {
    using Text = std::string_view;
public:
    // seconds; `MAX_WAIT` is for the server's answer
    static constexpr double DELAY_BETWEEN_QUERIES = 1, MAX_WAIT = 10;

    explicit MysteryBoxContentsLinker(BaseController& base);
    void Dispose() override;
    // Calls back with the type once its contents are known. It never calls back for types that the server isn't asked
    // for.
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
    std::vector<PendingBoxData> mPendingBoxes;  // the first one is the box for which the server was asked
    std::string mCurrentQuery;
    // Runs until the next query may be sent, or until the client stops waiting for an answer.
    RunningTimer mTimer;
};

}  // namespace qd
