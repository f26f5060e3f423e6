#pragma once

#include "app/Application.h"
#include "app/GameManager.h"
#include "app/LocalizationManager.h"
#include "engine/files/Files.h"
#include "engine/render/SpriteFrame.h"
#include "engine/ui/MenuItem.h"
#include "tests/support/Stage.h"

#include <ostream>
#include <string>
#include <vector>

/// The devices that the screens have to suit.
struct Device {
	const char* name;
	engine::Size frame; // pixels
	engine::PlatformKind platform;
};
inline void PrintTo(const Device& device, std::ostream* out) {
	*out << device.name;
}
inline constexpr Device kPhone{"phone", {1600.0f, 900.0f}, engine::PlatformKind::Android}; // 800 x 450 units
inline constexpr Device kTablet{"tablet", {1600.0f, 1200.0f}, engine::PlatformKind::IPad}; // 800 x 600
inline constexpr Device kSmallWindow{"window", {1280.0f, 720.0f}, engine::PlatformKind::Desktop}; // 640 x 360
inline constexpr Device kLowWindow{
	"low_window", {800.0f, 480.0f}, engine::PlatformKind::Desktop}; // 640 x 384
inline constexpr Device kLongPhone{
	"long_phone", {2400.0f, 1080.0f}, engine::PlatformKind::Android}; // 1000 x 450
inline constexpr Device kWidePhone{
	"wide_phone", {1024.0f, 768.0f}, engine::PlatformKind::Android};                              // 600 x 450
inline constexpr Device kFoldable{"foldable", {2176.0f, 1812.0f}, engine::PlatformKind::Android}; // 540 x 450
inline constexpr Device kDevices[] = {kPhone,     kTablet,    kSmallWindow, kLowWindow,
                                      kLongPhone, kWidePhone, kFoldable};

inline constexpr int kFewColours = 50; // fewer than a screen with pictures shows

/// The first node of a kind in the tree, parents before children, that `isWanted` accepts; null when there is
/// none.
template <typename T, typename Predicate>
T* find(engine::Node* root, const Predicate& isWanted) {
	if (T* node = dynamic_cast<T*>(root); node && isWanted(node))
		return node;
	for (const engine::Ref<engine::Node>& child : root->children())
		if (T* node = find<T>(child.get(), isWanted))
			return node;
	return nullptr;
}

template <typename T>
T* find(engine::Node* root) {
	return find<T>(root, [](T*) { return true; });
}

inline engine::Label* labelWith(engine::Node* root, const std::string& text) {
	return find<engine::Label>(root, [&](engine::Label* label) { return label->text() == text; });
}

/// In world space.
inline engine::Vec2 middleOf(const engine::Node* node) {
	return node->toWorldSpace(node->contentSize().centre());
}

inline bool isWithinReach(const engine::Node* node) {
	return node->isVisibleInTree() && engine::Director::get().visibleRect().contains(middleOf(node));
}

/// The game, launched on a device.
class Game {
public:
	explicit Game(const Device& device = kPhone) : stage(device.frame, device.platform) {
		initApplication().launch();
		stage.run(0.5f);
	}

	engine::Scene* screen() const { return engine::Director::get().runningScene(); }
	/// Whether a screen or layer of this kind is shown.
	template <typename T>
	T* shown() const {
		return find<T>(screen());
	}
	engine::MenuItem* button(int tag) const {
		return find<engine::MenuItem>(
			screen(), [=](engine::MenuItem* item) { return item->tag() == tag && isWithinReach(item); });
	}
	/// A button by the sprite frame that it shows.
	engine::MenuItem* button(const std::string& frame) const {
		const auto picture = engine::SpriteFrameCache::get().frame(frame);
		return find<engine::SpriteMenuItem>(screen(), [&](engine::SpriteMenuItem* item) {
			const auto* sprite = dynamic_cast<engine::Sprite*>(item->normalImage());
			return sprite && sprite->frame() == picture && isWithinReach(item);
		});
	}
	/// Taps something, and waits until the screen that it may open is there.
	void open(const engine::Node* node) {
		stage.tap(node);
		stage.run(1.3f);
	}

	/// Gives the current language a pack of its own: categories with so many letters each.
	void usePack(const std::vector<int>& letterCounts) {
		std::string names;
		std::string letters;
		for (std::size_t i = 0; i < letterCounts.size(); ++i) {
			const std::string key = "category" + std::to_string(i);
			names += (i ? ",\"" : "\"") + key + "\":\"" + std::to_string(letterCounts[i]) + "\"";
			letters += ",\"" + key + "\":[";
			for (int letter = 0; letter < letterCounts[i]; ++letter)
				letters += (letter ? ",{\"letter\":\"" : "{\"letter\":\"") + std::to_string(letter) + "\"}";
			letters += "]";
		}
		LocalizationManager* languages = LocalizationManager::getInstance();
		const std::string code = languages->getCurrentTracingLanguageKey();
		engine::Files::get().write(stage.writableFolder() + code + ".json",
		                           "{\"language_categories\":{" + names + "}" + letters + "}");
		languages->updateJsonDocuemtForSelectedLangauge(code);
		languages->setCurrentLanguageSelectedCategory("");
	}

	Stage stage;
};

/// Offers more languages than the edition does.
inline void addLanguages(const std::vector<std::vector<std::string>>& codesAndNames) {
	for (const auto& names : codesAndNames) {
		auto language = engine::makeRef<LanguageModal>();
		language->code = names[0];
		language->enName = names[1];
		language->nativeName = names[2];
		language->isLeftToRight = true;
		LocalizationManager::getInstance()->languages.push_back(language);
	}
}
