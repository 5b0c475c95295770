#include "engine/draw/DrawList.hpp"
#include "engine/ui/Panel.hpp"
#include "tests/framework/Framework.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupSmallInfo.hpp"
#include <benchmark/benchmark.h>
#include <chrono>

// From the call to the first picture of the popup. The first time makes it from its template: `first_ms`, and how
// many later openings cost as much.
template <class Popup, class Content> static void PopupOpensAgain(benchmark::State& state) {
    Framework game;
    DrawList list;
    const auto open = [&] {
        const auto popup = KivUI::Show<Popup>(Ptr<Content>::Make());
        list.Begin();
        Panel::DrawAll(list, ~0u);
        return popup;
    };
    const auto close = [&](const Ref<UIBase>& popup) {
        popup->Close();
        game.Run(0.5f);
    };
    const auto timed = [&](double& seconds) {
        const auto start = std::chrono::steady_clock::now();
        const auto popup = open();
        seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        return popup;
    };
    static double first = 0;   // of the program: this function is called several times
    double later = 0, all = 0;
    close(timed(first == 0 ? first : later));

    for (auto _ : state) {
        close(timed(later));
        state.SetIterationTime(later);
        all += later;
    }
    state.counters["first_ms"] = first * 1000;
    state.counters["times_cheaper"] = first * double(state.iterations()) / all;
}
BENCHMARK(PopupOpensAgain<PopupConfirmChoice, YesNoContent>)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(PopupOpensAgain<PopupDialogue, PopupDialogueContent>)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(PopupOpensAgain<PopupSmallInfo, SmallInfoContent>)->UseManualTime()->Unit(benchmark::kMicrosecond);
