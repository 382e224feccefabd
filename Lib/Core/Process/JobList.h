#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/TypeInfo.h"
#include <stdexcept>
#include <vector>

namespace qd {

// Splits a large object into jobs, each a class of its own. `Update` calls the `Update` of all jobs that have one, in
// the order in which they were added. `Dispose` calls their `Dispose` in reverse order. Main thread.
class JobList {
public:
    template <class T, class... A> T& Add(A&&... arguments) {
        const Ref<T> made = New<T>(std::forward<A>(arguments)...);
        Job job{made, made.Get(), &typeid(T), nullptr, nullptr};
        if constexpr (requires { made->Update(0.f); })
            job.Update = [](void* object, float dt) { static_cast<T*>(object)->Update(dt); };
        else if constexpr (requires { made->Update(); })
            job.Update = [](void* object, float) { static_cast<T*>(object)->Update(); };
        if constexpr (requires { made->Dispose(); })
            job.Dispose = [](void* object) { static_cast<T*>(object)->Dispose(); };
        mJobs.push_back(std::move(job));
        return *made;
    }
    // Throws if there is no job of this type.
    template <class T> T& Get() const { return *static_cast<T*>(Find(typeid(T))); }
    void Update(float dt) {
        // by index, since a job may add another one or dispose them all
        for (size_t i = 0; i < mJobs.size() && !mHasEnded; ++i)
            if (mJobs[i].Update) mJobs[i].Update(mJobs[i].Object, dt);
    }
    void Dispose() {  // afterwards `Get` still finds the jobs
        if (std::exchange(mHasEnded, true)) return;
        for (size_t i = mJobs.size(); i-- > 0;) End(Job(mJobs[i]));
    }
private:
    struct Job {
        Ref<ZelObject> Held;
        void* Object;
        const std::type_info* Type;
        void (*Update)(void* job, float dt);  // null if the job has no `Update`
        void (*Dispose)(void* job);
    };
    static constexpr Logger log{"JobList"};
    // Catches exceptions, so that all other jobs are disposed, too. A job that stays active would disturb the next view
    // or session.
    static void End(const Job& job) {
        try {
            if (job.Dispose) job.Dispose(job.Object);
        } catch (const std::exception& error) {
            log.Remote("CRITICAL.JobList.Dispose", TypeName(*job.Type), ": ", error);
        }
    }
    void* Find(const std::type_info& type) const {
        for (const Job& job : mJobs)
            if (*job.Type == type) return job.Object;
        throw std::logic_error("there is no such job: " + TypeName(type));
    }
    std::vector<Job> mJobs;
    bool mHasEnded = false;
};

}  // namespace qd
