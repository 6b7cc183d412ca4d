#pragma once
#include <string>

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "base/ContentName.h"
#include "base/Object.h"
#include "engine/balance/KeyableConfigs.h"

namespace battle {

/// For so many seconds no tap closes words that have just come: it may be the second one on those before.
inline constexpr float kRestOfWords = 0.3f;

/// Where a message stands on the screen.
enum class TutorialMessagePosition {
    AboveCenter = 0,
    UnderCenter = 1,
    Top = 2,
    Mid_position_0 = 3,
    Low_bot_900 = 4,
    Low_bot_200 = 5,
    Low_bot_300 = 6,
    Low_bot_675 = 7,
    Low_bot_475 = 8
};
BOOST_DESCRIBE_ENUM(TutorialMessagePosition, AboveCenter, UnderCenter, Top, Mid_position_0, Low_bot_900, Low_bot_200,
                    Low_bot_300, Low_bot_675, Low_bot_475)

/// What the lessons and dialogs say: content/config/TutorialMessageConfigs.json.
class TutorialMessageConfigs : public virtual base::Object {
public:
    struct TutorialMessageConfig {
        std::string Id;
        base::TextName Title, Message;   // who speaks, and what
        bool HideOnClick = false;        // once it has been read; otherwise only a script closes it
        bool ShowBackground = false, ShowPortrait = false;
        bool BlockInput = false;   // takes the fingers below it, also when a tap does not close it
        bool EnableTypeAnimation = true;
        battle::TutorialMessagePosition TutorialMessagePosition = battle::TutorialMessagePosition::AboveCenter;
        std::string MessageConfigType = "Default";   // its layout
        std::string Portrait = "Instructor";
        BOOST_DESCRIBE_CLASS(TutorialMessageConfig, (),
                             (Id, Title, Message, HideOnClick, ShowBackground, ShowPortrait, BlockInput,
                              EnableTypeAnimation, TutorialMessagePosition, MessageConfigType, Portrait),
                             (), ())
        const std::string& Key() const noexcept { return Id; }
    };
    const TutorialMessageConfig& GetConfig(const std::string& id) const { return Configs.GetConfig(id); }

    engine::KeyableConfigs<TutorialMessageConfig, std::string> Configs;
    BOOST_DESCRIBE_CLASS(TutorialMessageConfigs, (), (Configs), (), ())
};

}   // namespace battle
