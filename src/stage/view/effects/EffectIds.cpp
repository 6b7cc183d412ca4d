/*
 * Lists the effect ids and anchors that the rules use on heroes, enemies and obstacles, and
 * registers content checks against them. One check looks up effect names among the descriptions
 * read from the content. The other builds each unit template, asks its presenter for every listed
 * id and reports what it lacks. The lists are kept by hand, so an id that is not entered here is
 * not looked for.
 */
#include "stage/view/effects/EffectIds.h"

#include <fmt/format.h>

#include "platform/content/ContentCheck.h"
#include "platform/effects/Effects.h"
#include "platform/templates/Templates.h"
#include "stage/view/effects/EffectPresenter.h"

namespace battle {

namespace {

// Hero
constexpr std::string_view kOnHero[] = {
    // what happens to him
    "damage", "heal", "hit", "possible_hp", "block", "resistance_effect", "ice_roll", "appear", "vanish",
    // statuses
    "stun", "concentration", "trick", "titans_wrath_debaff", "ultimate_magic", "shield", "shield_show", "buff_shield",
    "shield_hide", "damage_buff",
    // cards
    "basic_attack", "blink_cast", "charge", "concentration_cast", "earthquake", "exile", "fire_cast", "first_ad_cast",
    "mass_attack", "mockery", "pierce_attack", "pray", "shield_cast", "spears_lightning_cast", "titans_wrath_aura",
    "ultimate_magic_cast"};
// These are looked up among the presenter's spawnable effects, not the persistent ones above. An
// id has to stand in the list that matches how it is played.
constexpr std::string_view kByHero[] = {"spawn",
                                        "armageddon",
                                        "blink_from",
                                        "blink_to",
                                        "bomb_spawn_effect",
                                        "fire_ball",
                                        "grenade_object",
                                        "grenade_explosion",
                                        "kick",
                                        "magic_arrow",
                                        "magic_arrow_explosion",
                                        "mine_spawn_effect",
                                        "spears_lightning",
                                        "stun_attack",
                                        "titans_wrath_damage"};
constexpr std::string_view kHeroAnchors[] = {"hand", "right_leg", "before_torso"};

// Enemies
constexpr std::string_view kOnEnemy[] = {
    // what happens to them
    "damage", "heal", "hit", "possible_hp", "block", "resistance_effect", "ice_roll", "mockery", "destroy", "appear",
    // statuses
    "stun", "stun_resist", "rage_effect", "rage_buff", "elite_effect",
    // their own actions
    "attack", "attack_damage", "fatty_attack", "fire_cast", "move_attack", "roar", "spawn_cast", "summon_break"};
// "attack_damage", "heal" and "roar" also stand in the list above. That is no duplicate: the
// template needs them both as persistent and as spawnable effects.
constexpr std::string_view kByEnemy[] = {"spawn",
                                         "attack_damage",
                                         "bomb_explosion",
                                         "explosion",
                                         "fireball",
                                         "flight",
                                         "heal",
                                         "infernal_explosion_effect",
                                         "infernal_explosion_preparation_effect",
                                         "infinite_spawn_effect_0",
                                         "infinite_spawn_effect_1",
                                         "roar",
                                         "self_hide",
                                         "teleport_effect"};
// Anchors are checked as transform presets of the presenter, not as effects.
constexpr std::string_view kEnemyAnchors[] = {"hand"};

// Obstacles
constexpr std::string_view kOnObstacle[] = {"aim", "attack", "attackAnimation"};
constexpr std::string_view kByObstacle[] = {"lightning"};

// The order is template, persistent, spawnable, anchors. The last three have the same type, so the
// compiler does not notice when two are swapped. Obstacles have no anchors; their empty span makes
// that check pass without a lookup.
constexpr EffectIds kAll[] = {{"effects/HeroEffects", kOnHero, kByHero, kHeroAnchors},
                              {"effects/EnemyEffects", kOnEnemy, kByEnemy, kEnemyAnchors},
                              {"effects/ObstacleEffects", kOnObstacle, kByObstacle, {}}};

void CheckPresenter(const EffectIds& ids, const EffectPresenter& presenter,
                    const platform::ContentCheck::Report& tell) {
    // One loop serves all three lists: `has` is the presenter's member function to ask, and `list`
    // is the name that the message gives. If the hero's template lacks "kick", the report says:
    // templates/effects/HeroEffects.xml: spawnableEffects need "kick", which the rules ask for.
    // The loop goes on after a miss, so one run reports all the missing ids of a template.
    const auto check = [&](std::span<const std::string_view> wanted, const char* list, auto has) {
        for (const std::string_view id : wanted) {
            if (!(presenter.*has)(id)) {
                tell.Tell(
                    fmt::format("templates/{}.xml: {} need \"{}\", which the rules ask for", ids.Template, list, id));
            }
        }
    };
    check(ids.Persistent, "persistEffects", &EffectPresenter::HasPersistent);
    check(ids.Spawnable, "spawnableEffects", &EffectPresenter::HasSpawnable);
    check(ids.Anchors, "anchors", &EffectPresenter::HasTransformPreset);
}

}   // namespace

// The span and the arrays behind it have static storage, so callers may keep them.
std::span<const EffectIds> EffectsOfRules() noexcept { return kAll; }

void AddEffectCheck(platform::ContentCheck& check, const platform::ContentPaths& paths,
                    platform::Templates& templates) {
    // The descriptions are read once, while the check is being added, and live on inside the
    // lambda. Files that change afterwards are not seen by it.
    check.AddNames(platform::ContentKind::Effect, [known = platform::ReadEffects(paths, "battle")](const auto& name) {
        return known.ByName.contains(name);
    });
    // Holds the templates by reference, so they must live until the check has run.
    check.Add("effects of units", [&templates](const platform::ContentCheck::Report& report) {
        for (const EffectIds& ids : kAll) {
            report.Try([&] {
                platform::SceneObject& unit = templates.Instantiate(ids.Template);
                // A template without a presenter gets this one report instead of one for each id.
                if (const auto* presenter = unit.Get<EffectPresenter>()) CheckPresenter(ids, *presenter, report);
                else report.Tell(fmt::format("templates/{}.xml needs an EffectPresenter", ids.Template));
                // The unit was built only to be asked, so it is removed again before the next
                // template.
                unit.Destroy();
            });
        }
    });
}

}   // namespace battle
