#pragma once
#include <vector>

#include <boost/describe/class.hpp>
#include <glm/vec2.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "rules/Enums.h"

namespace platform {
class Templates;
}

namespace battle {

class CardViewConfig;

/// The pile behind a card that is shown: so many are still to come.
class FakeCardsStackController final : public platform::Component {
public:
    FakeCardsStackController(platform::Templates& templates, CardViewConfig& config)
        : _templates(templates), _config(config) {}

    /// Builds the pile anew. The card on top is the template's own; the others stand behind it.
    void Initialize(int count, RarityValue rarity);
    void DestroyInstances();

private:
    platform::Templates& _templates;
    CardViewConfig& _config;
    platform::Handle<platform::SceneObject> _stack;   // one card; its panel takes the rarity's frame
    glm::vec2 _shift{5};                              // from each card to the next one behind it
    int _maxCountInStack = 5;
    std::vector<platform::Handle<platform::SceneObject>> _instances;

    BOOST_DESCRIBE_CLASS(FakeCardsStackController, (), (), (), (_stack, _shift, _maxCountInStack))
};

}   // namespace battle
