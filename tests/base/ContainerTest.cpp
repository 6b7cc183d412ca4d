/*
 * Checks how the container builds objects from their constructor and Inject parameters, and how
 * long those objects and their routines live. Services are registered as shared classes,
 * instances, values, factories or borrowed objects; Get returns the shared object, while Make
 * builds a new one beside it. The later tests deal with endings: Dispose closes a container, but
 * its running routines are cancelled in the next frame of a FrameLoop, and until then they keep
 * their objects alive. Small structs write to a log or change a balance, so that identity and
 * order can be seen from outside.
 */
#include "base/Container.h"

#include <gtest/gtest.h>

#include "ErrorOf.h"
#include "base/Tasks.h"

using namespace base;
namespace {

struct ICurrency : virtual Object {
    virtual int Balance() const = 0;
};
struct IBank : virtual Object {
    virtual void Pay(int count) = 0;
};
struct Currency final : ICurrency, IBank {
    int Balance() const override { return _balance; }
    void Pay(int count) override { _balance -= count; }
    int _balance = 100;
};
// The price is fixed at construction from the balance of that moment: 60 gives 6, however the
// balance changes later.
struct Offer : virtual Object {
    explicit Offer(ICurrency& currency) : Price(currency.Balance() / 10) {}
    int Price;
};
// Takes one parameter of each kind. A plain reference means the shared object and Ref<Offer> an
// Offer of its own. Lazy<Shop> is looked up on use, so a shop can refer to itself without a cycle
// during construction.
struct Shop : virtual Object {
    Shop(ICurrency& currency, IBank& bank, Ref<Offer> first, Ref<Offer> second, Lazy<Shop> self,
         CancellationToken closing)
        : Currency(currency), Bank(bank), First(first), Second(second), Self(self), Closing(closing) {}
    // Runs after the constructor and gets the shared Offer, unlike First and Second.
    void Inject(Offer& best) { Best = &best; }
    ICurrency& Currency;
    IBank& Bank;
    Ref<Offer> First, Second;
    Lazy<Shop> Self;
    CancellationToken Closing;
    Offer* Best = nullptr;
};

TEST(Container, gives_each_parameter_what_its_type_asks_for) {
    auto container = New<Container>();
    CancellationSource closing;
    container->Single<Currency, ICurrency, IBank>();
    container->Value(closing.Token());

    Shop& shop = container->Get<Shop>();
    shop.Bank.Pay(40);
    EXPECT_EQ(shop.Currency.Balance(), 60) << "two interfaces, one object";
    EXPECT_NE(shop.First.Get(), shop.Second.Get()) << "an unregistered class taken by Ref is new for each taker";
    EXPECT_EQ(&shop.Self.Get(), &shop);
    EXPECT_EQ(shop.Best, &container->Get<Offer>());
    EXPECT_EQ(shop.Closing, closing.Token());
}

TEST(Container, may_borrow_services_of_another_by_their_names) {
    auto bank = New<Container>(), fair = New<Container>();
    // Bound before the bank has registered anything; the services are looked up when they are
    // asked for.
    fair->BindServices<ICurrency, IBank>(*bank);
    bank->Single<Currency, ICurrency, IBank>();
    fair->Get<IBank>().Pay(40);
    EXPECT_EQ(bank->Get<ICurrency>().Balance(), 60);
    EXPECT_EQ(fair->Get<Offer>().Price, 6);
}

struct Journey : virtual Object {
    explicit Journey(ICurrency& currency) : Currency(currency) {}
    ICurrency& Currency;
};

TEST(Container, a_parents_shared_object_never_sees_the_child) {
    auto program = New<Container>();
    program->Single<Journey>();
    program->Single<Currency, ICurrency>();
    auto battle = New<Container>(program);
    battle->Single<Currency, ICurrency>();

    // Even when asked for through the battle, the program's Journey gets the program's currency.
    // Otherwise an object shared by all battles would hold a service that ends with one of them.
    EXPECT_EQ(&battle->Get<Journey>().Currency, &program->Get<ICurrency>());
    EXPECT_NE(&battle->Get<ICurrency>(), &program->Get<ICurrency>());

    Currency forThisOne;
    // The override counts for this one new object and leaves the shared Journey as it is.
    EXPECT_EQ(&battle->Make<Journey>(Overrides().With<ICurrency>(forThisOne))->Currency, &forThisOne);
}

struct Egg;
// Hen and Egg each need the other by reference, a cycle that must be reported and not followed
// without end.
struct Hen : virtual Object {
    explicit Hen(Egg& egg);
};
struct Egg : virtual Object {
    explicit Egg(Hen&) {}
};
Hen::Hen(Egg&) {}
struct Thief : virtual Object {
    explicit Thief(IBank&) {}
};

struct Burglar : virtual Object {
    void Inject(IBank&) {}
};

// Inside this namespace the name hides the helper from the header, which is therefore called with
// a leading "::".
template <class T>
std::string ErrorOf(Container& container) {
    return ::ErrorOf([&] { container.Get<T>(); });
}

TEST(Container, an_error_names_the_chain_of_takers) {
    auto container = New<Container>();
    EXPECT_THAT(ErrorOf<Thief>(*container), testing::HasSubstr("IBank is not registered, needed by "));
    EXPECT_THAT(ErrorOf<Thief>(*container), testing::HasSubstr("Thief"));
    EXPECT_THAT(ErrorOf<Hen>(*container), testing::HasSubstr("Hen needs itself"));
    // Objects that are made or filled beside the shared ones, such as screens and the components of a template
    EXPECT_THAT(::ErrorOf([&] { container->Make<Thief>(); }), testing::HasSubstr("Thief"));
    Burglar burglar;
    EXPECT_THAT(::ErrorOf([&] { container->Inject(burglar); }), testing::HasSubstr("Burglar"));

    const auto below = New<Container>(container);
    // While this object lives, a class that was not registered is an error, although Currency
    // needs nothing and could otherwise be built. The request comes through the child container
    // and is caught too.
    const ContainerRegistrationTracking tracking(*container);
    EXPECT_THAT(ErrorOf<Currency>(*below),
                testing::EndsWith("Currency was not explicitly registered in the container."));
}

struct Guest : virtual Object {
    explicit Guest(std::string& log) : Log(log) {}
    ~Guest() override { Log += "gone "; }
    void Dispose() { Log += "disposed "; }
    // Nothing completes Forever, so only a cancellation ends this wait.
    Task<> Stay() {
        try {
            co_await Forever;
        } catch (const OperationCancelled&) {
            Log += "sent home ";
        }
    }
    CompletionSource<> Forever;
    std::string& Log;
};

TEST(Container, closing_ends_what_its_objects_still_wait_for) {
    std::string log;
    FrameLoop frames;
    {
        auto container = New<Container>();
        // Guest needs a reference to the test's log, which the container does not know, hence a
        // factory.
        container->Factory<Guest>([&](Container& self) {
            const Object::ScopeGuard scope(&self);
            return New<Guest>(log);
        });
        Forget(container->Get<Guest>().Stay(), "a guest's stay");
        container->Dispose();
    }
    // Dispose calls the guest's own Dispose at once, but the waiting routine is cancelled only in
    // the next frame. Though the last local reference is gone, the guest's destructor has not run
    // yet.
    EXPECT_EQ(log, "disposed ") << "the running routine keeps its object and the container";
    frames.RunFrame(0.1f);
    EXPECT_EQ(log, "disposed sent home gone ");
    EXPECT_EQ(Routine::AliveCount(), 0u);
}

struct Wallet : virtual Object {
    Event<> Changed;
};
struct Fight : virtual Object {
    Fight(Frames& frames, Wallet& wallet) : _frames(frames), _wallet(wallet) {}
    Task<> WinAsync() {
        co_await _frames.NextAsync();
        _wallet.Changed.Raise();
    }

private:
    Frames& _frames;
    Wallet& _wallet;
};

TEST(Container, an_event_s_handler_works_for_its_subscriber_not_for_who_raised_it) {
    FrameLoop loop;
    const auto lobby = New<Container>(), fight = New<Container>(lobby);
    lobby->Borrow<FrameLoop, Frames>(loop);
    lobby->Single<Wallet>();
    Task<> counting;
    // The coroutine takes the loop as a parameter and captures nothing, because the lambda object
    // is gone long before the delay ends.
    const auto subscription = lobby->Get<Wallet>().Changed.Subscribe(
        [&] { counting = [](Frames& frames) -> Task<> { co_await frames.DelayAsync(0.5f); }(loop); });
    Forget(fight->Make<Fight>()->WinAsync(), "a fight");
    // This frame lets the fight raise the event, and the handler starts its wait of 0.5 seconds.
    // The fight is then disposed, and eight frames of 0.1 are enough for the wait to end. It would
    // be cancelled if it belonged to the fight.
    loop.RunFrame(0.1f);
    fight->Dispose();
    for (int i = 0; i < 8; ++i) loop.RunFrame(0.1f);
    EXPECT_EQ(counting.Status(), TaskStatus::Succeeded);
    lobby->Dispose();
}

TEST(Container, an_object_that_outlives_its_container_can_still_work) {
    FrameLoop loop;
    const auto lobby = New<Container>();
    lobby->Borrow<FrameLoop, Frames>(loop);
    lobby->Single<Wallet>();
    Ref<Fight> late;
    {
        const auto run = New<Container>(lobby);
        late = run->Make<Fight>();
        run->Dispose();
    }
    loop.RunFrame(0.1f);
    // Started only after the container that made the object was disposed and released.
    const Task<> work = late->WinAsync();
    loop.RunFrame(0.1f);
    EXPECT_EQ(work.Status(), TaskStatus::Succeeded);
    // Released before the lobby is closed, since the object holds plain references to the lobby's
    // wallet and to the loop.
    late = nullptr;
    lobby->Dispose();
}

struct Flow : virtual Object {
    explicit Flow(std::string& log) : Log(log) {}
    ~Flow() override { Log += "gone "; }
    Task<> Run() {
        try {
            co_await End;
        } catch (const OperationCancelled&) {
            Log += "ended ";
        }
    }
    // Closes a ring: the container holds the flow as an instance and the flow holds the container.
    // Counting references alone would never free them.
    Ref<Container> Services;
    CompletionSource<> End;
    std::string& Log;
};

TEST(Container, lets_go_of_a_flow_that_keeps_it_when_the_last_routine_has_ended) {
    std::string log;
    FrameLoop frames;
    {
        auto program = New<Container>();
        auto battle = New<Container>(program);
        const Object::ScopeGuard scope(battle.Get());
        for (const auto& container : {program, battle}) {   // the program's is used by the battle's routine
            const auto flow = New<Flow>(log);
            flow->Services = container;
            container->Instance(flow);
        }
        Forget(battle->Get<Flow>().Run(), "the battle");
        program->Dispose();
        frames.RunFrame(0);
        // The program is disposed first, yet nothing ends while the battle's routine may still use
        // its flow.
        EXPECT_EQ(log, "") << "the child container still runs";
        battle->Dispose();
    }
    frames.RunFrame(0);
    // One "ended", as only the battle's flow was run, but two "gone": both rings have been undone.
    EXPECT_EQ(log, "ended gone gone ");
}

}   // namespace
