/*
 * Reads template files into inactive originals that stay in the scene, and makes instances by
 * copying an original's objects, components and members. Original parses a file, and Build and
 * BuildPart turn its elements into objects and components; a nested Use element leads back to
 * Original and then to Copy. Copying takes two passes, first the objects and components, then the
 * members, since a member may refer to something that comes later in the branch. Instantiate notes
 * the copies in the order of that walk, and Restore relies on walking the original in the same
 * order.
 */
#include "platform/templates/Templates.h"

#include <fmt/format.h>

#include <filesystem>

#include "base/Container.h"
#include "platform/templates/Element.h"
#include "platform/templates/Filling.h"
#include "platform/templates/Placement.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

/// Stands on the root of each instance and knows its parts, in the order of the original.
class TemplateInstance final : public Component {
public:
    std::string Template;
    // The root is at index 0, and each object comes before its children. The handle of a destroyed
    // part stays in the list, so that the indices after it still fit the original.
    std::vector<Handle<SceneObject>> Parts;
};

bool IsObject(const Element& element) {
    return element.Name == "Object" || element.Name == "Rect" || element.Name == "Use";
}

// Refuses misspelt attributes before anything is made from the element. Only a Use element may
// carry "template" besides the placement names.
void CheckAttributes(const Element& element, bool isUse) {
    for (const AuthoredText& text : element.Attributes) {
        const auto names = PlacementNames();
        if (std::find(names.begin(), names.end(), text.Name) != names.end() || (isUse && text.Name == "template"))
            continue;
        text.Place.Fail(fmt::format("<{}> has no \"{}\"{}", element.Name, text.Name,
                                    Suggest(text.Name, {names.begin(), names.end()})));
    }
}

void CopyPlace(const SceneObject& from, SceneObject& to) {
    if (const RectTransform* rect = from.Rect(); rect && to.Rect()) {
        to.Rect()->AnchorMin = rect->AnchorMin;
        to.Rect()->AnchorMax = rect->AnchorMax;
        to.Rect()->Pivot = rect->Pivot;
        to.Rect()->SizeDelta = rect->SizeDelta;
        // Anchors, pivot and size are already set here, and AnchoredPosition is written last, so
        // that its value has the final word over the x and y given with the local position.
        to.Rect()->SetLocalPosition(rect->LocalPosition());   // for the depth
        to.Rect()->AnchoredPosition = rect->AnchoredPosition;
    } else {
        to.Place().SetLocalPosition(from.Place().LocalPosition());
    }
    to.Place().SetLocalRotation(from.Place().LocalRotation());
    to.Place().SetLocalScale(from.Place().LocalScale());
}

}   // namespace

Templates::Templates(const ContentPaths& paths, Scene& scene, const ComponentTable& components,
                     base::Container& container)
    : _folder((paths.Content / "templates").string()), _scene(scene), _components(components), _container(container) {}
Templates::~Templates() {
    // The originals hang below the shelf and go with it. The handle is empty if no template was
    // ever read or the shelf is already gone.
    if (_shelf) _shelf->Destroy();
}

bool Templates::Exists(std::string_view name) const { return fs::exists(fmt::format("{}/{}.xml", _folder, name)); }

std::vector<std::string> Templates::AllNames() const {
    std::vector<std::string> names;
    if (!fs::exists(_folder)) return names;
    for (const auto& entry : fs::recursive_directory_iterator(_folder)) {
        // Gives names in the form that Exists and Original take: ui/Badge.xml below the folder
        // becomes "ui/Badge", with forward slashes on every platform.
        if (entry.path().extension() == ".xml")
            names.push_back(entry.path().lexically_relative(_folder).replace_extension().generic_string());
    }
    // Directory iteration has no defined order; sorting makes the result repeatable.
    std::sort(names.begin(), names.end());
    return names;
}

// ---- Reading

SceneObject& Templates::Original(std::string_view name) {
    // An original that has been destroyed leaves an empty handle here; its file is then read again
    // and the entry replaced below.
    if (const auto found = _originals.find(name); found != _originals.end() && found->second) return *found->second;
    const std::string shown = fmt::format("templates/{}.xml", name);
    // A template enters _originals only when it is complete, so one still under way shows up here.
    // If A uses B and B uses A, _reading holds A and B when A is asked for again, and that ends
    // the recursion.
    if (std::find(_reading.begin(), _reading.end(), name) != _reading.end())
        throw ContentError(shown + ": the template uses itself");
    const Element element = ParseXml(ReadWholeFile(fmt::format("{}/{}.xml", _folder, name), shown), shown);
    if (!IsObject(element))
        element.Place.Fail(fmt::format("a template begins with <Rect>, <Object> or <Use>, not <{}>", element.Name));

    if (!_shelf) {
        _shelf = _scene.Create("(templates)");
        // The shelf is switched off before anything is put into it, so that no component of an
        // original runs as part of the game.
        _shelf->SetActive(false);
    }
    struct Reading {
        std::vector<std::string>& Names;
        // Takes the name off again on return and on an exception alike; otherwise a failed
        // template would later be reported as using itself.
        ~Reading() { Names.pop_back(); }
    };
    _reading.emplace_back(name);
    const Reading reading{_reading};

    // On a board of its own, so that nothing half-built is left behind by an error.
    SceneObject& board = _scene.Create(std::string(name), _shelf.Get());
    try {
        // Each file has its own Filling, which is why references stay within the file. They are
        // resolved only after the whole tree is built, so an attribute may name an object written
        // further down.
        Filling filling(_mentions);
        SceneObject& original = Build(element, board, filling);
        filling.ResolveReferences();
        // "ui/Badge" gives "Badge". Without a slash, rfind returns npos, npos + 1 wraps to 0, and
        // the whole name is used.
        if (!element.Find("name")) original.SetName(std::string(name.substr(name.rfind('/') + 1)));
        _originals.insert_or_assign(std::string(name), original);
        return original;
    } catch (...) {
        board.Destroy();
        throw;
    }
}

SceneObject& Templates::Build(const Element& element, SceneObject& parent, Filling& filling) {
    const bool isUse = element.Name == "Use";
    CheckAttributes(element, isUse);
    SceneObject* object = nullptr;
    if (isUse) {
        const AuthoredText* name = element.Find("template");
        if (!name) element.Place.Fail("<Use> needs the name of a \"template\"");
        // Mentioned before the check, so that a missing template is reported to the filling as
        // well. The check itself lets the error point at the attribute rather than at a file that
        // cannot be read.
        filling.Mention(ContentKind::Template, *name);
        if (!Exists(name->Text)) name->Place.Fail(fmt::format("there is no templates/{}.xml", name->Text));
        object = &Copy(Original(name->Text), &parent);
    } else {
        object = &(element.Name == "Rect" ? _scene.CreateRectangle("", &parent) : _scene.Create("", &parent));
    }
    // Comes after the copying, so that attributes written on a Use element override what the other
    // template says, while the rest is kept.
    ReadPlacement(*object, element);
    filling.AddObject(*object);
    for (const Element& part : element.Children) BuildPart(part, *object, filling, isUse);
    return *object;
}

/// A child object, a component, or (in a `<Use>`) a change to what the other template has made: `<Title.Text
/// size="40"/>`.
void Templates::BuildPart(const Element& element, SceneObject& object, Filling& filling, bool isUse) {
    if (IsObject(element)) {
        Build(element, object, filling);
        return;
    }
    SceneObject* owner = &object;
    std::string_view name = element.Name;
    // The last dot separates the component from the path: "Content.Slot.Text" looks for the object
    // "Content/Slot" below this one and then for its "Text".
    if (const std::size_t dot = name.rfind('.'); dot != name.npos) {
        std::string path(name.substr(0, dot));
        name.remove_prefix(dot + 1);
        std::replace(path.begin(), path.end(), '.', '/');
        owner = object.Find(path);
        if (!owner) element.Place.Fail(fmt::format("\"{}\" holds no object \"{}\"", object.Name(), path));
        if (name == "Rect" || name == "Object") {
            CheckAttributes(element, false);
            ReadPlacement(*owner, element);
            // Passing true makes components written in here change those already present, as they
            // do directly inside a Use element.
            for (const Element& part : element.Children) BuildPart(part, *owner, filling, true);
            return;
        }
    }
    const ComponentType* type = _components.Find(name);
    if (!type) {
        std::vector<std::string_view> known = {"Rect", "Object", "Use"};
        for (const ComponentType& one : _components.All()) known.push_back(one.Name);
        element.Place.Fail(fmt::format("there is no component \"{}\"{}", name, Suggest(name, known)));
    }
    // In a plain object each component element adds one, even if its type is there already. In a
    // Use element or behind a path, the first component of the type is changed instead. If there
    // is none, a Use element adds it to its root, but a path is an error.
    const bool changes = isUse || owner != &object;
    const auto components = owner->Components();
    const auto present = std::find_if(components.begin(), components.end(),
                                      [&](const auto& one) { return _components.Of(*one) == type; });
    if (changes && present != components.end()) return FillComponent(element, **present, filling);
    if (owner != &object) element.Place.Fail(fmt::format("\"{}\" has no {} to change", owner->Name(), name));

    const base::Ref<Component> made = type->Make(_container);
    // Must come before the filling, because FillComponent asks the component for its owner.
    owner->Add(made);
    FillComponent(element, *made, filling);
}

void Templates::FillComponent(const Element& element, Component& component, Filling& filling) {
    constexpr std::string_view kOwn[] = {"enabled"};
    if (const AuthoredText* enabled = element.Find("enabled")) {
        if (enabled->Text != "true" && enabled->Text != "false") Filling::FailExpected(*enabled, "true or false");
        component._enabled = enabled->Text == "true";
    }
    const ComponentType& type = *_components.Of(component);
    filling.Current = &component.Owner();
    filling.ReadMembers(element, type.Members, type.Self(component), kOwn);
}

// ---- Copying

SceneObject& Templates::Instantiate(std::string_view name, SceneObject* parent) {
    SceneObject& original = Original(name);
    Counterparts counterparts;
    SceneObject& instance = CopyBranch(original, parent, counterparts);
    // Added while the root is still inactive; activation comes last, when members and note are
    // complete.
    auto& note = instance.AddComponent<TemplateInstance>();
    note.Template = name;
    note.Parts.reserve(counterparts.Objects.size());
    for (const auto& [from, to] : counterparts.Objects) note.Parts.emplace_back(to);
    instance.SetActive(original.IsActive());
    return instance;
}

SceneObject& Templates::Copy(SceneObject& original, SceneObject* parent) {
    Counterparts counterparts;
    SceneObject& copy = CopyBranch(original, parent, counterparts);
    copy.SetActive(original.IsActive());
    return copy;
}

/// The copy's root is left inactive, so that nobody in it wakes before all is there.
SceneObject& Templates::CopyBranch(SceneObject& original, SceneObject* parent, Counterparts& counterparts) {
    // Visits an object before its children and records it at once; this is the order of Parts.
    // Card with the children Title and Badge, and Label inside Badge, gives Card, Title, Badge,
    // Label.
    const auto copy = [&](auto& self, SceneObject& from, SceneObject* above) -> SceneObject& {
        SceneObject& to = from.Rect() ? _scene.CreateRectangle(from.Name(), above) : _scene.Create(from.Name(), above);
        to.SetActive(&from != &original && from.IsActive());
        CopyPlace(from, to);
        counterparts.Objects.emplace_back(&from, &to);
        for (const auto& component : from.Components()) {
            const ComponentType* type = _components.Of(*component);
            // Components without an entry in the table are left out of the copy, the
            // TemplateInstance note being looked up in the same way. CopyMembers can therefore
            // dereference the type of every pair without a check.
            if (!type) continue;
            const base::Ref<Component> made = type->Make(_container);
            to.Add(made);
            counterparts.Components.emplace_back(component.Get(), made.Get());
        }
        for (const auto& child : from.Children()) self(self, *child, &to);
        return to;
    };
    try {
        SceneObject& root = copy(copy, original, parent);
        CopyMembers(counterparts);
        return root;
    } catch (...) {
        // The first pair holds the root of the copy, and destroying it removes all that was made
        // below it. The list is empty if not even the root came about.
        if (!counterparts.Objects.empty()) counterparts.Objects.front().second->Destroy();
        throw;
    }
}

void Templates::CopyMembers(const Counterparts& counterparts) {
    for (const auto& [from, to] : counterparts.Components) {
        const ComponentType& type = *_components.Of(*from);
        for (const MemberBinding& member : type.Members) member.Copy(counterparts, type.Self(*from), type.Self(*to));
        to->SetEnabled(from->IsEnabled());
    }
}

void Templates::Restore(SceneObject& instance) {
    auto* note = instance.Get<TemplateInstance>();
    if (!note)
        throw std::logic_error(
            fmt::format("\"{}\" was not made from a template and cannot be restored.", instance.Name()));
    Counterparts counterparts;
    std::size_t next = 0;
    const auto pair = [&](auto& self, SceneObject& from) -> void {
        // The index moves on even when the part is gone, and the walk still enters its children,
        // so that later parts keep their partners. This needs an original with the same objects as
        // at the time of the copying.
        if (SceneObject* to = note->Parts[next++].Get()) {
            counterparts.Objects.emplace_back(&from, to);
            // Pairs components by type and order, each at most once. With Image, Text, Text in the
            // original and Text, Image, Text in the instance, the two Texts pair with indices 0
            // and 2.
            std::vector<bool> taken(to->Components().size());
            for (const auto& component : from.Components()) {
                const ComponentType* type = _components.Of(*component);
                for (std::size_t i = 0; type && i < taken.size(); ++i) {
                    Component& candidate = *to->Components()[i];
                    if (taken[i] || _components.Of(candidate) != type) continue;
                    taken[i] = true;
                    counterparts.Components.emplace_back(component.Get(), &candidate);
                    break;
                }
            }
        }
        for (const auto& child : from.Children()) self(self, *child);
    };
    pair(pair, Original(note->Template));

    for (const auto& [from, to] : counterparts.Objects) {
        // The root is exempt, since its parent is whatever the caller chose. A part that was moved
        // elsewhere keeps its place and active state, though its members are still copied below.
        if (to != &instance && counterparts.Of(from->Parent()) != to->Parent()) continue;   // now somebody else's
        CopyPlace(*from, *to);
        to->SetActive(from->IsActive());
    }
    CopyMembers(counterparts);
    // A separate loop, so that a callback finds the members of all the other components restored
    // too.
    for (const auto& [from, to] : counterparts.Components) to->OnRestored();
}

void Templates::Inject(SceneObject& branch, base::Container& services) {
    // The list is complete before the first Inject runs, so the calls do not happen in the middle
    // of the walk through the branch.
    std::vector<Component*> components;
    branch.CollectInChildren(components, true);
    for (Component* component : components) {
        if (const ComponentType* type = _components.Of(*component)) type->Inject(*component, services, {});
    }
}

}   // namespace platform
