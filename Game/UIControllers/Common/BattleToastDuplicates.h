#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Handles notices about the result of a battle. They are removed when a short message (a toast) shows the same result.
// Only players who leave the battle early see the notices.
class BattleToastDuplicates {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // call this before the notice is shown
    // Call this before a notice about the result of the battle against `other` is shown. If the toast has already shown
    // that result, `notice.NoteType` becomes empty.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();
    static void Close();
};

}  // namespace qd
