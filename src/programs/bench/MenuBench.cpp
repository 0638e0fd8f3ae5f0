/*
 * Times painting a still menu, building a long list and scrolling through one. Menu holds an
 * engine, its pictures and one canvas, on which the benchmarks place objects made from templates.
 * DrawFrame does a whole frame, a step and then the painting, and is called before the clock
 * starts so that first-time work isn't counted.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/controls/ScrollView.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneFile.h"

#include <benchmark/benchmark.h>

// What menus cost: one in which nothing moves, and lists of a thousand tiles.
namespace vorlan {
namespace {

struct Menu {
    // Comes first, so it is made before the pictures and outlives them.
    Engine engine;
    CanvasPictures pictures;
    SceneObject* canvas;

    Menu() {
        engine.assets.Open(VORLAN_CONTENT);
        canvas = &NewObject("Canvas");
        canvas->AddComponent<Rectangle>();
        canvas->AddComponent<Canvas>();
        pictures.Paint();
    }

    SceneObject& Add(const char* name, SceneObject& parent) {
        const auto* made = engine.assets.Load<Template>(std::string("ui/") + name);
        return Instantiate(*made->object, &parent);
    }

    // A grid below a mask, with the tiles in it.
    ScrollView& AddList(int count) {
        SceneObject& view = NewObject("View", canvas);
        view.AddComponent<Rectangle>().sizeDelta = {700, 600};
        view.AddComponent<Mask>();
        SceneObject& content = NewObject("Content", &view);
        Rectangle& all = content.AddComponent<Rectangle>();
        // Pinned by the middle of its upper edge, so the list grows downwards when the fitter sets
        // its height from the rows.
        all.anchorMin = all.anchorMax = all.pivot = {0.5f, 1};
        all.sizeDelta.x = 700;
        content.AddComponent<VerticalLayoutGroup>().spacing = 12;
        content.AddComponent<ContentSizeFitter>().verticalFit = FitMode::PreferredSize;
        for (int i = 0; i < count; ++i) Add("Row", content);
        // Added once the rows are there, and then told which rectangle to move.
        auto& list = view.AddComponent<ScrollView>();
        list.content = all;
        return list;
    }

    void DrawFrame() {
        engine.Step();
        pictures.Paint();
    }
};

}  // namespace

static void IdleMenu(benchmark::State& state) {
    Menu menu;
    int objects = 0;
    // Counts objects, not buttons: it ends as soon as buttons and their children reach 500.
    for (int i = 0; objects < 500; ++i) {
        SceneObject& button = menu.Add("Button", *menu.canvas);
        // Twelve to a row: button 13 is the second of the second row, at -450 and -260.
        button.GetRectangle()->anchoredPosition = {float(i % 12) * 100 - 550, float(i / 12) * 40 - 300, 0};
        objects += 1 + button.ChildCount();
    }
    for (int i = 0; i < 3; ++i) menu.DrawFrame();
    for (auto _ : state) {
        // Leaves out the engine's step, so only layout and painting are measured.
        LayOutCanvases();
        menu.pictures.Paint();
    }
}
BENCHMARK(IdleMenu)->Unit(benchmark::kMillisecond);

static void LongList(benchmark::State& state) {
    Menu menu;
    // This short list stays in the menu for the whole run.
    menu.AddList(1);  // fonts and pictures are there already
    menu.DrawFrame();
    for (auto _ : state) {
        ScrollView& list = menu.AddList(1000);
        menu.DrawFrame();
        state.PauseTiming();
        // Takes the view with its content and all rows. This and the step after it happen off the
        // clock, so each round builds its list in the same menu.
        Destroy(&list.Object());
        menu.engine.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(LongList)->Unit(benchmark::kMillisecond);

static void ScrollingList(benchmark::State& state) {
    Menu menu;
    ScrollView& list = menu.AddList(1000);
    for (int i = 0; i < 3; ++i) menu.DrawFrame();
    float place = 1;
    for (auto _ : state) {
        // Goes from 1 down to about 0.01 in some 1980 frames, then jumps back, so that every frame
        // has something to move.
        place = place > 0.01f ? place - 0.0005f : 1;
        list.SetNormalizedPosition({0, place});
        menu.DrawFrame();
    }
}
BENCHMARK(ScrollingList)->Unit(benchmark::kMillisecond);
}  // namespace vorlan
