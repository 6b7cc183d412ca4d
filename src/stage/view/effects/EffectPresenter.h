#pragma once
#include <algorithm>
#include <boost/describe/class.hpp>

#include "platform/templates/ContentName.h"
#include "stage/view/effects/EffectPlayer.h"
#include "stage/view/effects/EffectQueue.h"

namespace battle {

template <class T>
struct IdMatch {
    std::string Id;
    T Value;
    BOOST_DESCRIBE_CLASS(IdMatch, (), (Id, Value), (), ())
};

struct IdMatchUtils {
    /// None when no pair has the id.
    template <class T>
    static const T* TryGet(const std::vector<IdMatch<T>>& matches, std::string_view id) noexcept {
        const auto found = std::ranges::find(matches, id, &IdMatch<T>::Id);
        return found == matches.end() ? nullptr : &found->Value;
    }
    /// Logs an id that the list of this component lacks, and raises.
    [[noreturn]] static void FailUnknown(std::string_view id, const char* list, const platform::Component& owner);
};

/// Plays a unit's effects by their ids. Persistent ones are players that stand on its model, in objects named like the
/// ids; spawnable ones are templates, rented for one show.
///
///     <EffectPresenter persistEffects="stun trick">
///       <spawnableEffects> <effect id="grenade_explosion" value="effects/Explosion"/> </spawnableEffects>
///       <anchors> <anchor id="hand" value="Hand"/> </anchors>
///     </EffectPresenter>
///     <Object name="stun"> <ParticleEffectPlayer/> <ParticleSystem effect="stun"/> </Object>
///
/// A kind of unit with another look for some spawnable effects names these in `ownEffects`, which go first:
///
///     <Effects.EffectPresenter> <ownEffects> <effect id="explosion" value="effects/BarrelBlast"/> </ownEffects>
///     </Effects.EffectPresenter>
///
/// An id that is not listed raises at once. The content check compares the lists with what the rules ask for, see
/// EffectIds.h.
class EffectPresenter final : public platform::Component {
public:
    /// Before the first effect, and again when a pooled view is rented for another unit: what still shows then ends.
    void Initialize(engine::ISceneObjectPool& pool);
    /// Ends all persistent effects. For a view that goes back to the pool.
    void Stop();
    /// Leaves behind what outlives the unit, such as the number of the blow that killed it.
    void Release();

    Ref<IEffectHandler> PlayEffectAsync(std::string_view effectId, CancellationToken ct, EffectParameters parameters);

    // Spawned effects end with their token only, so they outlive the unit.
    /// At a point of the world; without a rotation as the template stands.
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                std::optional<WorldRotation> rotation, CancellationToken ct,
                                                EffectParameters parameters);
    /// On something in the scene, and moves with it.
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                CancellationToken ct, EffectParameters parameters);
    /// On an anchor of the model.
    Ref<ISpawnedEffectHandler> SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                CancellationToken ct, EffectParameters parameters);

    platform::SceneObject& GetTransformPreset(std::string_view transformId) const;

    bool HasPersistent(std::string_view effectId) const noexcept;
    bool HasSpawnable(std::string_view effectId) const noexcept;
    bool HasTransformPreset(std::string_view transformId) const noexcept;

protected:
    void OnCreate() override;
    void OnDestroy() override { Stop(); }

private:
    Task<> ShowInTurn(Ref<EffectPlayer> player, int show, EffectContext context, CancellationToken ct);
    template <class Put>
    Ref<ISpawnedEffectHandler> Spawn(std::string_view effectId, platform::SceneObject* parent, Put put,
                                     CancellationToken ct, EffectParameters parameters);

    EffectPlayer* FindPersistent(std::string_view effectId) const noexcept;
    const platform::TemplateName* FindSpawnable(std::string_view effectId) const noexcept;

    std::vector<platform::Handle<EffectPlayer>> _persistEffects;
    std::vector<IdMatch<platform::TemplateName>> _spawnableEffects, _ownEffects;
    std::vector<IdMatch<platform::Handle<platform::SceneObject>>> _anchors;

    WeakRef<engine::ISceneObjectPool> _objectPool;
    Ref<EffectQueue> _effectQueue;
    CancellationSource _binding;   // to the unit of the moment

    BOOST_DESCRIBE_CLASS(EffectPresenter, (), (), (), (_persistEffects, _spawnableEffects, _ownEffects, _anchors))
};

}   // namespace battle
