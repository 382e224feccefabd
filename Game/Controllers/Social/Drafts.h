#pragma once
#include "Game/Controllers/PendingOrder.h"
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
    void Send(Text id, Text text);  // the next text may be sent before the answer
    bool IsSending(Text id) const { return !Sent(id).empty(); }
    const std::vector<std::string>& Sent(Text id) const;  // texts that the server hasn't accepted yet, the oldest first
    void Take(Text id);               // the server has accepted the first of these texts, however late
    void Refuse(Text id);             // the server has refused all of them
    void Return(Text id, Text text);  // puts a text back, in front of what the player has written since
    void Dispose() override;
    Event<> OnReturned;
private:
    struct Letters {
        std::vector<std::string> Sent, Returned;
        const Ref<PendingOrder> Waiting = New<PendingOrder>();
    };
    void Wait(Text id);
    void ReturnSent(Text id);
    std::map<std::string, Letters, std::less<>> mLetters;
};

}  // namespace qd
