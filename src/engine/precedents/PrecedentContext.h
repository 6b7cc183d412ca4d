#pragma once
#include <functional>

#include "base/Container.h"
#include "base/Event.h"
#include "base/Tasks.h"
#include "engine/precedents/IPrecedent.h"
#include "engine/precedents/NamedDataStorage.h"

namespace engine {

struct PrecedentInfo;
class PrecedentModule;

/// What belongs to one start of a precedent: its container, its token, its data, its end. Ending happens once, in this
/// order: the precedent cleans up (`EventDispose`), the result is set and all who await it go on, the token is
/// cancelled.
class PrecedentContext final : public IPrecedentCompletionSource, public IPrecedentNavigation {
public:
    static constexpr bool kIsRegistered = true;   // a precedent may take its own in its constructor

    PrecedentContext(PrecedentModule& module, Ref<base::Container> container, const PrecedentInfo& info,
                     Ref<NamedDataStorage> data, const CancellationToken& ct);
    ~PrecedentContext() override;

    const PrecedentInfo& Info() const noexcept { return _info; }
    CancellationSource& Cts() noexcept { return _cts; }
    NamedDataStorage& TypedDataStorage() noexcept { return *_data; }   // by names, whatever its own says

    /// Where the precedent and all that it opens are built.
    base::Container& Container() noexcept { return *_container; }
    /// For installers: a scope of the precedent's own. It is disposed with the precedent.
    void SetContainer(Ref<base::Container> container);

    /// The configuration that the project context names for this class, or else the one that all share.
    template <class T>
    const T& Config() {
        if (const void* own = _buildValues.Find(KeyOf<T>())) return *static_cast<const T*>(own);
        return _container->Get<T>();
    }
    void SetBuildValues(Overrides values) { _buildValues = std::move(values); }

    /// Waits for the start, then for the entry.
    Task<Value> EntryTask();
    void SetEntryTask(Task<Value> task) { _entry.TrySetResult(std::move(task)); }
    /// The same for the framework: whether the entry ended well. Its failure is left to whoever opened the precedent.
    Task<bool> EnteredAsync();
    Task<Value> ResultTask() const noexcept { return _result.GetTask(); }
    /// False at its end, and when the whole program ends.
    bool IsOpen() const noexcept;

    /// Ends it together with whoever opened it. Called once it is built: only then it can clean up.
    void FollowCaller(const CancellationToken& ct);

    bool TrySetResult(Value result) override;
    bool TryComplete() override { return TrySetResult(Value()); }
    bool TrySetException(std::exception_ptr error) override;
    bool TrySetCanceled();
    /// Ends it as a task of its own has ended, which did not end well. Who deals with the failure there has dealt with
    /// it here.
    template <class T>
    void EndLike(const Task<T>& task) {
        if (task.Status() == TaskStatus::Cancelled) TrySetCanceled();
        else EndWith(task.Error(), task.Shared()->IsFailureTaken());
    }

    /// Without it an end only sets the result: the precedent works on, until somebody calls `Dispose`.
    bool AutoDispose = true;
    /// Cancels the token, and the result if there is none yet.
    void Dispose();

    /// A precedent that this one opens is built in its container.
    Ref<IPrecedentBuilder> Build(std::string id, CancellationToken ct) override;
    /// The class that opened this one. Empty: nobody but the program.
    std::string Opener() const { return _data->GetOrDefault<std::string>(kOpener); }

    /// Raised once, before the result can be seen.
    Event<> EventDispose;

private:
    static constexpr const char* kOpener = "Precedent.Opener";

    bool TryDispose(const std::function<bool()>& complete);
    void EndWith(std::exception_ptr error, bool isTaken);

    PrecedentModule& _module;
    Ref<base::Container> _container;
    Ref<base::Container> _ownContainer;
    const PrecedentInfo& _info;
    Ref<NamedDataStorage> _data;
    Overrides _buildValues;
    CancellationSource _cts;
    CancellationRegistration _callerCancelled;
    CompletionSource<Task<Value>> _entry;
    CompletionSource<Value> _result;
    bool _disposing = false;
};

}   // namespace engine
