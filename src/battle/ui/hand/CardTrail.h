#pragma once
#include <vector>

#include <boost/describe/class.hpp>
#include <glm/vec2.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Colour.h"

namespace platform {
class Panel;
}

namespace battle {

/// The dots that lead from a dragged card to the tile that it is for. Grey, with a cross at the end, where it would do
/// nothing.
class CardTrail final : public platform::Component {
public:
    /// In the space of the object that holds the trail.
    void Show(glm::vec2 from, glm::vec2 to);
    void Hide();
    void SetWillDo(bool willDo);

private:
    std::vector<platform::Handle<platform::Panel>> _dots;   // from the card on
    platform::Handle<platform::SceneObject> _cross;
    platform::Colour _colour, _idleColour;
    float _bend = 0;
    BOOST_DESCRIBE_CLASS(CardTrail, (), (), (), (_dots, _cross, _colour, _idleColour, _bend))
};

}   // namespace battle
