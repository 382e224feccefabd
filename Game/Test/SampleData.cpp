#include "Game/Test/SampleData.h"
#include "Game/Data/GameState.h"
#include "Game/UIControllers/Common/Accordion/AccordionList.h"
#include "Game/UIControllers/Common/Outfitting/DoubleiController.h"
#include "Game/UIControllers/Common/Switches/SwitchCategory.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Json.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

static std::string ReadAsset(const std::string& path) {
    const Ref<ZelObject> file = Assets::LoadNow(path, BYTES_KIND);
    return file ? static_cast<const BytesAsset&>(*file).Bytes : std::string();
}

std::string SampleData::LoadDefinitions() {
    static Ref<GameState> sState;  // must exist as long as anything shows its objects
    sState = New<GameState>();
    const bool isRead = sState->ReadPack(ReadAsset("descriptors/gamestate_en_US/gamestate_en_US_.bytes"),
        ReadAsset("descriptors/gamestate_en_US/schemas.bytes"));
    return isRead ? "" : "The definitions can't be read: build the content anew.";
}

// ---- The data tree ----

static void FillItem(Context& context, const std::string& key, const Json& value) {
    if (value.is_object()) return SampleData::Fill(*context.Get(key), value);
    if (value.is_array()) {
        const Ref<ContextList> list = context.Get<ContextList>(key);
        if (!list) throw Error("Something else than a list is at " + key);
        list->Clear();
        for (const Json& item : value) FillItem(*list, "NEW", item);
    } else if (value.is_number_integer()) {
        const auto number = value.get<int64_t>();
        if (number == static_cast<int>(number)) context.SetItem(key, static_cast<int>(number));
        else context.SetItem(key, number);
    } else if (value.is_boolean()) context.SetItem(key, value.get<bool>() ? 1 : 0);
    else if (value.is_number()) context.SetItem(key, value.get<float>());
    else if (value.is_string()) context.SetItem(key, value.get_ref<const std::string&>());
}

void SampleData::Fill(Context& context, const Json& data) {
    for (const auto& [key, value] : data.items()) FillItem(context, key, value);
}

// ---- Lists ----

static std::vector<std::string> PathsOf(const Json& rows) {
    std::vector<std::string> paths;
    if (rows.is_array()) {
        for (const Json& path : rows) paths.push_back(path.get<std::string>());
        return paths;
    }
    const std::string place = rows.get<std::string>();
    if (const Ref<Context> container = Context::Root().Exists(place))
        for (std::string_view key : container->Keys())
            if (container->Exists(key)) paths.push_back(place + "." + std::string(key));
    return paths;
}

static SceneObject* FindIn(SceneObject& shown, std::string_view name) {
    SceneObject* found = nullptr;
    shown.VisitSubtree(Inactive::INCLUDE, [&](SceneObject& object) {
        if (object.Name() == name) found = &object;
        return found != nullptr;
    });
    return found;
}

static void FillLists(SceneObject& shown, const Json& lists, std::vector<std::string>& problems) {
    for (const auto& [name, rows] : lists.items()) {
        SceneObject* place = FindIn(shown, name);
        if (auto* picker = place ? place->Get<DoubleiController>() : nullptr) {
            std::vector<std::string> types = PathsOf(rows);
            for (std::string& type : types) type.erase(0, type.rfind('.') + 1);
            picker->SetItems(types);
            continue;
        }
        auto* list = place ? place->GetInSubtree<DynamicZelTableComponent>(Inactive::INCLUDE) : nullptr;
        auto* tabs = place && !list ? place->GetInSubtree<TabGroupManager>(Inactive::INCLUDE) : nullptr;
        auto* sections = place ? place->GetInSubtree<SwitchCategoryManager>(Inactive::INCLUDE) : nullptr;
        auto* switches = place && !sections ? place->GetInSubtree<SwitchGroup>(Inactive::INCLUDE) : nullptr;
        if (sections) {
            for (const auto& [title, items] : rows.items())
                for (const std::string& path : PathsOf(items)) sections->AddSwitch(title, path);
            sections->DataLoadComplete();
            continue;
        }
        const std::vector<std::string> paths = PathsOf(rows);
        if (list) list->ShowItems(paths);
        else if (tabs) tabs->InitTabsFromData(paths);
        else if (switches) switches->InitSwitchesFromData(paths);
        else if (auto* accordion = place ? place->GetInSubtree<AccordionListManager>(Inactive::INCLUDE) : nullptr)
            accordion->InitListFromData(paths);
        else problems.push_back("there is no list or row of tabs \"" + name + "\"");
    }
}

SceneObject* SampleData::Show(std::string_view templatePath, SceneObject& parent, std::vector<std::string>& problems) {
    std::string path(templatePath.substr(templatePath.starts_with('@') ? 1 : 0)), problem;
    if (path.ends_with(".template")) path.resize(path.size() - std::string_view(".template").size());
    const std::string text = ReadAsset(path + ".sample.json");
    Json sample;
    if (!text.empty() && !ParseJson(text, sample, &problem)) problems.push_back(problem);
    if (!sample.is_object()) sample = Json::object();
    SceneObject* shown = nullptr;
    try {
        if (sample.contains("player")) Config::Inst().USER_ID = sample["player"].get<std::string>();
        if (sample.contains("data")) Fill(Context::Root(), sample["data"]);
        const Template* found = Template::Find(path);
        shown = found ? &AddChild(parent, *found) : nullptr;
        if (shown && sample.contains("paths"))
            for (const auto& [name, path] : sample["paths"].items()) {
                SceneObject* object = name == "root" ? shown : FindIn(*shown, name);
                if (auto* place = object ? object->Get<ContextPathComponent>() : nullptr)
                    place->SetPath(path.get<std::string>());
                else problems.push_back("there is no object \"" + name + "\" with a path");
            }
        if (shown && sample.contains("lists")) FillLists(*shown, sample["lists"], problems);
    } catch (const std::exception& error) {
        problems.emplace_back(error.what());
    }
    for (std::string& each : problems) each.insert(0, path + ".sample.json: ");
    return shown;
}

}  // namespace qd
