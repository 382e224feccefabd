#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Platform/Base/Event.h"
#include <vector>

namespace qd {

// Texts that the player has begun to write. The id names the conversation, channel or property to which a text belongs.
// Texts are kept until the program ends, separately for each player on this device. A text that was sent returns to its
// draft unless the server accepts it. Main thread.
class Drafts : public Disposable {
    using Text = std::string_view;
public:
    static std::string& Of(Text id);
    void Send(Text id, Text text);  // the next text can be sent before this one is answered
    bool IsSending(Text id) const { return !Sent(id).empty(); }
    // texts that the server hasn't accepted yet; the oldest one comes first
    const std::vector<std::string>& Sent(Text id) const;
    void Take(Text id);    // called when the server has accepted the first of the sent texts, even if that took long
    void Refuse(Text id);  // called when the server has refused all of the sent texts
    // puts a text back into the draft, before anything that the player has written since then
    void Return(Text id, Text text);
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
