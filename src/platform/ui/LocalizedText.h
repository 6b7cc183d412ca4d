#pragma once
#include <string>

#include "base/Event.h"
#include "platform/localization/Localization.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Text.h"

namespace platform {

/// Fills the Text of its object with a term of the text table, and again whenever the language changes.
class LocalizedText final : public Component {
public:
    explicit LocalizedText(Localization& texts) : _texts(texts) {}

    const std::string& Term() const noexcept { return _term; }
    void SetTerm(std::string term);
    /// Takes effect at the next Localize: several can be set first.
    void SetParameter(std::string_view name, std::string value);
    /// Writes the text anew.
    void Localize();

protected:
    void OnCreate() override { Localize(); }
    void OnEnable() override;
    void OnDisable() override { _onChange.Remove(); }
    void OnRestored() override;

private:
    Localization& _texts;
    TextName _term;
    TextParameters _parameters;
    base::Subscription _onChange;

    BOOST_DESCRIBE_CLASS(LocalizedText, (), (), (), (_term))
};

}   // namespace platform
