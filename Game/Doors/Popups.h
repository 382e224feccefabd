// Short messages with buttons, which any part of the game can show:
//
//     doors::Popups::Add({.Tag = "scrap", .Title = "[/s.scrap_title]", .Message = "[/s.scrap_message]",
//         .Buttons = {popups::YES, popups::NO}, .Callback = PopupCall::Make<&Hangar::OnScrapAnswer>(this, shipId)});
//     void Hangar::OnScrapAnswer(std::string_view button, int shipId) { if (button == "yes") Scrap(shipId); }
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Gets the id of the button that was pressed, once for each press. If the popup closes without an answer, the id is
// empty.
using PopupCall = CallWith<std::string_view>;

enum class ButtonType { Blue, GenBlue, Instant, Gold, Red };

struct ButtonSetup {
    std::string Label = "[/s.close:U]";
    std::string Id = {};  // empty: the label in lower case
    ButtonType Type = ButtonType::GenBlue;
    std::string ContextPath = {};
    bool IsBackButtonDefault = false;  // the Back key presses this button
};

namespace popups {
extern const ButtonSetup OK, CANCEL, YES, NO;
}

struct PopupMessage {
    std::string Tag;                       // if a popup with this tag is open already, no second one opens
    std::string Title = {}, Message = {};  // texts with placeholders
    std::vector<ButtonSetup> Buttons = {popups::OK};
    Ref<PopupCall> Callback = nullptr;
    std::string ContextPath = {};  // relative placeholders in the message start at this path
    // The path of a node in the data tree that has the title, the buttons and, if `Message` is empty, the message. If
    // title, message and path are all missing, the node is "/dialog.messagebox.TAG".
    std::string ContextString = {};
    // Whether the Back key closes the popup even if there is no button for this key; see `BackButtonCallback`.
    bool Dismissable = false;
    bool ForceInteractableInTutorial = false;
    bool CanCloseOnButtonInput = true;
    bool QuitGameOnClose = false;  // adds a button "Quit game"; the Back key does the same
    // The id of the button that the Back key presses. If it is empty, the key presses the button with the id "no" or
    // "cancel", or the only button.
    std::string BackButtonCallback = {};
    bool IsError = false;  // shows the popup as an error; only `Show` and `ShowOutcome` use it
    void FindWords();
};

// The parameters with which the different kinds of popups open.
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

// Asks the player for a text. The callback gets the text, or `CANCEL_CODE`, a character that can't be typed.
struct GenericInputStringPopupInitData : DialogInitProperties {
    static constexpr std::string_view CANCEL_CODE = "\x18";
    enum class Field { LINE, TEXT };  // `LINE`: a single line; `TEXT`: several paragraphs
    std::string TitleTextContext, BodyTextContext, InputDefault;
    // the id in `Drafts` under which a text is kept if the popup closes without an answer
    std::string DraftId = {};
    Field Input = Field::LINE;
    Ref<CallWith<std::string_view>> CompleteCallback;
    bool CanCancel = false;
    int MinChars = 0;  // in UTF-16 units; the text may be empty only if this is negative
    int MaxChars = std::numeric_limits<int>::max();
    void OnDialogLoaded(DialogController* dialog) override;
};

namespace doors::Popups {

// Use `Force::NO` for news that the player can also read elsewhere. Such a popup is dropped while the player is offered
// an instant victory, as there is little time to answer that offer.
//
// These functions return whether the popup was queued. The callback is processed in any case.
enum class Force { NO, YES };
bool Add(PopupMessage message, Force force = Force::YES);
bool Add(PopupMessage message, DialogInitLayerOverride layer, Force force = Force::YES);
// For a result that is known as soon as the player presses a button. The popup opens in front of all dialogs.
bool Show(PopupMessage message);

// For the outcome of an order or a request: a result, a refusal, or no answer from the server. The popup opens in
// front of all dialogs. It waits for the end of a loading screen, and for the end of a battle unless a full-screen
// dialog is open. If it is closed before the player has read it, it opens again later. Several popups can have the
// same tag, but not the same text.
void ShowOutcome(PopupMessage message);
void ShowTargetGone();  // shows the outcome of an order whose target doesn't exist any more
// for an outcome that isn't true any more: closes its popup, or keeps it from opening
void HideOutcome(std::string_view tag);
void ShowUnreadOutcomes();  // called when a session begins; shows the unread outcomes of the last session
void ForgetOutcomes();

// processes `onYes` if the player presses the button with the id "yes"
bool Ask(PopupMessage question, Ref<Call> onYes);
bool AddError(PopupMessage message, Force force = Force::YES);
bool AddPriorityError(PopupMessage message, Force force = Force::YES);

inline std::string GetGenericPopupTag(std::string_view tag) { return "GenericPopup_" + std::string(tag); }
inline std::string GetErrorPopupTag(std::string_view tag) { return "ErrorPopup_" + std::string(tag); }

inline Slot<bool()> IsBlitzOpen;

}  // namespace doors::Popups

}  // namespace qd
