#pragma once
#include <boost/describe/class.hpp>
#include <functional>
#include <map>

#include "base/tasks/Task.h"
#include "engine/runtime/SceneSingletons.h"

namespace engine {

/// Runs routines for code that is no component, until the program ends: `SceneSingletons::Get<RoutineRunner>()`.
class RoutineRunner final : public SingletonSceneObject {
public:
    using Routine = std::function<Task<>(CancellationToken)>;

    /// One routine for each id: when the new one has taken its first step, the one before is stopped.
    Task<> StartRoutine(const Routine& routine, int id);

protected:
    void OnDestroy() override;
    /// Forgets what has ended.
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    struct Running {
        Task<> Work;
        CancellationSource Stop;
    };
    std::map<int, Running> _routines;
    BOOST_DESCRIBE_CLASS(RoutineRunner, (), (), (), ())
};

}   // namespace engine
