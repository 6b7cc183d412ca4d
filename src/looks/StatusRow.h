#pragma once
#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "base/Container.h"
#include "base/Event.h"
#include "platform/assets/ContentPaths.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Colour.h"
#include "rules/records/Status.h"

namespace platform {
class ComponentTable;
class Image;
class Text;
}   // namespace platform

namespace battle {

/// How a status is shown. What has no line in content/config/StatusLooks.json is not.
struct StatusLook {
    std::string Status;   // its class
    platform::TextName Name;
    platform::PictureName Icon;
    bool Harms = false;   // whoever holds it
    BOOST_DESCRIBE_CLASS(StatusLook, (), (Status, Name, Icon, Harms), (), ())
};

class StatusLooks final : public virtual Object {
public:
    explicit StatusLooks(platform::ContentPaths paths);
    const StatusLook* Find(std::string_view status) const;
    const std::vector<StatusLook>& All() const noexcept { return _looks; }

private:
    std::vector<StatusLook> _looks;
};

/// One status: its icon and the turns that it still lasts.
class StatusPill final : public platform::Component {
public:
    void Show(const StatusLook& look, int turnsLeft);

private:
    platform::Handle<platform::Image> _icon;
    platform::Handle<platform::Text> _turns;
    platform::Colour _helps, _harms;
    BOOST_DESCRIBE_CLASS(StatusPill, (), (), (), (_icon, _turns, _helps, _harms))
};

/// What a unit holds, as far as there are pills for it, and how many more.
class StatusRow final : public platform::Component {
public:
    explicit StatusRow(StatusLooks& looks) : _looks(looks) {}
    /// None: nothing is shown. It must let go before the unit ends.
    void Follow(const IStatusable* unit);

protected:
    void OnEnable() override;
    void OnDisable() override { _onLateUpdate.Remove(); }

private:
    void Update();

    StatusLooks& _looks;
    std::vector<platform::Handle<StatusPill>> _pills;
    platform::Handle<platform::Text> _more;
    const IStatusable* _unit = nullptr;
    std::vector<HeldStatus> _shown;
    Subscription _onLateUpdate;
    BOOST_DESCRIBE_CLASS(StatusRow, (), (), (), (_pills, _more))
};

/// For both the units and the HUD, whichever comes first.
void RegisterStatuses(platform::ComponentTable& table);
void RegisterStatuses(Container& services);

}   // namespace battle
