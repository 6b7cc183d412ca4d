/*
 * Declares the leaderboard's row, its view and the presenter that drives them. The view holds
 * little but handles to the parts of the screen; the presenter reads the services and writes the
 * results into those parts. Show is the way in, and the private methods split the work into the
 * player's own data, the loading state and the list.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/endless/Leaderboard.h"
#include "meta/endless/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Text.h"
#include "screens/heroes/HeroPortrait.h"

namespace meta {
// A declaration is enough here, as the presenter keeps only a reference; the source file includes
// the full type.
class IUserService;
}

namespace screens {
using namespace base;

/// One of the ten best.
class RatingInfoItem final : public platform::Component {
public:
    // Sets texts, row style, medal and number colour anew on each call, so a row can pass from one
    // player to another without traces of the first.
    void SetModel(const meta::LeaderboardData& model);

    platform::Handle<platform::Text> PlaceText, NicknameText, RatingText;
    platform::Handle<platform::Panel> Row, Medal;   // the first three have one
    BOOST_DESCRIBE_CLASS(RatingInfoItem, (), (PlaceText, NicknameText, RatingText, Row, Medal), (), ())
};

class EndlessDungeonLeaderboardScreen final : public engine::ScreenView<EndlessDungeonLeaderboardScreenPresenter> {
public:
    std::vector<platform::Handle<RatingInfoItem>> Rows;
    platform::Handle<platform::SceneObject> Waiting, Notice;   // while it loads; when it could not be loaded
    platform::Handle<platform::Text> UserName, UserRating;
    platform::Handle<platform::Image> UserPicture;
    platform::Handle<platform::Button> StartEditButton, RetryButton, CloseButton;
    BOOST_DESCRIBE_CLASS(EndlessDungeonLeaderboardScreen, (),
                         (Rows, Waiting, Notice, UserName, UserRating, UserPicture, StartEditButton, RetryButton,
                          CloseButton),
                         (), ())
};

/// The best of the tower, and the player's own name and rating, wherever he stands.
class EndlessDungeonLeaderboardScreenPresenter final : public engine::Screen<EndlessDungeonLeaderboardScreen> {
public:
    // The four services are kept by reference and must outlive the presenter.
    EndlessDungeonLeaderboardScreenPresenter(meta::ILeaderboardService& leaderboard, meta::IUserService& user,
                                             meta::IHeroService& heroes, battle::UnitLooks& looks)
        : _leaderboard(leaderboard), _user(user), _heroes(heroes), _looks(looks) {}
    void Show();

private:
    void ShowUser();
    void SetLoading(bool loading);
    Task<> UpdateLeaderboard();
    Task<> TryChangeName();

    meta::ILeaderboardService& _leaderboard;
    meta::IUserService& _user;
    meta::IHeroService& _heroes;
    battle::UnitLooks& _looks;
    // Replaced only when a read succeeds, so a failure leaves the former list in place.
    std::vector<meta::LeaderboardData> _best;   // as shown
};

}   // namespace screens
