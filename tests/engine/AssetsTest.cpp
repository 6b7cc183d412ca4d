/*
 * Runs a whole Host over a folder of test content and checks how assets are found, cached,
 * forgotten and turned into scene objects. Calls go through the one provider that
 * AssetProvider::Instance() gives, and the loading parameters decide whether a missing asset is an
 * error or null and whether a found one is kept. Two kinds of time are moved by hand: the clock,
 * which sets the age of cached assets, and the frames, which let routines go on. For late arrivals
 * the provider is replaced by one that holds its requests until the test delivers them.
 */
#include "ErrorOf.h"
#include "TestContent.h"
#include "engine/Host.h"
#include "engine/assets/AssetProvider.h"
#include "engine/assets/AssetProviderBase.h"
#include "engine/assets/AssetProviderExtensions.h"
#include "engine/assets/Assets.h"
#include "engine/runtime/RoutineRunner.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/UserInterface.h"

using namespace engine;

namespace {

class Assets : public testing::Test {
protected:
    Assets() {
        Content.Write("templates/test/Sign.xml", "<Rect name=\"Sign\" at=\"3 4\"> <Image sprite=\"sword\"/> </Rect>");
        // The clock and the template are put in place before Start, so that the program begins
        // with both.
        Program.Services->Instance<Clock>(Time);
        Program.Start();
    }
    platform::SceneObject& Root() { return Program.Ui().Root(); }

    TestContent Content;
    // Built from Content and so declared after it; the content also outlives the program that
    // reads it.
    Host Program{Content.Paths(), Content.Preferences(), "en"};
    Ref<ManualClock> Time = New<ManualClock>(DateTime::From(2030, 1, 1));
};

TEST_F(Assets, are_found_by_their_paths_and_kept_when_that_is_asked) {
    IAssetProvider& assets = *AssetProvider::Instance();
    EXPECT_EQ(ErrorOf([&] { assets.LoadAsset<Sprite>("ab", LoadingParams::Default); }),
              "Resource loading failed. Path: ab\n9798");
    // The same missing path as above: loading parameters marked unimportant turn the error into
    // null.
    EXPECT_EQ(assets.LoadAsset<Sprite>("ab", LoadingParams::DefaultUnimportant), nullptr);
    EXPECT_TRUE(assets.LoadAsset<Sound>("event:/UI/button", LoadingParams::Default)->Instance.IsValid());
    EXPECT_NE(assets.LoadAsset<Sprite>("card:Kick", LoadingParams::Default), nullptr);

    // Preloading puts the sprite into the cache, which is why the two loads after it give the same
    // object although they ask with Default.
    AssetProviderExtensions::Preload<Sprite>(assets, "sword");
    const auto sword = assets.LoadAsset<Sprite>("sword", LoadingParams::Default);
    EXPECT_EQ(assets.LoadAsset<Sprite>("sword", LoadingParams::Default), sword);
    // The cache is searched by path, so a wrong type meets the sprite already there and fails with
    // both type names.
    EXPECT_NE(ErrorOf([&] {
                  assets.LoadAsset<Sound>("sword", LoadingParams::Default);
              }).find("Object of engine::Sprite can not be casted to engine::Sound"),
              std::string::npos);
    EXPECT_EQ(SpriteExtensions::GetAspectRatio(*sword), 1);
    // The corners lie 2 apart across and 1 apart upwards, which gives the resolution of 2 by 1.
    const Sprite wide("wide", {{-1, -0.5f}, {1, 0.5f}});
    EXPECT_EQ(SpriteExtensions::GetResolution(wide), glm::vec2(2, 1));
    assets.ClearCache();
    // The test still holds the old sprite, so its address cannot be used again and a different
    // pointer proves a new load.
    EXPECT_NE(assets.LoadAsset<Sprite>("sword", LoadingParams::Default), sword);
}

TEST_F(Assets, that_nobody_asks_for_are_forgotten_after_ten_seconds) {
    IAssetProvider& assets = *AssetProvider::Instance();
    auto& runner = Program.Services->Get<SceneSingletons>().Get<RoutineRunner>();
    const auto clean = [&](CancellationToken token) {
        return dynamic_cast<AssetProviderBase&>(assets).CacheCleaner(Program.Frames, token);
    };
    // Both routines are started under the number 1. The second start ends the first, so a single
    // cleaner is left running.
    const Task<> first = runner.StartRoutine(clean, 1);
    const Task<> second = runner.StartRoutine(clean, 1);
    EXPECT_TRUE(first.IsDone());

    AssetProviderExtensions::Preload<Sprite>(assets, "sword");
    const auto sword = assets.LoadAsset<Sprite>("sword", LoadingParams::Default);
    // At exactly 10 seconds the sprite is still kept; one second later it is gone. The lookup in
    // the first round does not renew its age, or it would survive the second.
    for (const bool isKept : {true, false}) {
        Time->Advance(TimeSpan::FromSeconds(isKept ? 10 : 1));
        // Together 1.1 seconds of frames, which give the cleaner its turn. They do not age the
        // sprite, since its age follows Time.
        Program.Frames.RunFrame(0.5f);
        Program.Frames.RunFrame(0.6f);
        EXPECT_EQ(assets.LoadAsset<Sprite>("sword", LoadingParams::Default) == sword, isKept);
    }
    EXPECT_FALSE(second.IsDone());
}

TEST_F(Assets, a_routine_lives_as_long_as_its_runner_whoever_started_it) {
    // Captures nothing and takes the token by value, because a coroutine keeps its parameters but
    // not the captures of its lambda. It never ends by itself, only by cancellation.
    constexpr auto wait = [](Frames& frames, CancellationToken token) -> Task<> {
        for (;;) co_await frames.NextAsync(token);
    };
    auto& singletons = Program.Services->Get<SceneSingletons>();
    const auto flow = New<Container>(Program.Services);
    // Called on the spot, so the guard covers just the start of the routine. The runner is first
    // created while flow is the current scope, and yet must not belong to it.
    const Task<> work = [&] {
        const Object::ScopeGuard inFlow(flow.Get());   // which is the first to need the runner, too
        return singletons.Get<RoutineRunner>().StartRoutine(
            [&](CancellationToken token) { return wait(Program.Frames, std::move(token)); }, 1);
    }();
    flow->Dispose();
    for (int i = 0; i < 3; ++i) Program.Frames.RunFrame(0.1f);
    EXPECT_FALSE(work.IsDone());
    // Freeing the runner is what cancels the work; disposing the container that started it did
    // not.
    singletons.Free<RoutineRunner>();
    EXPECT_EQ(work.Status(), TaskStatus::Cancelled);
}

TEST_F(Assets, become_objects_as_they_are_wanted) {
    IAssetProvider& assets = *AssetProvider::Instance();
    platform::SceneObject& board = Program.Services->Get<platform::Scene>().CreateRectangle("Board", &Root());
    board.Place().SetLocalPosition({10, 0, 0});
    const auto load = [&](const SceneObjectLoadingParams& object) {
        return assets.LoadSceneObject("test/Sign", LoadingParams::Default, object);
    };
    // A template is handed out as it is, so two requests give the same object; the other ways of
    // loading make copies.
    EXPECT_EQ(load(SceneObjectLoadingParams::Template), load(SceneObjectLoadingParams::Template));
    EXPECT_FALSE(load(SceneObjectLoadingParams::Disabled)->IsActive());
    // By default the place in the world is kept: x stays 3 although the parent stands at 10.
    EXPECT_EQ(load({.Parent = &board})->Place().Position().x, 3);
    // Here the template's place is taken relative to the parent, so x becomes 10 + 3 = 13.
    const auto* inPlace = load({.Parent = &board, .WorldPositionStays = false});
    EXPECT_EQ(inPlace->Place().Position().x, 13);
    EXPECT_TRUE(inPlace->IsActiveInHierarchy());

    const auto later = AssetProviderExtensions::LoadSceneObjectAsync<platform::Image>(assets, "test/Sign");
    EXPECT_EQ(later.GetResult()->Sprite(), "sword");
    // The sign has no Canvas, so the answer is null and the copy made for the question must be
    // removed. The board keeps the two children from the loads above.
    EXPECT_EQ(assets.LoadSceneObject<platform::Canvas>("test/Sign", LoadingParams::Default, {.Parent = &board}),
              nullptr);
    EXPECT_EQ(board.Children().size(), 2u) << "what has not the right part does not stay";
    const LoadingParams kept = LoadingParams::DefaultCachedUnimportant;
    EXPECT_EQ(assets.LoadSceneObject("test/None", kept, SceneObjectLoadingParams::Default), nullptr);
    EXPECT_EQ(assets.LoadAssetAsync<Sprite>("ab", LoadingParams::Default).GetResult(), nullptr);
    // Without caching, the missing sprite came back as null; asking to keep it makes the same miss
    // an error.
    EXPECT_NE(ErrorOf([&] { assets.LoadAssetAsync<Sprite>("ab", kept).GetResult(); }).find("obj"), std::string::npos);
}

TEST(ProgressBarParams, give_a_load_its_share_of_the_bar) {
    ProgressBarParams share{0.2f, 0.6f};
    // The empty start leaves 0.2 as it was and the end becomes 1, so halfway is 0.2 + 0.5 * 0.8 =
    // 0.6.
    share.SetRange({}, 1);
    EXPECT_FLOAT_EQ(share.GetProgress(0.5f), 0.6f);
}

/// Its pictures come when the test says so.
class SlowProvider final : public AssetProviderBase {
public:
    using AssetProviderBase::AssetProviderBase;
    // Holds what StartLoading was given, so that the test can answer later and in an order of its
    // own.
    struct Request {
        std::string Path;
        std::function<void(const Ref<Object>&)> OnLoaded;
        CancellationToken Token;
    };
    std::vector<Request> Requests;

    void Deliver(std::size_t request) {
        const Request& one = Requests[request];
        // A request whose token was cancelled gets no answer, as its caller has stopped waiting.
        if (!one.Token.IsCancelled()) one.OnLoaded(New<Sprite>(one.Path));
    }

protected:
    Ref<Object> LoadResource(const std::type_info&, const std::string& path) override { return New<Sprite>(path); }
    platform::SceneObject& Instantiate(platform::SceneObject& original) override { return original; }
    Task<Ref<Object>> LoadAsync(const std::type_info&, std::string, LoadingParams) override { co_return nullptr; }
    Task<platform::SceneObject*> LoadSceneObjectAsync(std::string, LoadingParams, SceneObjectLoadingParams) override {
        co_return nullptr;
    }
    // The errors and the progress callback are dropped; nothing is answered until Deliver is
    // called with the index of the request.
    void StartLoading(const std::type_info&, const std::string& path, const LoadingParams&, int,
                      std::function<void(const Ref<Object>&)> onLoaded, std::function<void(const std::string&)>,
                      CancellationToken token) override {
        Requests.push_back({path, std::move(onLoaded), std::move(token)});
    }
};

TEST_F(Assets, a_newer_picture_wins_over_one_that_comes_late) {
    auto& image = Program.Services->Get<platform::Scene>()
                      .CreateRectangle("Image", &Root())
                      .AddComponent<platform::Image>(Program.Ui());
    AssetProviderExtensions::SetSpriteAsync(image, "sword");
    EXPECT_EQ(image.Sprite(), "sword") << "the game's own pictures are there at once";
    ResourceLoader::SetSprite(image, "ab");
    EXPECT_EQ(image.Sprite(), "");

    const auto slow = New<SlowProvider>(*Time);
    IAssetProvider* const usual = AssetProvider::Instance();
    // The instance is shared by the whole program, so the usual one has to be put back before slow
    // goes out of scope.
    AssetProvider::SetInstance(slow.Get());
    int shown = 0;
    AssetProviderExtensions::SetSpriteAsync(image, "shield", {}, [&] { ++shown; });
    // The image is switched off while it waits, so it does not show an outdated or empty picture.
    EXPECT_FALSE(image.IsEnabled());
    AssetProviderExtensions::SetSpriteAsync(image, "skull", {}, [&] { ++shown; });
    // The newer request is answered first and the older one after it. The older must change
    // neither the picture nor the count, which stays at 1.
    slow->Deliver(1);
    slow->Deliver(0);
    EXPECT_EQ(image.Sprite(), "skull");
    EXPECT_TRUE(image.IsEnabled());
    EXPECT_EQ(shown, 1);
    AssetProvider::SetInstance(usual);
}

}   // namespace
