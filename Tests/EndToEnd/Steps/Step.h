#pragma once
#include "Platform/Base/Text.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <functional>
#include <gtest/gtest.h>
#include <span>

namespace qd {

// Converts a position in a saved picture, measured from the top left, to a pixel of the window.
Vector2 PixelAt(float x, float y);

// Returns the middle of a widget. The test fails if there is no such widget.
Vector2 MiddleOf(std::string_view part);

void PressKey(GameRun& game, int key);

// The words after a step's name. They become the parameters of the step's function: numbers, texts, or a `Vector2` for
// a position in a picture. If the last parameter is a text, it gets all remaining words.
class StepWords {
public:
    StepWords(std::string_view text, size_t count) : mLeft(text), mCount(count) {}

    template <class T>
    T Take() {
        --mCount;
        if constexpr (std::is_same_v<T, Vector2>) {
            const float x = Number<float>();
            return PixelAt(x, Number<float>());
        } else if constexpr (std::is_arithmetic_v<T>) {
            return Number<T>();
        } else {
            return T(mCount ? Word() : mLeft);
        }
    }
private:
    std::string_view Word() {
        const std::string_view word = mLeft.substr(0, mLeft.find(' '));
        mLeft.remove_prefix(std::min(mLeft.size(), word.size() + 1));
        return word;
    }
    template <class T>
    T Number() {
        T number = 0;
        const std::string_view word = Word();
        EXPECT_TRUE(FromText(word, number)) << "\"" << word << "\" is no such number";
        return number;
    }
    std::string_view mLeft;
    size_t mCount;
};

// A step is one row of a table:
//
//     {"crowd COUNT", "so many more ships in the first fleet", GiveCrowd},
//
// The row has the step's form, its help text and its function. The function's first parameter is the `GameRun` or the
// `PlayedSteps`. The words after the step's name follow.
struct PlayedStep {
    struct Action : std::function<void(PlayedSteps&, std::string_view)> {
        template <class Function>
        Action(Function run) : Action(+run) {}
        template <class Player, class... Types>
        Action(void (*run)(Player&, Types...))
            : function([run](PlayedSteps& player, std::string_view text) {
                  [[maybe_unused]] StepWords words(text, sizeof...(Types));
                  const std::tuple<std::remove_cvref_t<Types>...> values{words.Take<std::remove_cvref_t<Types>>()...};
                  std::apply([&](const auto&... each) { run(static_cast<Player&>(player), each...); }, values);
              }) {}
    };

    // a step needs exactly these words; if the form ends with "…", any number of words can follow
    std::string_view Form;
    std::string_view Does;
    Action Run;
};

struct StepTable {
    std::string_view Title;
    std::span<const PlayedStep> Steps;
};

extern const StepTable INPUT_STEPS, LOOK_STEPS, TIME_STEPS, BASE_STEPS, EVENT_STEPS, MAP_STEPS, BATTLE_STEPS,
    SOCIAL_STEPS, SERVER_STEPS, PRESS_STEPS;

}  // namespace qd
