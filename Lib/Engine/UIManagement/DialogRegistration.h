// Opening a dialog with a record of what it needs, by `void InitDialog(Record&)`:
//     struct StoreInitData : DialogInitProperties { std::string Category; };
//     class StoreDialog : public DialogController { ... void InitDialog(StoreInitData& record); };
//     registration.Register<StoreDialog, StoreInitData>("UI/Store/StoreDialog", "Store", 50, 8);
//
// Then any code can open it:
//     auto store = New<StoreInitData>();
//     store->Category = "hulls";
//     UIManager::Inst().QueueDialog(store);
//
// A dialog class may also have, for each of its records:
//     static bool CanOpen(StoreInitData& record);
//     bool GoTo(StoreInitData& record);
//
// `CanOpen` is called before the dialog is loaded. It may complete the record. If it returns false, the dialog isn't
// opened, and `CanOpen` itself may show why or open something else. `GoTo` is called when the dialog is open already,
// to show what the record names. If it returns false, the dialog is opened anew. Without `GoTo`, an open dialog isn't
// opened a second time.
#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Disposable.h"
#include <typeindex>

namespace qd {

struct DialogInitLayerOverride {
    int PriorityQueue = 0;
    int SubPriority = 0;
};

// Base of the records with which dialogs are opened. Each request needs a new record.
class DialogInitProperties : public ZelObject {
public:
    // the overrides replace the values that were registered
    std::optional<DialogInitLayerOverride> DialogLayerOverride;
    std::string DialogTagOverride;
    std::string DialogTemplateOverride;
    // closes all other dialogs first, for example those from which the player has come here
    bool ClosesOthers = false;

    virtual void PreInit() {}
    virtual bool CanLoadDialog() { return true; }  // return false to refuse the request
    virtual void DialogWillBeQueued() {}
    virtual std::string GetTemplateOverride(std::string_view registered) {
        return DialogTemplateOverride.empty() ? std::string(registered) : DialogTemplateOverride;
    }
    // return false to close the dialog before it becomes visible
    virtual bool TemplateReadyShouldContinueLoad() { return true; }
    // Called once for each request: with the dialog, which has got the record by then, or with null when there will be
    // no dialog.
    virtual void OnDialogLoaded(DialogController*) {}
};

// Interface of several dialogs that take the same record.
template <class T> class IPropertyInitialisableDialog {
public:
    virtual void InitDialog(T& record) = 0;  // called before the first frame of the dialog
protected:
    ~IPropertyInitialisableDialog() = default;
};

// Knows which dialog is opened for a type of record, and in which layer.
class DialogPropertyLoader : public ZelObject {
public:
    DialogPropertyLoader(std::string_view path, std::string_view tag, int priorityQueue, int subPriority)
        : Template(path), Tag(tag), PriorityQueue(priorityQueue), SubPriority(subPriority) {}
    const std::string Template, Tag;
    const int PriorityQueue, SubPriority;
    enum class IfOpen { REFUSED, SHOWN, OPENED_ANEW };

    virtual std::type_index RecordType() const = 0;
    virtual bool Takes(const DialogInitProperties& record) const = 0;
    virtual bool CanOpen(DialogInitProperties& record) const = 0;
    virtual IfOpen GoTo(DialogController& open, DialogInitProperties& record) const = 0;
    void OnDialogLoaded(SceneObject* object, Ref<DialogInitProperties> record) const;

protected:
    // Null when the template has a dialog of another class.
    virtual DialogController* Find(SceneObject& object) const = 0;
    virtual void Init(DialogController& dialog, DialogInitProperties& record) const = 0;
};

class DialogRegistration : public ZelObject {
public:
    // `DialogType` may be an interface of several dialogs: any on the template's root will do.
    template <class DialogType, std::derived_from<DialogInitProperties> Record>
    void Register(std::string_view path, std::string_view tag, int priorityQueue, int subPriority) {
        Add(New<Loader<DialogType, Record>>(path, tag, priorityQueue, subPriority));
    }
    // looks for the record's own type first, then for its base types
    DialogPropertyLoader* GetLoader(const DialogInitProperties& record) const;
    template <class Record> DialogPropertyLoader* GetLoader() const { return Find(typeid(Record)); }

private:
    template <class DialogType, class Record> class Loader final : public DialogPropertyLoader {
        static constexpr bool IS_ASKED = requires(Record& own) { DialogType::CanOpen(own); };
    public:
        using DialogPropertyLoader::DialogPropertyLoader;
        std::type_index RecordType() const override { return typeid(Record); }
        bool Takes(const DialogInitProperties& record) const override { return dynamic_cast<const Record*>(&record); }
        bool CanOpen(DialogInitProperties& record) const override {
            if constexpr (IS_ASKED) return DialogType::CanOpen(dynamic_cast<Record&>(record));
            else return true;
        }
        IfOpen GoTo(DialogController& open, DialogInitProperties& record) const override {
            if constexpr (requires(DialogType& dialog, Record& own) { dialog.GoTo(own); })
                if (auto* dialog = dynamic_cast<DialogType*>(&open))
                    return dialog->GoTo(dynamic_cast<Record&>(record)) ? IfOpen::SHOWN : IfOpen::OPENED_ANEW;
            return IfOpen::REFUSED;
        }
    protected:
        DialogController* Find(SceneObject& object) const override {
            return dynamic_cast<DialogController*>(object.Get<DialogType>());
        }
        void Init(DialogController& dialog, DialogInitProperties& record) const override {
            if constexpr (requires(DialogType& own, Record& its) { own.InitDialog(its); })
                dynamic_cast<DialogType&>(dialog).InitDialog(dynamic_cast<Record&>(record));
            else
                static_assert(IS_ASKED || sizeof(Record) == sizeof(DialogInitProperties),
                    "The dialog has no InitDialog for what this record says");
        }
    };
    void Add(Ref<DialogPropertyLoader> loader);
    DialogPropertyLoader* Find(std::type_index type) const;
    std::vector<Ref<DialogPropertyLoader>> mRegisteredLoaders;
};

}  // namespace qd
