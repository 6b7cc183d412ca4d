#pragma once
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Object.h"
#include "platform/scene/Component.h"

namespace base {
class Container;
class Overrides;
}   // namespace base

namespace platform {

struct AuthoredText;
struct Element;
class Filling;
class Counterparts;

/// How one described member is read and copied. Made by Bind.h from the description inside the class.
struct MemberBinding {
    std::string_view Name;   // as templates write it: "colour" for `_colour` and for `Colour`
    void (*ReadText)(Filling& filling, const AuthoredText& text, void* object);
    void (*ReadElement)(Filling& filling, const Element& element, void* object);
    void (*Copy)(const Counterparts& counterparts, const void* from, void* to);
};

/// One class of components, as templates know it.
struct ComponentType {
    std::string Name;
    std::type_index Type;
    std::span<const MemberBinding> Members;
    base::Ref<Component> (*Make)(base::Container& container);
    void* (*Self)(Component& component);   // as the class itself, for the bindings
    /// Calls the `Inject` method of the class, if it has one.
    void (*Inject)(Component& component, base::Container& container, const base::Overrides& overrides);
};

/// Every component that a template may name. Each module fills it with one function:
///
///     #include "platform/templates/Bind.h"   // only here: it costs compile time
///     void RegisterBattleViews(ComponentTable& table) {
///         table.Add<TileView>();
///         table.Add<HeroView>();
///     }
///
/// The class describes its bindable members inside itself:
///
///     class TileView final : public Component {
///         ...
///         glm::vec3 _pointOffset{0};
///         Handle<BoxCollider> _boxCollider;
///         BOOST_DESCRIBE_CLASS(TileView, (), (), (), (_pointOffset, _boxCollider))
///     };
///
/// (with `boost/describe/class.hpp`), and a template writes `<TileView pointOffset="0 0.5 0" boxCollider="Box"/>`.
/// Its constructor takes services of the whole program, like any other object that a container builds. What belongs to
/// one run or battle comes through a method `Inject`, which is called when a view is lent to a screen
/// (Templates::Inject).
class ComponentTable {
public:
    template <class T>
    void Add();   // defined in Bind.h

    const ComponentType* Find(std::string_view name) const noexcept;
    /// The type of an existing component; none if only code makes such ones.
    const ComponentType* Of(const Component& component) const noexcept;
    std::span<const ComponentType> All() const noexcept { return _types; }

private:
    void Add(ComponentType type);
    std::vector<ComponentType> _types;
    std::unordered_map<std::type_index, std::size_t> _byType;
};

}   // namespace platform
