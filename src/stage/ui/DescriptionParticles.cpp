#include "stage/ui/DescriptionParticles.h"

#include <algorithm>

#include "engine/runtime/SceneObjectPool.h"

namespace battle {

ParticleHandler::ParticleHandler(platform::SceneObject& place, std::string templateName, engine::ISceneObjectPool& pool)
    : _place(place), _particles(pool.Rent(templateName, &place)), _template(std::move(templateName)), _pool(pool) {
    _place->SetActive(true);
}

void ParticleHandler::Dispose() {
    if (_place) _place->SetActive(false);
    if (_particles) _pool.Return(_template, *_particles);
    _particles = {};
}

Ref<ParticleHandler> DescriptionParticles::ShowEffect(std::string_view id, engine::ISceneObjectPool& pool) {
    const auto settings = std::ranges::find(_settings, id, &ParticleSettings::Id);
    if (settings == _settings.end()) return nullptr;
    platform::RectTransform& place = *Owner().Rect();
    place.AnchoredPosition = settings->Position;
    place.SetSize(settings->Size);
    place.SetLocalScale(settings->Scale);
    return New<ParticleHandler>(Owner(), settings->Template, pool);
}

}   // namespace battle
