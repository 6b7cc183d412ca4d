#pragma once
#include "base/Random.h"
#include "engine/balance/SettingsService.h"
#include "engine/save/SaveProvider.h"
#include "meta/cards/Collection.h"
#include "meta/cards/State.h"
#include "meta/run/Run.h"
#include "platform/localization/Localization.h"

namespace meta {

/// A row of the table of choices. What the values mean depends on the type.
struct ChoiceDef {
    ChoiceType Type{};
    float Value = 0, SecondValue = 0;
    BOOST_DESCRIBE_CLASS(ChoiceDef, (), (Type, Value, SecondValue), (), ())
};

/// Makes the status of a choice. Cards are drawn anew each time.
class ChoiceFactory final : public engine::SettingsService<ChoiceDef> {
public:
    ChoiceFactory(engine::IJsonSettingLoader& loader, const ICardsService& cards, const IPlayerCardsService& collection,
                  const IDeckMetaService& deck, Random& random)
        : SettingsService(loader), _cards(cards), _collection(collection), _deck(deck), _random(random) {}

    /// Raises `std::out_of_range` for a type without a row.
    Ref<IChoiceStatus> Create(ChoiceType type) const;

private:
    std::optional<CardKey> DrawNewCard() const;                    // none: the deck has one of each kind
    std::optional<CardType> DrawCardToUpgrade(int levels) const;   // none: no card has so much room

    const ICardsService& _cards;
    const IPlayerCardsService& _collection;
    const IDeckMetaService& _deck;
    Random& _random;
};

class ChoiceService final : public virtual IChoiceService {
public:
    ChoiceService(const ChoiceFactory& factory, IDungeonProgressService& progress, const ICardsService& cards,
                  const platform::Localization& texts, engine::SaveProvider<AnalyticsTempState>& save, Random& random)
        : _factory(factory), _progress(progress), _cards(cards), _texts(texts), _save(save), _random(random) {}

    std::vector<Ref<IChoiceStatus>> GetModels() override;
    void ApplyStatus(Ref<IChoiceStatus> choice) override;
    Ref<IChoiceStatus> Held() const override;
    void RegisterLastChoice() override;
    void TryReapplyLastChoice() override;
    std::vector<std::variant<int, std::string>> GetDescriptionValues(const IChoiceStatus& choice) const override;
    std::string GetUsedChoices() const override;
    void ClearAnalyticsData() override;

private:
    const ChoiceFactory& _factory;
    IDungeonProgressService& _progress;
    const ICardsService& _cards;
    const platform::Localization& _texts;
    engine::SaveProvider<AnalyticsTempState>& _save;
    Random& _random;
    Ref<IChoiceStatus> _lastChoice;   // or none
};

}   // namespace meta
