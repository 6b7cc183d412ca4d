#pragma once
#include <string>
#include <string_view>

#include "engine/Fwd.h"
#include "platform/localization/Localization.h"
#include "platform/scene/Handle.h"

namespace platform {
class LocalizedText;
}

namespace engine {

/// The language of all texts.
class ILocalizationService : public virtual Object {
public:
    virtual std::string CurrentLanguage() const = 0;
    /// "English" or "Russian". Texts that are shown change at once, and the choice is remembered. An unknown language
    /// leaves things as they are, with a warning.
    virtual void SetLanguage(std::string_view id) = 0;
};

class LocalizationService final : public ILocalizationService {
public:
    explicit LocalizationService(platform::Localization& texts) : _texts(texts) {}
    std::string CurrentLanguage() const override { return _texts.Current().Id; }
    void SetLanguage(std::string_view id) override;

private:
    platform::Localization& _texts;
};

/// Fills the named places of a text that is shown, then writes it anew once.
void SetParams(platform::LocalizedText& text, const platform::TextParameters& params);
/// The same with another term.
void SetLocalization(platform::LocalizedText& text, const std::string& term,
                     const platform::TextParameters& params = {});

/// A text that gets new values again and again, such as the time that is left.
class LocalizationSetter {
public:
    LocalizationSetter() = default;
    explicit LocalizationSetter(platform::LocalizedText& text);
    /// The same as `SetParams`; nothing once the text has gone.
    void SetParameters(const platform::TextParameters& params) const;

private:
    platform::Handle<platform::LocalizedText> _localize;
};
LocalizationSetter GetLocalizationSetter(platform::LocalizedText& text);

/// The names of the places in the game's texts.
struct LocalizationParams {
    static constexpr const char* DungeonDifficulty = "DungeonDifficulty";
    static constexpr const char* RatingValue = "RatingValue";
    static constexpr const char* CurrentFloor = "CurrentFloor";
    static constexpr const char* TotalFloors = "TotalFloors";
    static constexpr const char* LostRepairCountForDay = "LostRepairCountForDay";
    static constexpr const char* CurrentLevel = "CurrentLevel";
    static constexpr const char* MaxLevel = "MaxLevel";
    static constexpr const char* CurrentHp = "CurrentHp";
    static constexpr const char* Color = "Color";
    static constexpr const char* NextLevel = "NextLevel";
    static constexpr const char* RandomCards = "RandomCards";
    static constexpr const char* MaxCardInDeck = "MaxCardInDeck";
    static constexpr const char* SpriteName = "SpriteName";
    static constexpr const char* UpgradePrice = "UpgradePrice";
    static constexpr const char* DungeonIndex = "DungeonIndex";
    static constexpr const char* DungeonName = "DungeonName";
    static constexpr const char* CompletedFloors = "CompletedFloors";
    static constexpr const char* MadeTurns = "MadeTurns";
    static constexpr const char* EnergyForDungeon = "EnergyForDungeon";
    static constexpr const char* EpicCards = "EpicCards";
    static constexpr const char* LegendaryCards = "LegendaryCards";
    static constexpr const char* RareCards = "RareCards";
    static constexpr const char* Price = "Price";
    static constexpr const char* HpColor = "HpColor";
    static constexpr const char* DamageColor = "DamageColor";
    static constexpr const char* Damage = "Damage";
    static constexpr const char* TotalTurns = "TotalTurns";
    static constexpr const char* CurrentVictoriesCount = "CurrentVictoriesCount";
    static constexpr const char* MaxVictoriesCount = "MaxVictoriesCount";
    static constexpr const char* EnergyTimer = "EnergyTimer";
    static constexpr const char* CurrentEnergy = "CurrentEnergy";
    static constexpr const char* FullEnergy = "FullEnergy";
    static constexpr const char* DayNumber = "DayNumber";
    static constexpr const char* Level = "Level";
    static constexpr const char* CurrentCardLevelLimit = "CurrentCardLevelLimit";
    static constexpr const char* NextCardLevelLimit = "NextCardLevelLimit";
};

}   // namespace engine
