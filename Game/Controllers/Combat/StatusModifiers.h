#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Text.h"
#include <deque>
#include <string>
#include <vector>

namespace qd {

// What helps or harms a ship or building: its icons with their times, and commands to the effects that show them. Its
// owner lives until the frame ends, so handlers may dispose the battle.
class StatusModifiers {
public:
    static constexpr float NO_TIME = -1;              // stays until it is switched off
    static constexpr float SWITCH_OFF = -2, END = 0;  // remove a modifier without a time, and one with a time
    static constexpr float WHILE_NAMED = -3;  // of unknown time: shown as full, and ends a second after the last `Set`
    using Parameters = std::vector<std::string>;

    // Adds a modifier for so many seconds. One that is there begins anew, unless it has no time. True when it is new.
    bool Set(std::string_view name, float time);
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != mModifiers.end(); }
    // Commands are raised in the next `Update`, in this order.
    template <class... A> void AddCommand(std::string_view name, const A&... parameters) {
        Command& command = NextCommand(name, sizeof...(A));
        size_t index = 0;
        ((command.Texts[index].clear(), AppendText(command.Texts[index++], parameters)), ...);
    }
    // Raises the first command of each modifier once more, for listeners that came later.
    void BeginAgain();
    void Update(uint32_t milliseconds);

    // the modifier, and the part of its time that is left, each frame; 0 once it is gone
    Event<std::string_view, float> OnStatusModifiersUpdate;
    Event<std::string_view, const Parameters&> OnProcessStatusCommand;  // copy them to keep them
private:
    struct Modifier {
        bool HasTime() const { return Total != NO_TIME; }
        std::string Name;
        float Total, Left;
        Parameters Begin = {};  // its first command, for `BeginAgain`; empty before there is one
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
    std::deque<Command> mCommands;     // reused; the first `mWaiting` are still to be raised
    size_t mWaiting = 0;
};

}  // namespace qd
