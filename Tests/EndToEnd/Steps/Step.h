#pragma once
#include "Platform/Base/Text.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <functional>
#include <gtest/gtest.h>
#include <span>

namespace qd {

// A place in a picture, from its upper left corner, as a pixel of the window.
Vector2 PixelAt(float x, float y);

// The middle of a widget, which must be there.
Vector2 MiddleOf(std::string_view part);

void PressKey(GameRun& game, int key);

// The words behind a step's name, as a function takes them one after another: numbers, texts, and a `Vector2` for a
// place in a picture. A text that comes last is all that is left.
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

// One row of a table is all that a step needs:
//
//     {"crowd COUNT", "so many more ships in the first fleet", GiveCrowd},
//
// Its function takes the game, or `PlayedSteps` for what belongs to these alone, and then the words of its form.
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

    std::string_view Form;  // "…" at its end takes all that is left, or nothing; other forms need just as many words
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
