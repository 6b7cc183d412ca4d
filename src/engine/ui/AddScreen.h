#pragma once
// Costs compile time: only for the Register.cpp of each feature, which includes its screens, too.
#include "engine/Host.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenConfigs.h"
#include "engine/ui/ScreenUtils.h"
#include "platform/templates/Bind.h"

namespace engine {
namespace detail {

template <class T, class Given, class... Listed>
constexpr bool ShowTakes(Shows<Listed...>) {
    if constexpr (sizeof...(Listed) > 0) {
        return (std::is_same_v<Given, typename SignatureOf<Listed>::Type> || ...);
    } else {
        bool takes = std::is_same_v<Given, Signature<>> && !ShowName::Has<T> && !ShowName::HasAsync<T>;
        if constexpr (ShowName::IsSingle<T>) takes |= std::is_same_v<Given, ShowName::SignatureOfPlain<T>>;
        if constexpr (ShowName::IsSingleAsync<T>) takes |= std::is_same_v<Given, ShowName::SignatureOfAsync<T>>;
        return takes;
    }
}

template <class T>
concept IsIncluded = requires { sizeof(T); };

template <class View>
std::vector<std::string_view> UnsetParts(const platform::SceneObject& screen) {
    using namespace boost::describe;
    std::vector<std::string_view> unset;
    if constexpr (platform::binding::Described<View>) {
        const View* view = screen.Get<View>();
        if (!view) return unset;
        boost::mp11::mp_for_each<describe_members<View, mod_any_access | mod_inherited>>([&](auto member) {
            const auto& part = view->*member.pointer;
            if constexpr (platform::binding::IsHandle<std::remove_cvref_t<decltype(part)>>::value) {
                if (!part) unset.push_back(platform::binding::AuthoredName<decltype(member)>());
            }
        });
    }
    return unset;
}

}   // namespace detail

/// A screen that nobody opens through a `ScreenOf`. The options are those of `PrecedentRegistry::Add`.
template <class Presenter, class... Options>
void AddScreen(Host& host, ScreenConfig layer) {
    host.Components.Add<typename Presenter::ViewType>();
    host.Registry.Add<Presenter, Options...>();
    using View = typename Presenter::ViewType;
    const std::string view(WithoutNamespace(TypeName<View>()));
    auto& configs = host.Services->Get<ScreenConfigs>();
    configs.Add(TypeName<Presenter>(), std::move(layer));
    configs.Views.push_back({view, &detail::UnsetParts<View>});
    host.Checks.Need(platform::ContentKind::Template, "screens/" + view);
}

/// Adds a screen with its view, and says on which layer it stands:
///
///     AddScreen(host, meta::EnergyScreen, UiLayers::PopupStack);
///
/// The compiler compares the screen with what its callers know of it.
template <class Presenter, class R, class... Args, class... Options>
void AddScreen(Host& host, const ScreenOf<Presenter, R(Args...)>&, ScreenConfig layer, Options...) {
    static_assert(detail::IsIncluded<Presenter>, "Include the header of this screen in the file that adds it");
    using Given = detail::Signature<std::decay_t<Args>...>;
    static_assert(detail::ShowTakes<Presenter, Given>(typename detail::OptionOf<Shows, Options...>::Type()),
                  "The screen's Show or ShowAsync must take exactly the types that its ScreenOf names");
    static_assert(std::is_same_v<R, typename Presenter::AnswerType>,
                  "The screen must give the answer that its ScreenOf names: class X : public Screen<XScreen, bool>");
    AddScreen<Presenter, Options...>(host, std::move(layer));
}

/// A type for generated code that must name one and has nothing to say.
class Dummy {};

}   // namespace engine
