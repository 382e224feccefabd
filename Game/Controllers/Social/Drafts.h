#pragma once
#include "Game/Controllers/Patience.h"
#include "Platform/Base/Event.h"
#include <vector>

namespace qd {

// Texts that the player has begun to write, by the id of the conversation, the channel or the property for which each
// is meant. They are kept until the game quits, for each player on this device apart. A text that was sent returns to
// its draft unless the server accepts it. Main thread.
class Drafts : public Disposable {
    using Text = std::string_view;
public:
    static std::string& Of(Text id);
    void Send(Text id, Text text);  // another one may follow at once
    bool IsSending(Text id) const { return !Sent(id).empty(); }
    const std::vector<std::string>& Sent(Text id) const;  // what is on its way, the oldest first
    void Take(Text id);                                   // the server has accepted the first of them, however late
    void Refuse(Text id);                                 // the server refuses all of them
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
