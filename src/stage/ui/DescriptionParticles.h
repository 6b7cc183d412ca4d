#pragma once
#include <optional>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>
#include <glm/glm.hpp>

#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/templates/ContentName.h"
#include "rules/Disposable.h"

namespace engine {
class ISceneObjectPool;
}

namespace battle {

/// What flies round one kind of elite, and where.
struct ParticleSettings {
    std::string Id;   // the name of the EnemyType
    glm::vec2 Position{0}, Size{0};
    glm::vec3 Scale{1};
    platform::TemplateName Template;
    BOOST_DESCRIBE_CLASS(ParticleSettings, (), (Id, Position, Size, Scale, Template), (), ())
};

/// An effect that is being shown, until it is disposed.
class ParticleHandler final : public virtual IDisposable {
public:
    ParticleHandler(platform::SceneObject& place, std::string templateName, engine::ISceneObjectPool& pool);
    void Dispose() override;

private:
    platform::Handle<platform::SceneObject> _place, _particles;
    std::string _template;
    engine::ISceneObjectPool& _pool;
};

/// The place of such an effect. It is off while there is none.
class DescriptionParticles final : public platform::Component {
public:
    /// None: nothing is authored for that id.
    Ref<ParticleHandler> ShowEffect(std::string_view id, engine::ISceneObjectPool& pool);

private:
    std::vector<ParticleSettings> _settings;
    BOOST_DESCRIBE_CLASS(DescriptionParticles, (), (), (), (_settings))
};

}   // namespace battle
