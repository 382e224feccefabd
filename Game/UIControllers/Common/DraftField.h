#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Stores what the player types into a field as a draft for one recipient (see `Drafts`), and shows the draft again
// later. Main thread.
class DraftField : public Disposable {
public:
    void Begin(InputField& field);
    // Shows the draft with this id. With an empty id the text isn't stored. `otherwise` is shown if there is no draft.
    void Show(std::string_view id, std::string_view otherwise = {});
    void ShowAgain();  // call this when the draft has changed elsewhere
    void Forget();     // call this when the text was sent, or when the player has given it up
private:
    void Keep();
    WeakRef<InputField> mField;
    std::string mId, mOtherwise;
    // the end of a draft that is too long for the field; shown once the player has emptied the field
    std::string mRest;
};

}  // namespace qd
