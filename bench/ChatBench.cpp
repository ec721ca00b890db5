/*
 * Times what one more chat line costs, from adding it to drawing the list. A hundred lines are
 * said before the timing starts, then each round says the same line again and renders the first
 * list window while a UIDrawState is alive.
 */
#include "bench/Figure.h"
#include "tests/support/TestWorld.h"
#include "ui/UIDraw.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/shell/UIHandler.h"

#include <benchmark/benchmark.h>

namespace
{
// A line that wraps, added to a full window, which is then drawn.
void Line(benchmark::State& state)
{
    TestWorld world;
    CChatMgr& chat = *g_pUIHandler->GetChatMgr();
    const auto say = [&chat] {
        chat.AddChatLine(ChatLineKind::Normal,
                         "<name>Mira</name>Is anybody going to the northern pass tonight? We need a healer.",
                         kWhite);
    };
    for (int i = 0; i < 100; ++i)
        say();

    for (auto _ : state)
    {
        say();
        const UIDrawState drawing;
        chat.GetListWindows().front()->Render();
    }
}

BENCHMARK(Line)->Name("Chat/Line");
const Figure kLine = Figure::Under("Chat/Line", std::chrono::microseconds(200));
}  // namespace
