// A dialog is opened with an object that contains everything the dialog needs, its init data:
//     struct StoreInitData : DialogInitProperties { std::string Category; };
//     class StoreDialog : public DialogController { ... void InitDialog(StoreInitData& record); };
//     registration.Register<StoreDialog, StoreInitData>("UI/Store/StoreDialog", "Store", 50, 8);
//
// After that, any code can open the dialog:
//     auto store = New<StoreInitData>();
//     store->Category = "hulls";
//     UIManager::Inst().QueueDialog(store);
//
// A dialog class may also have these functions:
//     static bool CanOpen(StoreInitData& record);
//     bool GoTo(StoreInitData& record);
//
// `CanOpen` is called before the dialog is loaded, and may change the init data. If it returns false, the dialog isn't
// opened. `GoTo` shows other init data in a dialog that is already open. If it returns false, the dialog is closed and
// opened again. Without `GoTo`, such requests are ignored.
#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Disposable.h"
#include <typeindex>

namespace qd {

struct DialogInitLayerOverride {
    int PriorityQueue = 0;
    int SubPriority = 0;
};

// Base class for the init data of dialogs. Create a new object for each request.
class DialogInitProperties : public ZelObject {
public:
    // If these are set, they replace the values that were registered for the dialog.
    std::optional<DialogInitLayerOverride> DialogLayerOverride;
    std::string DialogTagOverride;
    std::string DialogTemplateOverride;
    bool ClosesOthers = false;

    virtual void PreInit() {}
    virtual bool CanLoadDialog() { return true; }  // false refuses the request
    virtual void DialogWillBeQueued() {}
    virtual std::string GetTemplateOverride(std::string_view registered) {
        return DialogTemplateOverride.empty() ? std::string(registered) : DialogTemplateOverride;
    }
    // False closes the dialog before it becomes visible.
    virtual bool TemplateReadyShouldContinueLoad() { return true; }
    // Called once for each request. Receives the dialog after `InitDialog`, or null if the dialog can't be opened.
    virtual void OnDialogLoaded(DialogController*) {}
};

// Lets several dialog classes use the same type of init data, `T`. The classes have this interface, and the interface
// is registered instead of a class.
template <class T> class IPropertyInitialisableDialog {
public:
    virtual void InitDialog(T& record) = 0;  // called before the first frame of the dialog
protected:
    ~IPropertyInitialisableDialog() = default;
};

// Knows which dialog belongs to a type of init data, and its layer.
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
    // Null if the template contains another type of dialog.
    virtual DialogController* Find(SceneObject& object) const = 0;
    virtual void Init(DialogController& dialog, DialogInitProperties& record) const = 0;
};

class DialogRegistration : public ZelObject {
public:
    // `DialogType` can be an interface. The template's root object must have a component with this interface.
    template <class DialogType, std::derived_from<DialogInitProperties> Record>
    void Register(std::string_view path, std::string_view tag, int priorityQueue, int subPriority) {
        Add(New<Loader<DialogType, Record>>(path, tag, priorityQueue, subPriority));
    }
    // Looks for the type of `record` first, then for its base classes.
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
