#include "Platform/Input/Input.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include "Tests/Support/InterfaceStage.h"

namespace qd {

Vector2 PixelAt(float x, float y) { return {x, InterfaceRoot::All().front()->ScreenSize().y - y}; }

Vector2 MiddleOf(std::string_view part) {
    const SceneObject* object = InterfaceStage::Find(part);
    EXPECT_TRUE(object) << part << " isn't there";
    return object ? GameRun::PixelOf(*object) : Vector2();
}

void PressKey(GameRun& game, int key) {
    Input::Shared().AddKeyEvent({.IsDown = true, .Key = key});
    game.RunFrames(2);
    Input::Shared().AddKeyEvent({.IsDown = false, .Key = key});
    game.RunFrames(20);
}

namespace {

void Tap(GameRun& game, std::string_view what) {
    // a path of widgets, which may appear later
    const bool isPath = what.find('/') != what.npos && what.find(' ') == what.npos;
    isPath || InterfaceStage::Find(what) ? game.TapPart(what) : game.TapText(what);
}

void TryToTap(GameRun& game, std::string_view what) {
    const auto isThere = [&] { return InterfaceStage::Find(what) || InterfaceStage::FindText(what); };
    if (!isThere()) return;
    constexpr double SEEN = 0.55;  // seconds; the target may disappear in this time
    game.RunUntil([&] { return !isThere(); }, SEEN);
    const SceneObject* part = InterfaceStage::Find(what);
    const Label* label = InterfaceStage::FindText(what);
    if (part && part->Get<InterfaceElement>()) game.Tap(GameRun::PixelOf(*part));
    else if (label) game.Tap(GameRun::PixelOf(label->Object()));
}

void TapTwice(GameRun& game, std::string_view what) {
    Tap(game, what);
    game.Tap(Pointer::Shared().Position());
}

void Hold(GameRun& game, const Vector2& pixel) {
    Input::Shared().PressFinger(1, pixel);
    game.Wait(1.5);
    Input::Shared().ReleaseFinger(1, pixel);
    game.RunFrames(30);
}

// Holds the finger down for a long press, then moves it round a rectangle and back to its start.
void HoldAround(GameRun& game, const Vector2& from, const Vector2& to) {
    constexpr int MOVES = 12;
    const Vector2 corners[] = {from, {to.x, from.y}, to, {from.x, to.y}, from};
    Input::Shared().PressFinger(1, from);
    game.Wait(0.8);
    for (size_t side = 0; side < 4; ++side)
        for (int i = 1; i <= MOVES; ++i) {
            const Vector2 place = mix(corners[side], corners[side + 1], static_cast<float>(i) / MOVES);
            Input::Shared().MoveFinger(1, place), game.RunFrames(1);
        }
    Input::Shared().ReleaseFinger(1, from);
    game.RunFrames(30);
}

void HoldAndDrag(GameRun& game, const Vector2& from, const Vector2& to) {
    Input::Shared().PressFinger(1, from);
    game.Wait(0.5);
    Input::Shared().MoveFinger(1, to), game.RunFrames(3);
}

// Zooms with two fingers: one moves away and then trembles, the other one stays still.
void Spread(GameRun& game, const Vector2& finger, const Vector2& thumb) {
    constexpr int MOVES = 10;
    Input& input = Input::Shared();
    input.PressFinger(2, finger), game.RunFrames(1);
    input.MoveFinger(2, finger + Vector2(1, 0)), game.RunFrames(2);
    input.PressFinger(3, thumb), game.RunFrames(2);
    const Vector2 away = normalize(finger - thumb), aside(-away.y, away.x);
    for (float i = 1; i <= MOVES; ++i) input.MoveFinger(2, finger + away * (i * 10)), game.RunFrames(1);
    const Vector2 end = finger + away * 100.f;
    for (float i = 1; i <= 3; ++i) input.MoveFinger(2, end + aside * i), game.RunFrames(2);
    input.ReleaseFinger(2, end), game.RunFrames(1);
    input.ReleaseFinger(3, thumb), game.RunFrames(20);
}

void RestAndSpread(GameRun& game, const Vector2& thumb, const Vector2& finger) {
    Input& input = Input::Shared();
    input.PressFinger(2, thumb), game.Wait(0.6);
    input.PressFinger(3, finger), game.RunFrames(2);
    const Vector2 away = normalize(finger - thumb);
    for (float i = 1; i <= 10; ++i) input.MoveFinger(3, finger + away * (i * 10)), game.RunFrames(1);
    input.ReleaseFinger(3, finger + away * 100.f), game.RunFrames(2);
    input.ReleaseFinger(2, thumb), game.RunFrames(20);
}

void ClickOther(GameRun& game, const Vector2& pixel) {
    Input::Shared().PressButton(MouseButton::RIGHT, pixel);
    game.RunFrames(2);
    Input::Shared().ReleaseButton(MouseButton::RIGHT, pixel);
    game.RunFrames(20);
}

void Pull(GameRun& game, const Vector2& from, const Vector2& to) {
    constexpr int MOVES = 20;
    Input::Shared().PressFinger(1, from);
    game.RunFrames(2);
    for (int i = 1; i <= MOVES; ++i)
        Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / MOVES)), game.RunFrames(1);
}

void Drop(GameRun& game) {
    Input::Shared().ReleaseFinger(1, InputManager::Inst().AbsoluteCurrentPosition());
    game.RunFrames(20);
}

void TurnWheel(GameRun& game, const Vector2& pixel, float notches) {
    Input::Shared().MoveMouse(pixel);
    game.RunFrames(2);
    Input::Shared().TurnWheel(notches);
    game.RunFrames(30);
}

void Type(GameRun& game, std::string_view text) {
    for (const char key : text) {
        const int code = std::tolower(static_cast<unsigned char>(key));
        Input::Shared().AddKeyEvent({.IsDown = true, .Key = code, .Text = std::string(1, key)});
        game.RunFrames(2);
        Input::Shared().AddKeyEvent({.IsDown = false, .Key = code});
        game.RunFrames(1);
    }
    game.RunFrames(20);
}

void Enter(GameRun& game, std::string_view part, std::string_view text) {
    game.RunUntil([&] { return InterfaceStage::Find(part) != nullptr; });
    const SceneObject* place = InterfaceStage::Find(part);
    auto* field = place ? place->GetInSubtree<InputField>() : nullptr;
    ASSERT_TRUE(field) << part << " has no text field";
    field->Insert(text);
    game.Wait(1);
}

const PlayedStep INPUT_ROWS[] = {
    {"tap WHAT…", "taps a part such as Missions/Reward, or a text on the screen", Tap},
    {"try WHAT…", "the same, but goes on if it isn't there", TryToTap},
    {"twice WHAT…", "a double tap", TapTwice},
    {"press X Y", "taps that pixel", [](GameRun& game, Vector2 place) { game.Tap(place), game.RunFrames(20); }},
    {"hold X Y", "a long press", Hold},
    {"drag PART PART", "drags from the first part to the second",
        [](GameRun& game, std::string_view from, std::string_view to) {
            game.RunFrames(40), game.Drag(MiddleOf(from), MiddleOf(to));
        }},
    {"drag X Y X Y", "drags from the first pixel to the second",
        [](GameRun& game, Vector2 from, Vector2 to) { game.Drag(from, to); }},
    {"pull X Y X Y", "the same, but the finger stays down until `drop`", Pull},
    {"hold-pull X Y X Y", "the same after a long press", HoldAndDrag},
    {"pinch X Y X Y", "touches both pixels and moves the first finger away from the second", Spread},
    {"pinch-second X Y X Y", "the same, but the second finger touches later, and is the one that moves", RestAndSpread},
    {"hold-around X Y X Y", "a long press on the first corner, then a drag around the rectangle", HoldAround},
    {"drop", "lifts the finger after `pull` or `hold-pull`", Drop},
    {"point X Y", "moves the mouse there",
        [](GameRun& game, Vector2 place) { Input::Shared().MoveMouse(place), game.RunFrames(20); }},
    {"click X Y", "a right click", ClickOther},
    {"wheel PART NOTCHES", "turns the mouse wheel over that part",
        [](GameRun& game, std::string_view part, float notches) { TurnWheel(game, MiddleOf(part), notches); }},
    {"wheel X Y NOTCHES", "turns the mouse wheel over that pixel", TurnWheel},
    {"key CODE", "presses a key, such as 27 for Back", PressKey},
    {"type TEXT…", "types with the keyboard: into the selected text field, if there is one", Type},
    {"write TEXT…", "types into the first text field",
        [](GameRun& game, std::string_view text) {
            auto* field = InterfaceRoot::All().front()->Object().GetInSubtree<InputField>();
            ASSERT_TRUE(field) << "there is no text field";
            field->Insert(text), game.Wait(1);
        }},
    {"enter PART TEXT…", "types into the text field of that part", Enter},
    {"close", "closes all dialogs",
        [](GameRun& game) { UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO), game.RunFrames(20); }},
};

}  // namespace

const StepTable INPUT_STEPS = {"Touches, mouse and keys; X and Y are pixels of a picture", INPUT_ROWS};

}  // namespace qd
