// Opening a dialog with a record of what it needs, by `void InitDialog(Record&)`:
//     struct StoreInitData : DialogInitProperties { std::string Category; };
//     class StoreDialog : public DialogController { ... void InitDialog(StoreInitData& record); };
//     registration.Register<StoreDialog, StoreInitData>("UI/Store/StoreDialog", "Store", 50, 8);
// Then anybody opens it: `auto store = New<StoreInitData>(); store->Category = "hulls"; UIManager::Inst().QueueDialog(store);`
#pragma once
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Disposable.h"
#include <typeindex>

namespace qd {

struct DialogInitLayerOverride {
    int PriorityQueue = 0;
    int SubPriority = 0;
};

// Base of these records. One is made for each request.
class DialogInitProperties : public ZelObject {
public:
    std::optional<DialogInitLayerOverride> DialogLayerOverride;         // these replace what is registered
    std::string DialogTagOverride;
    std::string DialogTemplateOverride;

    virtual void PreInit() {}
    virtual bool CanLoadDialog() { return true; }       // false refuses the request
    virtual void DialogWillBeQueued() {}
    virtual std::string GetTemplateOverride(std::string_view registered) {
        return DialogTemplateOverride.empty() ? std::string(registered) : DialogTemplateOverride;
    }
    virtual bool TemplateReadyShouldContinueLoad() { return true; }     // false closes it before it is seen
    // Once for each request that was taken: the dialog, which has the record by now, or null when there will be none.
    virtual void OnDialogLoaded(DialogController*) {}
};

// For several dialogs that take the same record.
template <class T> class IPropertyInitialisableDialog {
public:
    virtual void InitDialog(T& record) = 0;             // before the first frame
protected:
    ~IPropertyInitialisableDialog() = default;
};

// Which dialog a kind of record opens, and where.
class DialogPropertyLoader : public ZelObject {
public:
    DialogPropertyLoader(std::string_view path, std::string_view tag, int priorityQueue, int subPriority)
        : Template(path), Tag(tag), PriorityQueue(priorityQueue), SubPriority(subPriority) {}
    const std::string Template, Tag;
    const int PriorityQueue, SubPriority;

    virtual std::type_index RecordType() const = 0;
    virtual bool Takes(const DialogInitProperties& record) const = 0;
    virtual void OnDialogLoaded(SceneObject* dialog, const std::string& path, DialogInitProperties& record) = 0;
};

class DialogRegistration : public ZelObject {
public:
    // `DialogType` may be an interface of several dialogs: any on the template's root will do.
    template <class DialogType, std::derived_from<DialogInitProperties> Record>
    void Register(std::string_view path, std::string_view tag, int priorityQueue, int subPriority) {
        Add(New<Loader<DialogType, Record>>(path, tag, priorityQueue, subPriority));
    }
    DialogPropertyLoader* GetLoader(const DialogInitProperties& record) const;      // for its own type, else for a base
    template <class Record> DialogPropertyLoader* GetLoader() const { return Find(typeid(Record)); }

private:
    template <class DialogType, class Record> class Loader final : public DialogPropertyLoader {
    public:
        using DialogPropertyLoader::DialogPropertyLoader;
        std::type_index RecordType() const override { return typeid(Record); }
        bool Takes(const DialogInitProperties& record) const override { return dynamic_cast<const Record*>(&record); }
        void OnDialogLoaded(SceneObject* object, const std::string& path, DialogInitProperties& record) override {
            auto* dialog = object ? object->Get<DialogType>() : nullptr;
            auto* controller = dynamic_cast<DialogController*>(dialog);
            if (object && !controller) ReportMissing(TypeName<DialogType>(), path);
            if (controller && !record.TemplateReadyShouldContinueLoad()) controller->Close();
            else if (controller) dialog->InitDialog(dynamic_cast<Record&>(record));
            record.OnDialogLoaded(controller && !controller->IsDisposed() ? controller : nullptr);
        }
    };
    static void ReportMissing(std::string_view dialogType, const std::string& path);
    void Add(Ref<DialogPropertyLoader> loader);
    DialogPropertyLoader* Find(std::type_index type) const;
    std::vector<Ref<DialogPropertyLoader>> mRegisteredLoaders;
};

}  // namespace qd
