#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Keeps what the player types into a field as a draft for one recipient (see `Drafts`), and shows it again later. The
// field can therefore be closed or used for another recipient at any time. Main thread.
class DraftField : public Disposable {
public:
    void Begin(InputField& field);
    // Shows the draft with this id. Without an id nothing is kept. `otherwise` is shown until the player changes it.
    void Show(std::string_view id, std::string_view otherwise = {});
    void ShowAgain();  // to be called when the draft has changed, such as after a message that couldn't be sent
    void Forget();     // to be called when the text was sent or given up
private:
    void Keep();
    WeakRef<InputField> mField;
    std::string mId, mOtherwise;
    std::string mRest;  // the end of a draft that is too long for the field; it is shown once the field is empty
};

}  // namespace qd
