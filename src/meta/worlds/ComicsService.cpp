/*
 * Joins the authored comics with the saved list of watched ids into one model each, and answers
 * lookups from those models. The watched flag thus lives twice, in the model and in the save, and
 * `SetComicsAsWatched` changes both together.
 */
#include "meta/worlds/ComicsService.h"

#include <algorithm>
#include <stdexcept>

#include "meta/worlds/State.h"

namespace meta {

ComicsService::ComicsService(engine::SaveProvider<ComicsState>& save, const ComicsGlobalConfig& config)
    : _save(save), _config(config) {
    for (const auto& comics : config.Configs) {
        // An id must be unique, because lookups stop at the first match and the save knows a comic
        // by its id alone.
        if (std::ranges::count(config.Configs, comics.Id, &ComicsConfig::Id) > 1)
            throw std::invalid_argument("config/Comics.json has the comic \"" + comics.Id + "\" twice");
        _models.push_back({comics, std::ranges::count(save.State.WatchedComicsIds, comics.Id) > 0});
    }
}

const ComicsModel& ComicsService::GetComics(std::string_view id) const {
    const auto found = std::ranges::find(_models, id, &ComicsModel::Id);
    if (found != _models.end()) return *found;
    throw std::out_of_range("Not found comics for " + std::string(id) + " ID");
}

const ComicsModel* ComicsService::TryGetComicsByDungeonId(std::string_view dungeonId) const {
    if (dungeonId == "None") return nullptr;   // what stands at comics of no dungeon
    const auto found = std::ranges::find(_models, dungeonId, &ComicsModel::DungeonId);
    return found == _models.end() ? nullptr : &*found;
}

void ComicsService::SetComicsAsWatched(std::string_view id) {
    // `GetComics` throws for an unknown id, so nothing has been changed by then.
    auto& comics = const_cast<ComicsModel&>(GetComics(id));
    // Stops a second call from adding the id to the save again.
    if (comics.IsWatched) return;
    comics.IsWatched = true;
    _save.State.WatchedComicsIds.push_back(comics.Id);
    _save.Save();
}

}   // namespace meta
