#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Text.h"
#include <deque>
#include <string>
#include <vector>

namespace qd {

// The modifiers of a ship or building: what helps or harms it for some time. Players see an icon for each modifier,
// with the time that is left. `OnProcessStatusCommand` also tells the views which visual effects to show. An event
// handler may dispose the battle: this object still exists until the end of the frame.
class StatusModifiers {
public:
    static constexpr float NO_TIME = -1;  // the modifier stays until `SWITCH_OFF`
    // Pass one of these to `Set` to end a modifier: `SWITCH_OFF` if the modifier has `NO_TIME`, otherwise `END`.
    static constexpr float SWITCH_OFF = -2, END = 0;
    // The remaining time isn't known. The icon is shown as full, and disappears a second after the last `Set`.
    static constexpr float UNKNOWN_TIME = -3;
    using Parameters = std::vector<std::string>;

    // Adds a modifier that lasts `time` seconds. If the modifier is already there, its time starts again, unless it has
    // `NO_TIME`. Returns whether the modifier is new.
    bool Set(std::string_view name, float time);
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != mModifiers.end(); }
    // Adds a command that tells the views about a modifier. The next `Update` raises `OnProcessStatusCommand` for all
    // new commands, in the order in which they were added.
    template <class... A> void AddCommand(std::string_view name, const A&... parameters) {
        Command& command = NextCommand(name, sizeof...(A));
        size_t index = 0;
        ((command.Texts[index].clear(), AppendText(command.Texts[index++], parameters)), ...);
    }
    // Raises the event for the first command of each modifier again, for views that were created later.
    void RepeatFirstCommands();
    void Update(uint32_t milliseconds);

    // Raised in each frame for each modifier, with the part of its time that is left. The last value is 0.
    Event<std::string_view, float> OnStatusModifiersUpdate;
    Event<std::string_view, const Parameters&> OnProcessStatusCommand;
private:
    struct Modifier {
        bool HasTime() const { return Total != NO_TIME; }
        std::string Name;
        float Total, Left;
        Parameters Begin = {};  // the modifier's first command, for `RepeatFirstCommands`; empty: there was none
    };
    struct Command {
        std::string Name;
        Parameters Texts;
    };
    std::vector<Modifier>::const_iterator Find(std::string_view name) const {
        return std::ranges::find(mModifiers, name, &Modifier::Name);
    }
    Command& NextCommand(std::string_view name, size_t parameters);
    std::vector<Modifier> mModifiers;
    // Only the first `mWaiting` entries are commands to raise. The others are kept to be used again.
    std::deque<Command> mCommands;
    size_t mWaiting = 0;
};

}  // namespace qd
