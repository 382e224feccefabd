#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Text.h"
#include <deque>
#include <string>
#include <vector>

namespace qd {

// What helps or harms a ship or building: its icons with their times, and commands to the effects that show them. A
// part of its owner, whose class ends with the frame; handlers may dispose the battle.
class StatusModifiers {
public:
    static constexpr float NO_TIME = -1;              // stays until it is switched off
    static constexpr float SWITCH_OFF = -2, END = 0;  // of one without time, and of one with time
    static constexpr float WHILE_NAMED = -3;  // nobody knows how long: it is whole, and ends a second after this
    using Parameters = std::vector<std::string>;

    // Seconds. One that is there begins anew, unless it has no time. True when it is a new one.
    bool Set(std::string_view name, float time);
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != mModifiers.end(); }
    // Told in the next step, in this order.
    template <class... A> void AddCommand(std::string_view name, const A&... parameters) {
        Command& command = NextCommand(name, sizeof...(A));
        size_t index = 0;
        ((command.Texts[index].clear(), AppendText(command.Texts[index++], parameters)), ...);
    }
    // The first command of each is told once more, to who comes later.
    void BeginAgain();
    void Update(uint32_t milliseconds);

    // each step: the part of its time that is left; 0 once it is gone
    Event<std::string_view, float> OnStatusModifiersUpdate;
    Event<std::string_view, const Parameters&> OnProcessStatusCommand;  // copy them to keep them
private:
    struct Modifier {
        bool HasTime() const { return Total != NO_TIME; }
        std::string Name;
        float Total, Left;
        Parameters Begin = {};  // the first command; empty: there was none yet
    };
    struct Command {
        std::string Name;
        Parameters Texts;
    };
    std::vector<Modifier>::const_iterator Find(std::string_view name) const {
        return std::ranges::find(mModifiers, name, &Modifier::Name);
    }
    Command& NextCommand(std::string_view name, size_t parameters);
    std::vector<Modifier> mModifiers;  // in the order in which they came
    std::deque<Command> mCommands;     // used again; the first ones wait
    size_t mWaiting = 0;
};

}  // namespace qd
