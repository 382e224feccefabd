#include "Game/Controllers/GameController.h"
#include "Game/Controllers/GridPositionable.h"
#include "Platform/Base/Base64.h"
#include "QDProto/Lines.h"

namespace qd {

const LineTable<GameController> GameController::LINES{
    // a new object
    {decltype(LINES)::On<&GameController::ResponseOnInstanceCreated>("t")},
    // a new building that has no place yet
    {decltype(LINES)::On<&GameController::ResponseOnInstanceAnnounced>("n")},
    // the object is gone; the base's server says v,ID,d instead
    {decltype(LINES)::On<&GameController::RemoveInstance>("d")},
    // sets the value NAME of an object, of several (12;34) or of a type (OreMineA)
    {decltype(LINES)::On<&GameController::SetText>("s")},
    // the same for a whole number
    {decltype(LINES)::On<&GameController::SetProperty<int>>("i")},
    // the same for a real number
    {decltype(LINES)::On<&GameController::SetProperty<float>>("f")},
    // the same for a flag, 0 or 1
    {decltype(LINES)::On<&GameController::SetFlag>("b")},
    // the same for a long number
    {decltype(LINES)::On<&GameController::SetProperty<int64_t>>("l")},
    // the same for a text in Base64, which may contain commas
    {decltype(LINES)::On<&GameController::SetEncodedText>("s64")},
};

void GameController::DispatchText(Text lines) {
    ForEachLine(lines, [&](Text line) {
        const std::vector<Text> tokens = Split(line, ',');
        try {
            if (!IsDisposed()) Dispatch(tokens);
        } catch (const std::exception& error) {
            log.Error(ControllerTypeName(), " can't read a line that begins with \"", tokens[0], "\": ", error.what());
        }
    });
}

void GameController::CheckName(Text name) {
    if (name.empty() || name.find('.') != name.npos)
        throw BadLine("\"" + std::string(name) + "\" can't name an object");
}

// ---- New and removed objects ----

void GameController::ResponseOnInstanceCreated(Text id, Text type, std::optional<int> gridRotation) {
    AddInstance({.Id = id, .Type = type, .GridRotation = gridRotation});
}

void GameController::ResponseOnInstanceAnnounced(Text id, Text type, std::optional<int> gridRotation) {
    AddInstance({.Id = id, .Type = type, .GridRotation = gridRotation, .IsPlacement = true});
}

void GameController::RemoveInstance(Text id) {
    CheckName(id);
    if (const Ref<ObjectController> object = FindObj(id)) object->Dispose();
    else Context::Root().ClearData(mInstancePath + "." + std::string(id));
}

ObjectController* GameController::CreateInstance(const NewObject& line) {
    Context& root = Context::Root();
    CheckName(line.Id);
    CheckName(line.Type);
    const std::string path = mInstancePath + "." + std::string(line.Id),
                      definition = "objects." + std::string(line.Type);
    const std::string kind = line.Kind.empty() ? root.Get(definition)->GetNonEmptyStringOrElse("tag", line.Type)
                                               : std::string(line.Kind);

    const Ref<ObjectController> announced = FindObj(line.Id);
    if (announced && announced->IsPlacement() && !line.IsPlacement && announced->Kind() == kind) {
        if (auto* onGrid = dynamic_cast<IGridPositionableController*>(announced.Get()); onGrid && line.GridRotation)
            onGrid->SetGridRot(*line.GridRotation);
        return announced->OnPlacementComplete(), nullptr;
    }
    if (announced && announced->IsPlacement() && line.IsPlacement
        && announced->Node().GetValueOrElse("type.type", "") == line.Type)
        return nullptr;  // the object already exists, as the server has announced it before
    if (!announced && root.Item(path) && !root.Exists(path))
        throw BadLine("\"" + std::string(line.Id) + "\" is a value of " + mInstancePath);
    const Ref<Context> before = root.Exists(path);
    const Ref<ObjectController> object = Create(line.Id, kind);
    if (!object) return DebugUtils::Break("Failed creating instance ", line.Id, ", of kind \"", kind, "\""), nullptr;
    // The new object may have replaced an old one. When the old one was disposed, an event handler may have disposed
    // this `GameController`, too.
    if (IsDisposed()) {
        object->Dispose();
        return nullptr;
    }
    root.SetItem(path + ".type", ">!/" + definition);
    object->mIsPlacement = line.IsPlacement;
    object->SetContext(path);
    object->Init();
    if (!object->IsDisposed()) PlaceOnGrid(*object, line.GridRotation);
    // Dialogs that show the old object's node now show the new one.
    if (before && root.Exists(path) != before) before->TriggerRebind();
    return object->IsDisposed() ? nullptr : object.Get();
}

// Sets the object's size on the grid. The definition has a size for each rotation: "2x3,3x2".
void GameController::PlaceOnGrid(ObjectController& object, std::optional<int> rotation) {
    auto* onGrid = dynamic_cast<IGridPositionableController*>(&object);
    if (!onGrid) return;
    if (onGrid->HasOneCell()) return onGrid->SetGridSize({1, 1});
    if (rotation) onGrid->SetGridRot(*rotation);
    const std::string sizes = object.CurrentContext() ? object.Node().GetValueOrElse("type.gridSize", "")
                                                      : std::string();
    if (sizes.empty()) return;
    const std::vector<std::string_view> rotations = Split(sizes, ',');
    const auto index = static_cast<size_t>(rotation.value_or(0));
    DebugUtils::Assert(index < rotations.size(), "Grid size invalid for instance ", object.Id(), ", of kind \"",
        object.Kind(), "\". Grid size string: ", sizes);
    // For an unknown rotation, the first size is used. If the building had no size, players wouldn't see it, and it
    // would block all other construction.
    const std::string_view turned = rotations[index < rotations.size() ? index : 0];
    const std::vector<std::string_view> size = Split(turned, 'x');
    Vector2 cells;
    const bool isRead = size.size() == 2 && FromText(size[0], cells.x) && FromText(size[1], cells.y);
    DebugUtils::Assert(isRead, "Rotation string invalid for instance ", object.Id(), ", of kind \"", object.Kind(),
        "\". Rotation string: ", turned);
    if (isRead) onGrid->SetGridSize(cells);
}

Ref<ObjectController> GameController::Create(std::string_view id, std::string_view kind) {
    DebugUtils::Assert(!id.empty(), "Unable to create an object controller for a null id");
    const auto registered = mKinds.find(kind);
    const Creator& creator = registered == mKinds.end() ? mDefaultKind : registered->second;
    if (!creator.Make) {
        log.Error(ControllerTypeName(), ": nothing mirrors objects of kind ", kind);
        return nullptr;
    }
    const Ref<ObjectController> object = creator.Make();
    if (Ref<ObjectController> present = FindObj(id)) {
        log.Warn(ControllerTypeName(), ": Instance ID already exists: ", id);
        if (dynamic_cast<IErrorOnRecreate*>(present.Get()))
            log.Remote("ERROR.GameController.Create", "Unexpected re-creation of instance. Kind: ", kind,
                ", Type: ", TypeName(typeid(*present)));
        Replace(std::move(present));
    }
    if (creator.Has == Instances::ONE)
        for (const auto& present : std::vector(mAllObjects.rbegin(), mAllObjects.rend()))
            if (typeid(*present) == *creator.Type) Replace(present);
    object->mId = id;
    object->mKind = kind;
    object->mScope = this;
    mObjects.insert_or_assign(object->mId, object);
    mAllObjects.push_back(object);
    object->OnDisposing.Add<&GameController::OnObjectDisposing>(this);
    return object;
}

void GameController::Forget(ObjectController& object) {
    if (const auto found = mObjects.find(object.Id()); found != mObjects.end() && found->second.Get() == &object)
        mObjects.erase(found);
    std::erase_if(mAllObjects, [&](const auto& held) { return held.Get() == &object; });
}

void GameController::Replace(Ref<ObjectController> object) {
    object->OnDisposing.Remove<&GameController::OnObjectDisposing>(this);
    object->Dispose();
    Forget(*object);
}

void GameController::OnObjectDisposing(ObjectController& object) {
    const Ref<ObjectController> held = &object;
    Forget(object);
    OnObjectRemoved.Raise(object);
}

// ---- Values ----

static void Write(std::string_view path, ContextValue value) {
    Context& root = Context::Root();
    try {
        return root.SetItem(path, value);
    } catch (const Error&) {
        // A value in the data tree keeps its type. The server may send another type, such as "2.0" for a whole number.
        using enum ContextValue::Kind;
        const ContextValue present = root.GetRawValue(path);
        const std::string text = ToText(value);
        double number = 0;
        if (present.IsText()) return root.SetPlainText(path, text);
        if (!present.IsNumber() || !FromText(text, number)) throw;
        if (present.GetKind() == FLOAT) return root.SetItem(path, static_cast<float>(number));
        if (present.GetKind() == LONG) return root.SetItem(path, ToLong(number));
        if (std::abs(number) > std::numeric_limits<int>::max()) throw;
        root.SetItem(path, static_cast<int>(number));
    }
}

// `ids` are objects that all get the value: "12;34". If one of them can't take it, the others still get it.
template <class T> void GameController::SetProperty(Text ids, Text name, T value) {
    if (ids.empty()) throw BadLine("nobody has the property");
    std::string refused;
    for (const Text id : Split(ids, ';')) {
        if (id.empty()) continue;
        const bool isInstance = id[0] >= '0' && id[0] <= '9';
        std::string path = isInstance ? mInstancePath : "objects";
        (((path += '.') += id) += '.') += name;
        try {
            if constexpr (std::same_as<T, Text>) Write(path, ContextValue::Plain(value));
            else Write(path, value);
            if (isInstance) SetObjectProperty(id, name, value);
            else OnDefinitionSet(id, name);
        } catch (const std::exception& error) {
            ((refused += refused.empty() ? "" : "; ") += id) += std::string(": ") + error.what();
        }
    }
    if (!refused.empty()) throw BadLine(refused);
}

// A text from the server that begins with ">/" or ">!/" is a link to another node of the data tree. But names and
// notices are written by players, so they are always plain text.
void GameController::SetText(Text ids, Text name, Text value) {
    const bool isWritten = name == "name" || name == "announce" || name == "notices";
    const bool isLink = !isWritten && (value.starts_with(">/") || value.starts_with(">!/"));
    if (isLink) SetProperty<std::string>(ids, name, std::string(value));
    else SetProperty<Text>(ids, name, value);
}

void GameController::SetEncodedText(Text ids, Text name, Text value) {
    std::string text;
    if (!FromBase64(value, text)) throw BadLine("a text isn't Base64");
    SetProperty<Text>(ids, name, text);
}

void GameController::SetObjectProperty(std::string_view id, std::string_view name, const Value& value) {
    if (const Ref<ObjectController> object = FindObj(id)) object->OnPropertySet(name, value);
}

// ---- Lines for one object ----

bool GameController::DispatchToObject(std::string_view id, Tokens line) {
    const Ref<ObjectController> object = FindObj(id);
    return object && object->Dispatch(line);
}

bool GameController::DispatchEventToObject(std::string_view id, Tokens line) {
    const Ref<ObjectController> object = FindObj(id);
    return object && object->DispatchEvent(line);
}

void GameController::DisposeObjects() {
    const std::vector<Ref<ObjectController>> objects = mAllObjects;
    for (const auto& object : objects) object->OnDisposing.Remove<&GameController::OnObjectDisposing>(this);
    for (const auto& object : objects) object->Dispose();
    // An event handler may have created new objects, which are kept.
    std::erase_if(mObjects, [](const auto& held) { return held.second->IsDisposed(); });
    std::erase_if(mAllObjects, [](const auto& held) { return held->IsDisposed(); });
}

void GameController::Clear() { DisposeObjects(); }

void GameController::Dispose() {
    if (std::exchange(mIsDisposing, true)) return;
    OnDisposed.Raise();
    DisposeObjects();
    mInstancesContext = nullptr;
    Disposable::Dispose();
}

}  // namespace qd
