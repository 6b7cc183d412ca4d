/*
 * Declares the authored list of comics and the service that serves them with their watched state.
 * The service reads the config by reference and builds its own models from it, while the save
 * receives the ids that were watched.
 */
#pragma once
#include <boost/describe/class.hpp>

#include "engine/save/SaveProvider.h"
#include "meta/worlds/Worlds.h"

namespace meta {

struct ComicsState;

/// content/config/Comics.json. The pictures of each stand in content/scenes.
class ComicsGlobalConfig final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    std::vector<ComicsConfig> Configs;
    ComicsViewport ViewportSize;
    BOOST_DESCRIBE_CLASS(ComicsGlobalConfig, (), (Configs, ViewportSize), (), ())
};

class ComicsService final : public virtual IComicsService {
public:
    ComicsService(engine::SaveProvider<ComicsState>& save, const ComicsGlobalConfig& config);

    const ComicsViewport& ViewportSize() const override { return _config.ViewportSize; }
    const ComicsModel& GetComics(std::string_view id) const override;
    const ComicsModel* TryGetComicsByDungeonId(std::string_view dungeonId) const override;
    void SetComicsAsWatched(std::string_view id) override;

private:
    engine::SaveProvider<ComicsState>& _save;
    // Kept by reference, and `ViewportSize` hands out a part of it, so the config must outlive the
    // service.
    const ComicsGlobalConfig& _config;
    std::vector<ComicsModel> _models;
};

}   // namespace meta
