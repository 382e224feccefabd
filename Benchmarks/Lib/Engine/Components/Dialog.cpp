#include "Benchmarks/Support/Goals.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Scene/World.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include "Tests/Support/Pictures.h"

namespace qd {

// Opens a sample dialog that contains all kinds of widgets that dialogs share, lays it out, prepares it for drawing and
// closes it.
static void OpenDialog(benchmark::State& state) {
    Assets::SetFolder("Content");
    OpenTestWindow(1280, 800);
    {
        World world;
        InterfaceRoot& root = New<SceneObject>("UI Root")->Add<InterfaceRoot>();
        const Template* content = Template::Find("Samples/Shipyard");
        for (auto _ : state) {
            SceneObject& dialog = content->Instantiate(&root.Object());
            world.RunFrame();
            for (Panel* panel : root.Panels()) panel->UpdatePicture(root);
            dialog.DestroyNow();
            EndFrame();
        }
    }
    Template::ForgetAll();
    CloseTestWindow();
}

BENCHMARK(OpenDialog);
GOAL_TIME("open a dialog of all shared parts", "OpenDialog", 2ms);

}  // namespace qd
