// What a letter's dots cost as nodes: making and freeing them, stepping past them, and painting them with
// actions.

#include "engine/render/Sprite.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"

#include <benchmark/benchmark.h>

#include <vector>

using namespace engine;

namespace {

constexpr int kDots = 5092; // the largest letter, its preview included
constexpr float kStep = 1.0f / 60.0f;

/// As large as a node, and linked in the same way: what making nodes is measured against.
struct BareNode : RefCounted {
	// The base is part of the size already, so only the rest is filled up.
	std::byte content[sizeof(Node) - sizeof(RefCounted)] = {};
};

void makeBareNodes(benchmark::State& state) {
	for (auto _ : state) {
		std::vector<Ref<BareNode>> nodes;
		for (int i = 0; i < kDots; ++i)
			nodes.push_back(makeRef<BareNode>());
		// Keeps the compiler from dropping the work. The vector dies at the end of each pass, so
		// freeing is timed too.
		benchmark::DoNotOptimize(nodes.data());
	}
	state.counters["bytes"] = sizeof(BareNode);
}
BENCHMARK(makeBareNodes);

template <typename Kind>
Ref<Node> parentOfDots() {
	const Ref<Node> parent = Node::create();
	for (int i = 0; i < kDots; ++i) {
		const Ref<Node> dot = Kind::create();
		dot->setVisible(false);
		parent->addChild(dot);
	}
	return parent;
}

template <typename Kind>
void makeNodes(benchmark::State& state) {
	// The scene is running before the loop starts, so the dots are added to a live tree and taken
	// out of one.
	const Ref<Scene> scene = Scene::create();
	Director::get().runScene(scene);
	for (auto _ : state) {
		const Ref<Node> parent = parentOfDots<Kind>();
		scene->addChild(parent);
		// This lets go of the scene's hold; the local reference ends with the pass, and the dots
		// are freed within the measured time.
		parent->removeFromParent();
	}
	state.counters["bytes"] = sizeof(Kind);
	Director::get().shutDown();
}
BENCHMARK(makeNodes<Node>);
BENCHMARK(makeNodes<Sprite>);

void stepPastIdleNodes(benchmark::State& state) {
	const Ref<Scene> scene = Scene::create();
	// Built outside the loop, so that stepping alone is timed.
	scene->addChild(parentOfDots<Node>());
	Director::get().runScene(scene);
	for (auto _ : state)
		Director::get().step(kStep);
	Director::get().shutDown();
}
BENCHMARK(stepPastIdleNodes);

void paintDots(benchmark::State& state) {
	const Ref<Scene> scene = Scene::create();
	const Ref<Node> parent = parentOfDots<Node>();
	scene->addChild(parent);
	Director::get().runScene(scene);
	for (auto _ : state) {
		for (const Ref<Node>& dot : parent->children()) {
			dot->setVisible(true);
			dot->runAction(sequence({scaleTo(kStep, 1.5f), scaleTo(kStep, 1.0f)}));
		}
		// The two actions last two steps together; the third goes past their end before the next
		// pass starts new ones.
		for (int i = 0; i < 3; ++i)
			Director::get().step(kStep);
	}
	// An inverted rate is seconds for each dot: 10 passes in 0.5092 seconds are 50,920 dots, so 10
	// microseconds each.
	state.counters["each"] =
		benchmark::Counter(static_cast<double>(kDots) * static_cast<double>(state.iterations()),
	                       benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
	Director::get().shutDown();
}
BENCHMARK(paintDots);

} // namespace
