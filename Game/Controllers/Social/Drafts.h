#pragma once
#include "Game/Controllers/Patience.h"
#include "Platform/Base/Event.h"
#include <vector>

namespace qd {

// What the player writes to others, each text for whom it is meant: by the id of a conversation, of a channel, or of
// what it shall change. It waits there while they look elsewhere, until they quit the game; whoever else plays on this
// device has their own. What was sent comes back to it unless the server takes it. Main thread.
class Drafts : public Disposable {
    using Text = std::string_view;
public:
    static std::string& Of(Text id);
    void Send(Text id, Text text);  // another one may follow at once
    bool IsSending(Text id) const { return !Sent(id).empty(); }
    const std::vector<std::string>& Sent(Text id) const;  // what is on its way, the oldest first
    void Take(Text id);                                   // the server has taken the first of them, however late
    void Refuse(Text id);                                 // it takes none of them
    void Return(Text id, Text text);                      // in front of what they have written since
    void Dispose() override;
    Event<> OnReturned;
private:
    struct Letters {
        std::vector<std::string> Sent, Returned;
        const Ref<Patience> Waiting = New<Patience>();
    };
    void Wait(Text id);
    void ReturnSent(Text id);
    std::map<std::string, Letters, std::less<>> mLetters;
};

}  // namespace qd
