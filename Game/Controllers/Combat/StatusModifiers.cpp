/*
 * Counts down named modifiers and passes commands about them to the views. `AddCommand` only
 * stores a command; `Update` first lowers the times and reports the part that is left, then raises
 * the waiting commands. An ending modifier goes through `Remove`, which reports 0 at once.
 */
#include "Game/Controllers/Combat/StatusModifiers.h"

namespace qd {

bool StatusModifiers::Set(std::string_view name, float time) {
    constexpr float SECONDS_AFTER = 1;
    const float left = time == UNKNOWN_TIME ? SECONDS_AFTER : time;
    const auto found = mModifiers.begin() + (Find(name) - mModifiers.begin());
    if (found == mModifiers.end()) {
        mModifiers.push_back({std::string(name), time, left});
        return true;
    }
    // A modifier with `NO_TIME` ignores everything but `SWITCH_OFF`.
    if (time == (found->HasTime() ? END : SWITCH_OFF)) Remove(name);
    else if (found->HasTime()) found->Total = time, found->Left = left;
    return false;
}

void StatusModifiers::Remove(std::string_view name) {
    const auto found = Find(name);
    if (found == mModifiers.end()) return;
    const std::string removed = found->Name;  // a copy, as `name` may be a part of the modifier that is removed here
    mModifiers.erase(found);
    OnStatusModifiersUpdate.Raise(removed, 0);
}

StatusModifiers::Command& StatusModifiers::NextCommand(std::string_view name, size_t parameters) {
    // Handlers may add commands while `Update` passes out references to entries. Growth at the end
    // of a deque leaves those references valid, which a vector wouldn't.
    if (mWaiting == mCommands.size()) mCommands.emplace_back();
    Command& command = mCommands[mWaiting];
    ++mWaiting;
    command.Name = name;
    command.Texts.resize(parameters);
    return command;
}

void StatusModifiers::RepeatFirstCommands() {
    for (const Modifier& modifier : mModifiers)
        if (!modifier.Begin.empty()) NextCommand(modifier.Name, modifier.Begin.size()).Texts = modifier.Begin;
}

void StatusModifiers::Update(uint32_t milliseconds) {
    for (size_t i = 0; i < mModifiers.size();) {
        Modifier& modifier = mModifiers[i];
        if (modifier.HasTime()) modifier.Left -= static_cast<float>(milliseconds) / 1000;
        if (modifier.HasTime() && modifier.Left < 0) {
            Remove(modifier.Name);
            // The next modifier has moved to index `i`, so the index stays.
            continue;
        }
        ++i;
        float part = modifier.Total == NO_TIME || modifier.Total == UNKNOWN_TIME ? 1 : 0;
        // With 10 seconds in total and 2.5 left, the part is 0.25.
        if (modifier.Total > 0) part = modifier.Left / modifier.Total;
        OnStatusModifiersUpdate.Raise(modifier.Name, part);
    }
    for (size_t i = 0; i < mWaiting; ++i) {
        // The modifier is looked up only now, so a command may be added before the `Set` of its
        // modifier. A command without parameters leaves `Begin` empty and is never repeated.
        const auto modifier = mModifiers.begin() + (Find(mCommands[i].Name) - mModifiers.begin());
        if (modifier != mModifiers.end() && modifier->Begin.empty()) modifier->Begin = mCommands[i].Texts;
        OnProcessStatusCommand.Raise(mCommands[i].Name, mCommands[i].Texts);
    }
    mWaiting = 0;
}

}  // namespace qd
