#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/JsonForward.h"
#include <filesystem>

namespace qd {

// A scene for developers that a file describes: `Content/Scenes/README.md` says how. It is read again whenever the file
// has changed; one that can't be read leaves the last scene on the screen, and the log says why.
class SceneFile : public ZelBehaviour {
    DESCRIBED(SceneFile, ZelBehaviour)
    DESCRIBED_END
public:
    // "Ship" is `Content/Scenes/Ship.json` below the working folder. Empty when there is no such file.
    static std::string Find(std::string_view name);
    bool Open(const std::string& path);  // false when it can't be read
protected:
    void OnFrame() override;
private:
    bool Read();
    std::string mPath;
    std::filesystem::file_time_type mWritten;
    WeakRef<SceneObject> mScene;
    float mUntilLook = 0;
};

}  // namespace qd
