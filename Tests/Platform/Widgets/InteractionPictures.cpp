/*
 * Loads dialogs from JSON, brings them into states that last only a moment, and hands what is
 * drawn to ExpectPicture under a name. Each test first chooses the asset folder and drops the
 * theme, and only then creates the stage that loads the JSON and advances frame by frame. The
 * number of frames between two steps decides how far the animations have come, so a step that is
 * added, removed or moved can change the picture. The folder, the theme and the motion switch
 * outlive a stage, so the tests set them again at their end.
 */
#include "Platform/Assets/Assets.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Theme.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {

// Shows a list during a drag, a selected field with more text than fits, and a slider.
TEST(Pictures, ScrollingListTextFieldAndSlider) {
    Assets::SetFolder("Content");
    Theme::Forget();
    InterfaceStage stage;
    std::string rows;
    for (int i = 1; i <= 20; ++i)
        rows += fmt::format(
            R"({}{{"id": "Row", "size": [440, 56], "sprite": {{"Name": "row"}}, "components": [{{"is": "Button"}}], "children": [
            {{"anchor": [16, 0, 16, 0], "label": {{"Text": "Fleet {}", "Align": "LEFT", "Style": "value"}}}},
            {{"anchor": [16, 0, 16, 0], "label": {{"Text": "{} ships", "Align": "RIGHT", "Style": "dim"}}}}]}})",
            i > 1 ? ", " : "", i, i * 7 % 12 + 1);
    // The list is much taller than its view: a row takes 56 units plus 3 above and 3 below, so 20
    // rows need 20 * 62 = 1240 units, of which 400 fit. Doubled braces become single ones in the
    // result, and the one bare pair receives the rows.
    SceneObject& dialog = stage.Load(fmt::format(R"({{"size": [560, 560], "sprite": {{"Name": "window"}}, "children": [
        {{"id": "View", "pos": [-14, 40], "size": [440, 400], "panel": {{"IsClipping": true}}, "scroll": {{"VerticalBar": "#Bar"}},
          "children": [{{"id": "Rows", "table": {{"Columns": 1, "Pivot": [0.5, 1], "Padding": [0, 3]}}, "children": [{}]}}]}},
        {{"id": "Bar", "pos": [226, 40], "size": [8, 400], "sprite": {{"Name": "scroll.back"}},
          "components": [{{"is": "ScrollBar", "Direction": "DOWNWARDS"}}], "children": [{{"id": "Thumb", "size": [8, 8], "sprite": {{"Name": "scroll.thumb"}}}}]}},
        {{"id": "Field", "pos": [-104, -216], "size": [260, 40], "sprite": {{"Name": "field.selected"}}, "input": {{"Value": "The quick brown fox jumps over it"}}, "children": [
            {{"id": "Label", "anchor": [10, 0, 10, 0], "label": {{"Align": "LEFT", "Overflow": "CLAMP", "MaxLines": 1}}}},
            {{"id": "Caret", "size": [2, 24], "sprite": {{"Name": "line.accent"}}}}]}},
        {{"pos": [136, -216], "size": [190, 8], "sprite": {{"Name": "bar.back"}}, "hit": [190, 30], "components": [{{"is": "Slider", "Value": 0.4}}], "children": [
            {{"id": "Fill", "size": [8, 6], "sprite": {{"Name": "bar.fill"}}}}, {{"id": "Thumb", "size": [20, 26], "sprite": {{"Name": "button.blue"}}}}]}}
    ]}})",
        rows));
    stage.Frame();
    // Both ends lie inside the view, which reaches from y = -160 to y = 240, so the drag belongs
    // to the list.
    stage.Drag({0, -100}, {0, 150}, 20);
    dialog.FindChild("Field")->Get<InputField>()->SetSelected(true);
    stage.Frame();
    ExpectPicture("scrolling");
    Assets::SetFolder("");
    Theme::Forget();
}

// Shows three dialogs during their animations: one appears column by column, one has a pressed button, and one has just
// closed.
TEST(Pictures, DialogsDuringTheirAnimations) {
    Assets::SetFolder("Content");
    Theme::Forget();
    Motion::SetOn(true);
    InterfaceStage stage;
    stage.Root->Get<InterfaceRoot>()->GetCamera()->SetClearing(Clearing::COLOR_AND_DEPTH);
    constexpr std::string_view DIALOG =
        R"({{"size": [300, 500], "pos": [{}, 0], "sprite": {{"Name": "window"}}, "children": [
        {{"id": "Column", "pos": [-70, 60], "size": [130, 300], "enter": "left", "sprite": {{"Name": "row"}}, "children": [{{"size": [120, 30], "label": {{"Text": "From the left"}}}}]}},
        {{"pos": [70, 60], "size": [130, 300], "enter": "grow", "sprite": {{"Name": "row"}}, "children": [{{"size": [120, 30], "label": {{"Text": "Grows"}}}}]}},
        {{"id": "Press", "pos": [0, -170], "size": [200, 56], "sprite": {{"Name": "button.first"}}, "children": [{{"size": [180, 30], "label": {{"Text": "Launch"}}}}]}}]}})";
    // The place is the x of the dialog's middle. With a width of 300, the places -330, 0 and 330
    // leave gaps of 30 units.
    const auto open = [&](int place) -> SceneObject& {
        SceneObject& dialog = stage.Load(fmt::format(DIALOG, place));
        dialog.Add<Panel>().SetLayer(true);
        return dialog;
    };
    SceneObject &pressed = open(0), &closed = open(330);
    for (int i = 0; i < 30; ++i) stage.Frame();
    // This dialog starts 30 frames after the other two. It gets 3 + 4 = 7 frames before the
    // picture, so its columns are still on their way.
    open(-330);
    Motion::Play(*pressed.FindChild("Press"), {.Scale = 0.9f, .Light = 0.6f}, 0, Curve::Named("linear"));
    for (int i = 0; i < 3; ++i) stage.Frame();
    // FadeAway needs the dialog while it still exists, so it comes before Destroy. The picture
    // follows four frames later.
    FadeAway(closed);
    closed.Destroy();
    for (int i = 0; i < 4; ++i) stage.Frame();
    ExpectPicture("motion");
    Motion::SetOn(false);
    Assets::SetFolder("");
    Theme::Forget();
}

}  // namespace qd
