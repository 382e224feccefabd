#include "Game/Test/Scenes/SceneFile.h"
#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Paths.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(SceneFile)

static constexpr Logger sceneLog = Log::GetLoggerForClass<SceneFile>();

std::string SceneFile::Find(std::string_view name) {
    for (const std::string& path : {std::string(name), Paths::Program() + "/Scenes/" + std::string(name) + ".json"})
        if (path.ends_with(".json") && std::filesystem::is_regular_file(path)) return path;
    return {};
}

bool SceneFile::Open(const std::string& path) {
    mPath = path;
    return Read();
}

// `take` removes the values of the scene object from `entry`. What is left are the component's fields.
static void AddObject(SceneObject& below, Json entry, Reading& reading) {
    const auto take = [&](const char* key, auto value) {
        if (const auto found = entry.find(key); found != entry.end()) {
            value = found->get<decltype(value)>();
            entry.erase(found);
        }
        return value;
    };
    const std::string kind = take("is", std::string());
    const std::vector<float> at = take("at", std::vector<float>{0, 0});
    const Ref<SceneObject> object = New<SceneObject>(take("name", kind), &below);
    object->SetLocalPosition({at.at(0), at.at(1), 0});
    object->SetLocalRotation(FromEuler({0, 0, take("turn", 0.f)}));
    if (const float speed = take("spin", 0.f); speed != 0) object->Add<AutoRotater>().rotationSpeed = speed;
    if (take("stays", false)) object->Add<GlobalPositionLock>();
    for (const Json& child : take("objects", Json::array())) AddObject(*object, child, reading);
    if (kind.empty()) return;
    const Ref<ZelObject> made = MakeByName(kind);
    auto* component = dynamic_cast<FXTestComponent*>(made.Get());
    if (!component) return reading.Report("\"" + kind + "\" is no component of a scene");
    if (ReadFields(*component, entry, reading)) object->Add(component);
}

bool SceneFile::Read() {
    Reading reading;
    mWritten = std::filesystem::last_write_time(mPath);
    const Ref<SceneObject> scene = New<SceneObject>("Scene", &Object());
    scene->SetActive(false);  // components start only after all of them were read
    try {
        std::string text, problem;
        if (!ReadFile(mPath, text, &problem)) throw Error(problem);
        const Json file = Json::parse(text, nullptr, true, true);
        const Ref<ZelObject> made = MakeByName("FXTestManager");
        auto* manager = static_cast<FXTestManager*>(made.Get());
        if (ReadFields(*manager, file.at("view"), reading)) scene->Add(manager);
        for (const Json& entry : file.at("objects")) AddObject(*scene, entry, reading);
    } catch (const std::exception& error) {
        reading.Report(error.what());
    }
    for (const std::string& problem : reading.Problems) sceneLog.Error(mPath, ": ", problem);
    if (!reading.Problems.empty()) return scene->DestroyNow(), false;
    if (mScene) mScene->DestroyNow();
    mScene = scene;
    scene->SetActive(true);
    return true;
}

void SceneFile::OnFrame() {
    constexpr float LOOK_AGAIN = 0.5f;  // seconds
    mUntilLook -= 1 / 60.f;
    if (mUntilLook > 0 || mPath.empty()) return;
    mUntilLook = LOOK_AGAIN;
    std::error_code isGone;  // the file may be missing for a moment while an editor saves it
    if (const auto written = std::filesystem::last_write_time(mPath, isGone); !isGone && written != mWritten)
        (void)Read();
}

}  // namespace qd
