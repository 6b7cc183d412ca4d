#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/assets/ContentPaths.h"
#include "platform/scene/Scene.h"
#include "platform/templates/ComponentTable.h"
#include "platform/templates/ContentName.h"

namespace platform {

struct Element;

/// Makes scene objects from content/templates/**.xml. A template is a tree:
///
///     <Rect name="Card" size="244 368">
///       <Image sprite="card/frame" colour="cream"/>                  a component, its members as attributes
///       <CardView title="Title" slots="Slot1 Slot2"/>                references go by object name, within the file
///       <Rect name="Title" anchor="top wide" height="48"> <Text size="32"/> </Rect>
///       <Use template="ui/Badge" name="New" anchor="top right" active="false">
///         <Label.Text term="NEW"/>                                   changes a component inside the other template
///         <Content.Rect> <Rect .../> </Content.Rect>                 changes an object inside it, and puts more there
///       </Use>
///     </Rect>
///
/// `<Object>` stands in the world, `<Rect>` in the user interface; Placement.h lists how both are placed. Records and
/// lists are elements inside their component: `<limits least="1" most="3"/>`, `<marks> <mark type="aim"/> ...
/// </marks>`. A template is read once; making one more is only copying.
class Templates final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    Templates(const ContentPaths& paths, Scene& scene, const ComponentTable& components, base::Container& container);
    ~Templates() override;

    /// The template itself, read if that has not been done yet. It is never active; `Copy` makes instances of it.
    SceneObject& Load(std::string_view name) { return Original(name); }

    /// Raises a ContentError that names file, line and what was expected. All members are set and all sizes valid
    /// before any callback runs.
    SceneObject& Instantiate(std::string_view name, SceneObject* parent = nullptr);
    bool Exists(std::string_view name) const;

    /// A copy of a living branch as it looks now. Its components start anew; what they were given by code stays behind.
    SceneObject& Copy(SceneObject& original, SceneObject* parent);

    /// Puts an instance back to what its template says, for a pool that hands it out again. What code has added stays.
    void Restore(SceneObject& instance);

    /// Calls the `Inject` methods of all components of a branch, with what `services` holds.
    void Inject(SceneObject& branch, base::Container& services);

    // For the content check
    std::vector<std::string> AllNames() const;
    const std::vector<ContentMention>& Mentions() const noexcept { return _mentions; }

private:
    SceneObject& Original(std::string_view name);
    SceneObject& Build(const Element& element, SceneObject& parent, class Filling& filling);
    void BuildPart(const Element& element, SceneObject& object, Filling& filling, bool isUse);
    void FillComponent(const Element& element, Component& component, Filling& filling);

    SceneObject& CopyBranch(SceneObject& original, SceneObject* parent, class Counterparts& counterparts);
    void CopyMembers(const Counterparts& counterparts);

    std::string _folder;
    Scene& _scene;
    const ComponentTable& _components;
    base::Container& _container;
    Handle<SceneObject> _shelf;   // holds the originals, never active
    std::map<std::string, Handle<SceneObject>, std::less<>> _originals;
    std::vector<std::string> _reading;
    std::vector<ContentMention> _mentions;
};

}   // namespace platform
