#pragma once
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "platform/scene/SceneObject.h"
#include "platform/templates/ComponentTable.h"
#include "platform/templates/ContentName.h"
#include "platform/templates/Element.h"

namespace platform {

/// The objects of one template while they are being made: what the members of its components are read against.
class Filling {
public:
    explicit Filling(std::vector<ContentMention>& mentions) : _mentions(mentions) {}

    /// `temper is "mild"; expected one of Calm, Angry`, at its line.
    [[noreturn]] static void FailExpected(const AuthoredText& text, std::string_view expected);
    /// Attributes and elements go to the members of those names; the attributes `others` belong to somebody else.
    void ReadMembers(const Element& element, std::span<const MemberBinding> members, void* object,
                     std::span<const std::string_view> others = {});

    void Mention(ContentKind kind, const AuthoredText& text) { _mentions.push_back({kind, text.Text, text.Place}); }

    /// Names may be used before their objects, so they are looked up when all exist. `take` answers the name of
    /// the class that the object lacks ("platform::Button"), or nothing.
    void Refer(const AuthoredText& text, std::function<std::string_view(SceneObject&)> take);
    void AddObject(SceneObject& object) { _objects.push_back(&object); }
    SceneObject& FindObject(const AuthoredText& path) const;
    void ResolveReferences();

    SceneObject* Current = nullptr;   // whose component is being filled; "." refers to it

private:
    struct Reference {
        AuthoredText Text;
        SceneObject* From;
        std::function<std::string_view(SceneObject&)> Take;
    };
    std::vector<ContentMention>& _mentions;
    std::vector<SceneObject*> _objects;
    std::vector<Reference> _references;
};

/// Which parts of a copy stand for which of the original. What lies outside the original stands for itself.
class Counterparts {
public:
    std::vector<std::pair<SceneObject*, SceneObject*>> Objects;
    std::vector<std::pair<Component*, Component*>> Components;

    SceneObject* Of(SceneObject* original) const noexcept { return Find(Objects, original); }
    Component* Of(Component* original) const noexcept { return Find(Components, original); }

private:
    template <class T>
    static T* Find(const std::vector<std::pair<T*, T*>>& pairs, T* original) noexcept {
        for (const auto& [known, copy] : pairs) {
            if (known == original) return copy;
        }
        return original;
    }
};

/// The words of a list: "a b c" or "a, b c, d".
std::vector<AuthoredText> Split(const AuthoredText& text);
/// Answers how many numbers stand there, or -1 if there is anything else or more than `into` holds.
int ParseNumbers(std::string_view text, std::span<float> into) noexcept;

}   // namespace platform
