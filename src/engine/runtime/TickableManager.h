#pragma once
#include <vector>

#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace engine {

/// Once per frame.
class ITickable : public virtual Object {
public:
    virtual void Tick() = 0;
};
/// Once per frame, after everything has moved.
class ILateTickable : public virtual Object {
public:
    virtual void LateTick() = 0;
};
/// Once per fixed step.
class IFixedTickable : public virtual Object {
public:
    virtual void FixedTick() = 0;
};

/// Calls plain objects each frame, in the order in which they were registered. Components are ticked by the scene, and
/// game logic runs in tasks; this is for the rest. The objects must be taken off before they go.
class TickableManager final : public virtual Object {
public:
    explicit TickableManager(FrameLoop& frames);

    /// For each of the three interfaces that the object has. Allowed during a pass, which then reaches it too.
    void Register(Object& tickable);
    /// Allowed during a pass: nobody else is skipped. An object that is not there is fine.
    void Deregister(Object& tickable);

    /// False stops all calls, also a pass that is under way.
    bool Enabled = true;

private:
    template <class T>
    struct List {
        std::vector<T*> Items;
        std::size_t Next = 0;   // whom the running pass calls next

        void Add(Object& object);
        void Remove(Object& object);
    };
    template <class T>
    void Run(List<T>& list, void (T::*tick)());

    List<IFixedTickable> _fixedTickable;
    List<ILateTickable> _lateTickable;
    List<ITickable> _tickable;
    Subscription _onFixedStep, _onLateUpdate, _onTick;
};

}   // namespace engine
