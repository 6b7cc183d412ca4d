/*
 * Finds, builds and keeps services in a chain of containers. A request looks through the
 * overrides, then from the container asked up to its parents; a registered object is built at its
 * first request and kept where it is registered. A type without a registration can still be built
 * if the caller brings a maker. Names of what is under construction are stacked for each thread,
 * so an error can tell who needed the service. Children hold and count their parent, whose
 * contents therefore outlast theirs.
 */
#include "base/Container.h"

#include <stdexcept>

#include "base/log/EngineLog.h"

namespace base {
namespace {

// Holds views, not copies, so a name must outlive the step that pushed it.
std::vector<std::string_view>& Building() {
    static thread_local std::vector<std::string_view> names;
    return names;
}

}   // namespace

Container::BuildStep::BuildStep(std::string_view name) { Building().push_back(name); }
Container::BuildStep::~BuildStep() { Building().pop_back(); }

Container::Container(Ref<Container> parent) : _parent(std::move(parent)) {
    if (_parent) _parent->_children++;
    Borrow<Container>(*this);
}

Container::~Container() { Free(); }

void Container::LetGo() {
    _isUnused = true;
    if (_children == 0) Free();   // otherwise the last of them does it
}

void Container::Free() {
    // What was made last may use what was made before it, and all may use what came from outside.
    while (!_made.empty()) _made.pop_back();
    _entries.clear();
    // Emptying `_parent` keeps a second `Free`, such as the destructor's, from counting this child
    // down twice. The local reference holds the parent until the count is done.
    const Ref<Container> parent = std::exchange(_parent, nullptr);
    if (parent && --parent->_children == 0 && parent->_isUnused) parent->Free();
}

void Container::Fail(std::string_view name, std::string_view problem) {
    std::string text = std::string(name) + " " + std::string(problem);
    // Goes from the innermost step outwards: "A is not registered, needed by B, needed by C."
    for (auto taker = Building().rbegin(); taker != Building().rend(); ++taker)
        text += ", needed by " + std::string(*taker);
    throw std::runtime_error(text + ".");
}

// The nearest registration wins. Its container is returned too, because the object must be made
// and kept there.
std::pair<Container*, const Container::Named*> Container::Find(TypeKey key) const noexcept {
    for (const Container* at = this; at; at = at->_parent.Get()) {
        if (const auto found = at->_entries.find(key); found != at->_entries.end()) {
            return {const_cast<Container*>(at), &found->second};
        }
    }
    return {nullptr, nullptr};
}

void Container::MakeShared(Entry& entry) {
    if (entry.BeingMade) Fail(entry.Name, "needs itself through the objects it takes; let one of them take a Lazy");
    if (_disposed) Fail(entry.Name, "was asked for after its container had been disposed");
    entry.BeingMade = true;
    // Clears the mark even when the maker throws, so that a later request can try again.
    struct End {
        Entry& entry;
        ~End() { entry.BeingMade = false; }
    } end{entry};
    const BuildStep step(entry.Name);
    Made made = entry.Make(*this, nullptr);
    entry.Concrete = made.Concrete;
    // Added only once it is complete. If A takes B, B is added while A is still being made, so A
    // is destroyed first.
    _made.push_back(std::move(made));
}

bool Container::TracksRegistrations() const noexcept {
    const Container* at = this;
    while (at && !at->_tracksRegistrations) at = at->_parent.Get();
    return at != nullptr;
}

ContainerRegistrationTracking::ContainerRegistrationTracking(Container& container) : _container(&container) {
    container._tracksRegistrations = true;
}

void Container::NoteOwnCopy(TypeKey key, std::string_view name) {
    Container* top = this;
    while (top->_parent) top = top->_parent.Get();
    // The topmost container remembers, for each type, the last container that made its own copy.
    // The reference is weak, so this keeps no container alive.
    WeakRef<Container>& known = top->_unregistered[key];
    if (const Container* other = known.Get(); other && !other->_disposed) {
        EngineLog::Warning(std::string(name) + " is registered nowhere, so two containers have one each; add " +
                           "Single<" + std::string(name) + "> where the shared one belongs");
    }
    known = this;
}

void* Container::GetShared(TypeKey key, std::string_view name, const Maker& unregistered, const Overrides* overrides) {
    if (overrides) {
        if (void* object = overrides->Find(key)) return object;
    }
    auto [container, named] = Find(key);
    if (!named) {
        if (!unregistered) Fail(name, "is not registered");
        if (TracksRegistrations()) Fail("Type " + std::string(name), "was not explicitly registered in the container");
        NoteOwnCopy(key, name);
        auto entry = std::make_shared<Entry>();
        entry->Name = name;
        entry->Make = unregistered;
        // The container that was asked becomes the owner, and later requests from it or its
        // children find this entry.
        container = this;
        named = &(_entries[key] = {std::move(entry), [](void* object) { return object; }});
    }
    const Named found = *named;   // building it may register more
    // Built by the owner of the registration, not by the asker, so a child's registrations don't
    // leak into a shared object.
    if (!found.What->Concrete) container->MakeShared(*found.What);
    return found.Cast(found.What->Concrete);
}

Ref<Object> Container::GetOwned(TypeKey key, std::string_view name, const Maker& unregistered,
                                const Overrides* overrides, void*& object) {
    // A registered or overridden type is shared, so no owner is returned. Otherwise each call
    // builds a new object, which the container does not keep and the caller must hold.
    if (Find(key).second || (overrides && overrides->Find(key))) {
        object = GetShared(key, name, unregistered, overrides);
        return nullptr;
    }
    if (!unregistered) Fail(name, "is not registered");
    const BuildStep step(name);
    const Made made = unregistered(*this, overrides);
    object = made.Concrete;
    return made.Owner;
}

void Container::Dispose() {
    if (_disposed) return;
    // Set before anything is disposed: a repeated call returns at once, and no shared object can
    // be made from here on.
    _disposed = true;
    // Disposing a service may drop the last outside reference to this container, which must
    // survive the loop.
    const Ref<Container> keep(this);
    // Last made goes first, as in `Free`, and one failure doesn't keep the others from being
    // disposed.
    for (std::size_t i = _made.size(); i-- > 0;) {
        if (!_made[i].Dispose) continue;
        try {
            _made[i].Dispose(_made[i].Concrete);
        } catch (...) {
            MakeUnhandled(std::current_exception(), "disposing a service");
        }
    }
    CloseScope();
}

}   // namespace base
