#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// A view without a loading step of its own, so the worker reports an error when it begins.
struct UnknownView : ZelObject, ISceneView {
    ScrollCamera* GetScrollCamera() const override { return nullptr; }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2&, SceneObject&) override {}

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen; }
};

TEST(ViewSwitchWorker, AFallbackReplacesFailedOrEndlessWork) {
    CapturedLog log;
    const auto view = New<UnknownView>();
    ISceneView::Current.SetObject(view.Get());
    using Utils = ViewSwitchWorkerUtils;
    const auto never = [] { return New<SkipWorker>(1000); };
    const auto fails = [] { return New<FailWorker>("no fleet is followed"); };

    // `Results` has a letter for each second: "r" is running, "c" complete, "f" failed.
    const struct {
        const char* Name;
        Ref<Worker> Work;
        const char* Results;
        bool BeginsDefault;
    } ROWS[] = {
        {"a fallback for slow work, and the work ends in time", Utils::CreateDefaultFallback(New<SkipWorker>(2), 5),
            "rc", false},
        {"a fallback for slow work, and the work never ends", Utils::CreateDefaultFallback(never(), 2), "rrf", true},
        {"a fallback for slow work, and the work fails", Utils::CreateDefaultFallback(fails(), 2), "f", false},
        {"a fallback for failures, and the work fails", Utils::CreateDefaultTryOrFail(fails()), "f", true},
        {"a fallback for failures, and the work ends", Utils::CreateDefaultTryOrFail(New<SkipWorker>(2)), "rc", false},
        {"a fallback for both, and the work never ends", Utils::CreateDefaultTimeoutOrFail(never(), 2), "rrf", true},
    };

    Clock::Manual clock;
    TimeManager::Update();
    for (const auto& row : ROWS) {
        log.Clear();
        std::string results;
        for (size_t i = 0; i < std::string_view(row.Results).size(); ++i) {
            clock.Advance(1);
            TimeManager::Update();
            results += "rcf"[static_cast<size_t>(row.Work->DoWork())];
        }
        EXPECT_EQ(results, row.Results) << row.Name;
        EXPECT_EQ(log.Lines().find("currentView is not an expected type") != std::string::npos, row.BeginsDefault)
            << row.Name;
    }
}

}  // namespace qd
