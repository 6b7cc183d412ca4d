#include "base/Tasks.h"

#include <gtest/gtest.h>

using namespace base;
namespace {
struct Unit : virtual Object {
    Bus<int> Hits;
    std::string Log;
    Task<> Live(CancellationToken ct) {
        for (;;) Log += std::to_string(co_await Hits.NextAsync(ct));
    }
};
TEST(Tasks, smoke) {
    FrameLoop frames;
    auto unit = New<Unit>();
    CancellationSource source;
    Forget(unit->Live(source.Token()), "live");
    unit->Hits.Publish(1);
    unit->Hits.Publish(2);
    EXPECT_EQ(unit->Log, "12");
    EXPECT_EQ(Routine::Alive().size(), 1u);
    for (auto& d : Routine::Alive()) printf("%s\n", d.Name.c_str());
    source.Cancel();
    EXPECT_EQ(Routine::Alive().size(), 0u);
    auto t = Async([&]() -> Task<int> { auto first = co_await FirstOf(unit->Hits.NextAsync(), frames.DelayAsync(.1f)); co_return first.Index; });
    EXPECT_FALSE(t.IsDone());
    frames.RunFrame(.05f);
    frames.RunFrame(.05f);
    EXPECT_EQ(t.GetResult(), 1);
    EXPECT_FALSE(unit->Hits.HasReaders());
}
}
