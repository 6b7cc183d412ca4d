/*
 * Passes three signals of the frame loop on to registered objects, with one list for each kind of
 * tick. An object enters every list whose interface it implements. Handlers may register and
 * deregister objects during a run, because the position is kept in the list, where `Remove` can
 * correct it.
 */
#include "engine/runtime/TickableManager.h"

#include <algorithm>

namespace engine {

TickableManager::TickableManager(FrameLoop& frames)
    : _onFixedStep(frames.FixedStep.Subscribe([this] { Run(_fixedTickable, &IFixedTickable::FixedTick); })),
      _onLateUpdate(frames.LateUpdate.Subscribe([this] { Run(_lateTickable, &ILateTickable::LateTick); })),
      _onTick(frames.Tick.Subscribe([this] { Run(_tickable, &ITickable::Tick); })) {}

void TickableManager::Register(Object& tickable) {
    _fixedTickable.Add(tickable);
    _lateTickable.Add(tickable);
    _tickable.Add(tickable);
}

void TickableManager::Deregister(Object& tickable) {
    _fixedTickable.Remove(tickable);
    _lateTickable.Remove(tickable);
    _tickable.Remove(tickable);
}

template <class T>
void TickableManager::List<T>::Add(Object& object) {
    // Nothing checks for duplicates: an object registered twice is ticked twice, and each `Remove`
    // takes out one entry.
    if (T* item = dynamic_cast<T*>(&object)) Items.push_back(item);
}

template <class T>
void TickableManager::List<T>::Remove(Object& object) {
    const auto found = std::find(Items.begin(), Items.end(), dynamic_cast<T*>(&object));
    if (found == Items.end()) return;
    // If `Next` is 3 and the item at 1 goes, the rest move down and `Next` becomes 2; otherwise
    // one item would be skipped.
    if (static_cast<std::size_t>(found - Items.begin()) < Next) --Next;
    Items.erase(found);
}

template <class T>
void TickableManager::Run(List<T>& list, void (T::*tick)()) {
    // The size and `Enabled` are read anew for each item, so one added during the run still gets
    // its turn, and switching off stops the run midway.
    for (list.Next = 0; Enabled && list.Next < list.Items.size();) {
        // `Next` moves on before the call, so an item that removes itself counts as already
        // passed.
        T* item = list.Items[list.Next++];
        (item->*tick)();
    }
}

}   // namespace engine
