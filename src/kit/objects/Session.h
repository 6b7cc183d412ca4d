#pragma once
#include <vector>

#include "base/Object.h"

namespace base {

class IInitable : public virtual Object {
public:
    virtual void Init() = 0;
    virtual void DeInit() = 0;
    virtual bool Inited() const = 0;
};

/// A part of a session that starts and ends with it.
class ISessionModule : public IInitable {};

class ISession : public virtual Object {
public:
    virtual void AddModule(Ref<ISessionModule> module) = 0;
    virtual void RemoveModule(const Ref<ISessionModule>& module) = 0;
};

/// Starts and ends its modules together, in the order in which they were added. One that joins or leaves while the
/// session runs is started or ended at once.
class Session : public ISession {
public:
    const std::vector<Ref<ISessionModule>>& Modules() const noexcept { return _modules; }
    virtual bool Inited() const = 0;

    void InitModules();
    void DeInitModules();
    void AddModule(Ref<ISessionModule> module) override;
    /// Raises when the module is not of this session.
    void RemoveModule(const Ref<ISessionModule>& module) override;

private:
    std::vector<Ref<ISessionModule>> _modules;
    bool _modulesInited = false;
};

}   // namespace base
