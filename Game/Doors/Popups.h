// Short messages with buttons, for every folder:
//
//     doors::Popups::Add({.Tag = "scrap", .Title = "[/s.scrap_title]", .Message = "[/s.scrap_message]",
//         .Buttons = {popups::YES, popups::NO}, .Callback = PopupCall::Make<&Hangar::OnScrapAnswer>(this, shipId)});
//     void Hangar::OnScrapAnswer(std::string_view button, int shipId) { if (button == "yes") Scrap(shipId); }
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Gets the id of the button that was pressed, once for each press; an empty one when the popup goes away without an
// answer.
using PopupCall = CallWith<std::string_view>;

enum class ButtonType { Blue, GenBlue, Instant, Gold, Red };

struct ButtonSetup {
    std::string Label = "[/s.close:U]";
    std::string Id = {};  // empty: the label in lower case
    ButtonType Type = ButtonType::GenBlue;
    std::string ContextPath = {};
    bool IsBackButtonDefault = false;  // the Back key presses it
};

namespace popups {
extern const ButtonSetup OK, CANCEL, YES, NO;
}

struct PopupMessage {
    std::string Tag;                                  // a popup whose tag is open already isn't opened again
    std::string Title = {}, Message = {};             // texts with placeholders
    std::vector<ButtonSetup> Buttons = {popups::OK};  // in their order
    Ref<PopupCall> Callback = nullptr;
    std::string ContextPath = {};  // relative placeholders in the message begin here
    // The path of a node that has the title, the buttons and every text that is missing here. If this, the title and
    // the message are all empty, it is "/dialog.messagebox.TAG".
    std::string ContextString = {};
    // The Back key presses the only button, or the one that says no: "no", "cancel", or what is named here. Where there
    // is none, it only closes what is dismissable.
    bool Dismissable = false;
    bool ForceInteractableInTutorial = false;
    bool CanCloseOnButtonInput = true;
    bool QuitGameOnClose = false;         // adds a button "Quit game"; the Back key does the same
    std::string BackButtonCallback = {};  // the id of the button that the Back key presses
    bool IsError = false;                 // the popup has the look of an error; only `Show` and `ShowOutcome` use it
    void FindWords();
};

// The kinds of popups. Each has its place and its template; the records may say others.
struct PopupMessageInitData : DialogInitProperties {
    PopupMessageInitData(PopupMessage message, std::string_view tagPrefix);
    ~PopupMessageInitData() override;
    void OnDialogLoaded(DialogController* dialog) override;
    PopupMessage Shown;
};
struct GenericPopupInitData : PopupMessageInitData {
    explicit GenericPopupInitData(PopupMessage message);
};
struct ErrorPopupInitData : PopupMessageInitData {
    explicit ErrorPopupInitData(PopupMessage message);
};
struct PriorityErrorPopupInitData : PopupMessageInitData {
    explicit PriorityErrorPopupInitData(PopupMessage message);
};

// One line of text from the player. The callback gets it, or `CANCEL_CODE`, which nobody can write.
struct GenericInputStringPopupInitData : DialogInitProperties {
    static constexpr std::string_view CANCEL_CODE = "\x18";
    enum class Field { LINE, TEXT };  // one line, or paragraphs
    std::string TitleTextContext, BodyTextContext, InputDefault;
    // the id in `Drafts` under which a text is kept if the popup closes without an answer
    std::string DraftId = {};
    Field Input = Field::LINE;
    Ref<CallWith<std::string_view>> CompleteCallback;
    bool CanCancel = false;
    int MinChars = 0;  // in UTF-16 units; below 0 the text may be empty
    int MaxChars = std::numeric_limits<int>::max();
    void OnDialogLoaded(DialogController* dialog) override;
};

namespace doors::Popups {

// All return whether the popup was queued; the callback is called in any case. `Force::NO` is for news that nobody
// asked for and that is told elsewhere, too: it doesn't open over the Blitz dialog, whose time runs.
enum class Force { NO, YES };
bool Add(PopupMessage message, Force force = Force::YES);
bool Add(PopupMessage message, DialogInitLayerOverride layer, Force force = Force::YES);
// For the answer to a press that is known at once. Opens in front of whatever is open.
bool Show(PopupMessage message);

// For the outcome of an order or a request: a result, a refusal, or no answer from the server. Opens in front of
// whatever is open, but waits for the end of a battle (unless a dialog covers it) or of a change of view. It opens
// again when one of these or a lost connection has closed it unread. Its text stays as it is now. The same text isn't
// shown twice, but different ones may have the same tag.
void ShowOutcome(PopupMessage message);
void ShowTargetGone();                   // an outcome: what the order was about doesn't exist any more
void HideOutcome(std::string_view tag);  // for one that isn't true any more: closes its popup, or doesn't open it
void ShowUnreadOutcomes();               // for a new session: shows the unread outcomes of the last one
void ForgetOutcomes();                   // called when the game ends

bool Ask(PopupMessage question, Ref<Call> onYes);  // one of the buttons has to have the id "yes"
bool AddError(PopupMessage message, Force force = Force::YES);
bool AddPriorityError(PopupMessage message, Force force = Force::YES);

// The dialog manager's tag for a popup with this tag.
inline std::string GetGenericPopupTag(std::string_view tag) { return "GenericPopup_" + std::string(tag); }
inline std::string GetErrorPopupTag(std::string_view tag) { return "ErrorPopup_" + std::string(tag); }

inline Slot<bool()> IsBlitzOpen;

}  // namespace doors::Popups

}  // namespace qd
