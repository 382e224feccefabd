#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/TypeInfo.h"
#include <stdexcept>
#include <vector>

namespace qd {

// Splits a large object into subsystems, each a class of its own. `Update` calls the `Update` of all subsystems that
// have one, in the order in which they were added. `Dispose` calls their `Dispose` in reverse order. Main thread.
class SubsystemList {
public:
    template <class T, class... A> T& Add(A&&... arguments) {
        const Ref<T> made = New<T>(std::forward<A>(arguments)...);
        Subsystem subsystem{made, made.Get(), &typeid(T), nullptr, nullptr};
        if constexpr (requires { made->Update(0.f); })
            subsystem.Update = [](void* object, float dt) { static_cast<T*>(object)->Update(dt); };
        else if constexpr (requires { made->Update(); })
            subsystem.Update = [](void* object, float) { static_cast<T*>(object)->Update(); };
        if constexpr (requires { made->Dispose(); })
            subsystem.Dispose = [](void* object) { static_cast<T*>(object)->Dispose(); };
        mSubsystems.push_back(std::move(subsystem));
        return *made;
    }
    // throws if there is no subsystem of this type
    template <class T> T& Get() const { return *static_cast<T*>(Find(typeid(T))); }
    void Update(float dt) {
        // by index, since a subsystem may add another one or dispose them all
        for (size_t i = 0; i < mSubsystems.size() && !mHasEnded; ++i)
            if (mSubsystems[i].Update) mSubsystems[i].Update(mSubsystems[i].Object, dt);
    }
    void Dispose() {  // afterwards `Get` still finds the subsystems
        if (std::exchange(mHasEnded, true)) return;
        for (size_t i = mSubsystems.size(); i-- > 0;) End(Subsystem(mSubsystems[i]));
    }
private:
    struct Subsystem {
        Ref<ZelObject> Held;
        void* Object;
        const std::type_info* Type;
        void (*Update)(void* subsystem, float dt);  // null if the subsystem has no `Update`
        void (*Dispose)(void* subsystem);
    };
    static constexpr Logger log{"SubsystemList"};
    // Catches exceptions, so that all other subsystems are disposed, too.
    static void End(const Subsystem& subsystem) {
        try {
            if (subsystem.Dispose) subsystem.Dispose(subsystem.Object);
        } catch (const std::exception& error) {
            log.Remote("CRITICAL.SubsystemList.Dispose", TypeName(*subsystem.Type), ": ", error);
        }
    }
    void* Find(const std::type_info& type) const {
        for (const Subsystem& subsystem : mSubsystems)
            if (*subsystem.Type == type) return subsystem.Object;
        throw std::logic_error("there is no such subsystem: " + TypeName(type));
    }
    std::vector<Subsystem> mSubsystems;
    bool mHasEnded = false;
};

}  // namespace qd
