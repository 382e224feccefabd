#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Text.h"
#include <deque>
#include <string>
#include <vector>

namespace qd {

// The effects that help or harm a ship or building: their icons with the remaining times, and commands to the views
// that show the effects. The ship or building exists until the frame ends, so handlers may dispose the battle.
class StatusModifiers {
public:
    static constexpr float NO_TIME = -1;  // the modifier stays until it is switched off
    // `SWITCH_OFF` removes a modifier without a time, `END` one with a time
    static constexpr float SWITCH_OFF = -2, END = 0;
    // the time is unknown: the icon is shown as full, and disappears a second after the last `Set`
    static constexpr float WHILE_NAMED = -3;
    using Parameters = std::vector<std::string>;

    // Adds a modifier that lasts `time` seconds. If it exists already, its time starts again, unless it has no time.
    // Returns whether the modifier is new.
    bool Set(std::string_view name, float time);
    void Remove(std::string_view name);
    bool Has(std::string_view name) const { return Find(name) != mModifiers.end(); }
    // The next `Update` raises an event for each command, in the order in which they were added.
    template <class... A> void AddCommand(std::string_view name, const A&... parameters) {
        Command& command = NextCommand(name, sizeof...(A));
        size_t index = 0;
        ((command.Texts[index].clear(), AppendText(command.Texts[index++], parameters)), ...);
    }
    // Raises the event for each modifier's first command again, for listeners that were added later.
    void RepeatFirstCommands();
    void Update(uint32_t milliseconds);

    // Raised each frame with the modifier and the remaining part of its time, which is 0 once the modifier has ended.
    Event<std::string_view, float> OnStatusModifiersUpdate;
    // the parameters are only valid during the call
    Event<std::string_view, const Parameters&> OnProcessStatusCommand;
private:
    struct Modifier {
        bool HasTime() const { return Total != NO_TIME; }
        std::string Name;
        float Total, Left;
        Parameters Begin = {};  // the modifier's first command, for `RepeatFirstCommands`; empty before there is one
    };
    struct Command {
        std::string Name;
        Parameters Texts;
    };
    std::vector<Modifier>::const_iterator Find(std::string_view name) const {
        return std::ranges::find(mModifiers, name, &Modifier::Name);
    }
    Command& NextCommand(std::string_view name, size_t parameters);
    std::vector<Modifier> mModifiers;  // in the order in which the modifiers were added
    // the entries are reused; only the first `mWaiting` commands haven't been raised yet
    std::deque<Command> mCommands;
    size_t mWaiting = 0;
};

}  // namespace qd
