#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/JsonForward.h"
#include <filesystem>

namespace qd {

// A scene for developers that is described in a file; see `Content/Scenes/README.md`. Whenever the file has changed, it
// is read again. If it can't be read, the last scene stays on the screen, and the log has the reason.
class SceneFile : public ZelBehaviour {
    DESCRIBED(SceneFile, ZelBehaviour)
    DESCRIBED_END
public:
    // Returns the path of a scene's file, such as `Content/Scenes/Ship.json` for "Ship". Empty if there is none.
    static std::string Find(std::string_view name);
    bool Open(const std::string& path);  // false if the file can't be read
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
