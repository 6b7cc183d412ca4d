#pragma once
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Container.h"
#include "base/TypeName.h"
#include "engine/precedents/Lifecycle.h"
#include "engine/precedents/Precedent.h"

namespace engine {

/// Marks whoever fills a container.
class IContainerInstaller : public virtual Object {};

/// Extends the module's container once, when the module is made. The screen system does.
class IPrecedentSystemInstaller : public IContainerInstaller {
public:
    virtual void Install(Container& container) = 0;
};

/// What the module knows of one class of precedents.
struct PrecedentInfo {
    explicit PrecedentInfo(std::string_view id);

    std::string_view Id;          // "battle::BattleGameplay"
    std::string_view ShortName;   // "BattleGameplay"
    Ref<Precedent> (*Make)(Container& container, const Overrides& overrides) = nullptr;
    /// Builds the installer in the module's container and runs its `Install`: without arguments, or with those of the
    /// start followed by the context. None for most classes.
    void (*Install)(Container& module, PrecedentContext& context, const Arguments* arguments) = nullptr;
    LifecycleMethods Entry, Show, Hide;
};

/// Options of `PrecedentRegistry::Add`: the installer of a class that has a container of its own, and the signatures of
/// methods that have overloads, as in `Entries<void(), void(Ref<DungeonResult>)>`.
template <class... Installer>
struct InstalledBy {};
template <class... Signatures>
struct Entries {};
template <class... Signatures>
struct Shows {};

namespace detail {

/// The option of one kind, or an empty one.
template <template <class...> class Kind, class... Options>
struct OptionOf {
    using Type = Kind<>;
};
template <template <class...> class Kind, class... Content, class... Rest>
struct OptionOf<Kind, Kind<Content...>, Rest...> {
    using Type = Kind<Content...>;
};
template <template <class...> class Kind, class Other, class... Rest>
struct OptionOf<Kind, Other, Rest...> : OptionOf<Kind, Rest...> {};

template <class Installer>
void RunInstaller(Container& module, PrecedentContext& context, const Arguments* arguments) {
    static_assert(InstallName::Has<Installer>, "An installer needs a public method Install");
    LifecycleMethods methods("Install", TypeName<Installer>());
    FindMethods<Installer, InstallName>(methods);
    const Ref<Installer> installer = module.Make<Installer>(Overrides().With(context));
    if (!arguments) return methods.InvokePlainNow(*installer, nullptr);
    Arguments given = *arguments;
    given.emplace_back(Ref(&context));
    methods.InvokePlainNow(*installer, &given);
}

}   // namespace detail

/// The flows, screens and shared systems of the program. Each module of the game has one function that adds its own, a
/// line for each: `registry.Add<DungeonGameplay>();` Screens have their own, `AddScreen` of "engine/ui/AddScreen.h".
class PrecedentRegistry {
public:
    template <class T, class... Options>
    void Add() {
        auto info = std::make_unique<PrecedentInfo>(TypeName<T>());
        info->Make = [](Container& container, const Overrides& overrides) {
            return Ref<Precedent>(container.Make<T>(overrides));
        };
        [&]<class... Signatures>(Entries<Signatures...>) {
            detail::FindMethods<T, detail::EntryName, Signatures...>(info->Entry);
        }(typename detail::OptionOf<Entries, Options...>::Type());
        [&]<class... Signatures>(Shows<Signatures...>) {
            detail::FindMethods<T, detail::ShowName, Signatures...>(info->Show);
        }(typename detail::OptionOf<Shows, Options...>::Type());
        detail::FindMethods<T, detail::HideName>(info->Hide);
        [&]<class... Installer>(InstalledBy<Installer...>) {
            ((info->Install = &detail::RunInstaller<Installer>), ...);
        }(typename detail::OptionOf<InstalledBy, Options...>::Type());
        Keep(std::move(info));
    }

    /// One object for the program, made with the module, found as T and as each of the interfaces. A class that the
    /// general container already serves stays that same object.
    template <class T, class... Interfaces>
    void System() {
        _systems.push_back({[](Container& container) {
                                if (!container.Has<T>()) container.Single<T, Interfaces...>();
                            },
                            [](Container& container) { container.Get<T>(); }});
    }
    template <class T>
    void SystemInstaller() {
        _installers.push_back({WithoutNamespace(TypeName<T>()), [](Container& container, const Overrides& overrides) {
                                   container.Make<T>(overrides)->Install(container);
                               }});
    }

    /// None if nobody registered that class.
    const PrecedentInfo* Find(std::string_view id) const noexcept;
    std::vector<const PrecedentInfo*> All() const;

private:
    friend class PrecedentModule;
    struct SystemEntry {
        void (*Register)(Container& container);
        void (*Create)(Container& container);
    };
    struct InstallerEntry {
        std::string_view ShortName;
        void (*Run)(Container& container, const Overrides& overrides);
    };

    void Keep(std::unique_ptr<PrecedentInfo> info);

    std::vector<std::unique_ptr<PrecedentInfo>> _infos;
    std::unordered_map<std::string_view, const PrecedentInfo*> _typeById;
    std::vector<SystemEntry> _systems;
    std::vector<InstallerEntry> _installers;
};

}   // namespace engine
