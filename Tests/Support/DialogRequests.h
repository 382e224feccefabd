// Records requests for dialogs whose classes aren't in this test program.
#pragma once
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

template <class Record> class DialogRequests {
public:
    DialogRequests() {
        UIManager::RecreateSingleton();
        sAsked.clear();
        const auto registration = New<DialogRegistration>();
        registration->Register<Dialog, Record>("", "", 0, 0);
        UIManager::Inst().Init(nullptr, registration);
    }
    ~DialogRequests() { UIManager::RecreateSingleton(); }
    DialogRequests(const DialogRequests&) = delete;
    const std::vector<Ref<Record>>& Asked() const { return sAsked; }

private:
    struct Dialog : DialogController {
        // Returning false keeps the dialog from opening, so only the request remains.
        static bool CanOpen(Record& record) { return sAsked.push_back(&record), false; }
    };
    // Static because CanOpen is, and therefore cleared by each constructor.
    static inline std::vector<Ref<Record>> sAsked;
};

}  // namespace qd
