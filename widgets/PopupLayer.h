#pragma once

#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/Menu.h"

#include <functional>
#include <string>

/// A small panel with a title, a text and a column of buttons, over a veiled screen that no touch reaches,
/// not even one that had begun there. It lays itself out and pops in when it is added to a running scene, and
/// goes when a button is pressed.
///
/// Its width has to be set before its parts are made, and its height, which follows from them, after that.
class PopupLayer : public engine::ColourLayer {
public:
	using OptionButtonsCallback = std::function<void(engine::MenuItem* sender)>;

	/// `bgImageName` is the panel's image file.
	static engine::Ref<PopupLayer> create(const std::string& bgImageName);
	bool init() override;

	void setTitle(const std::string& text, float fontSize);
	/// `verticalSpacing` lies above and below everything and between the buttons. The padding is only kept.
	void setContentText(const std::string& text, float fontSize, int padding, int spacing);
	bool addButton(const std::string& normalImage, const std::string& selectedImage, const std::string& title,
	               int tag);
	/// Called with the pressed button, whose tag tells which it is. Without a callback a press does nothing.
	void setOptionButtonsCallback(OptionButtonsCallback callback) {
		optionButtonsCallback = std::move(callback);
	}
	int getLayerFinalHeightBasedOnAllComponents() const;
	void layoutAllComponentsBasedOnTotalHeight() {}

	void btnOptionCallBack(engine::MenuItem* sender);
	void dummyCallbackBgSwallowTouch(engine::MenuItem* /*sender*/) {}

	void onEnter() override;

	virtual std::string getBgImageName() const { return bgImageName; }
	virtual void setBgImageName(const std::string& name) { bgImageName = name; }
	virtual engine::Menu* getMenuButton() const { return menuButton.get(); }
	virtual void setMenuButton(engine::Menu* menu) { menuButton = menu; }
	virtual engine::Sprite* getSpriteBackGround() const { return spriteBackGround.get(); }
	virtual void setSpriteBackGround(engine::Sprite* sprite) { spriteBackGround = sprite; }
	virtual engine::Sprite* getSprite9BackGround() const { return sprite9BackGround.get(); }
	virtual void setSprite9BackGround(engine::Sprite* sprite) { sprite9BackGround = sprite; }
	virtual engine::Label* getLabelTitle() const { return labelTitle.get(); }
	virtual void setLabelTitle(engine::Label* label) { labelTitle = label; }
	virtual engine::Label* getLabelContentText() const { return labelContentText.get(); }
	virtual void setLabelContentText(engine::Label* label) { labelContentText = label; }

private:
	void addTexts();
	void addButtons();
	void addPanel();
	void addBackdrop();
	void popIn();

	OptionButtonsCallback optionButtonsCallback;
	int contentPadding = 0;
	int verticalSpacing = 0;
	std::string bgImageName;
	engine::Ref<engine::Menu> menuButton;
	engine::Ref<engine::Sprite> spriteBackGround;
	engine::Ref<engine::Sprite> sprite9BackGround;
	engine::Ref<engine::Label> labelTitle;
	engine::Ref<engine::Label> labelContentText;
	bool isLaidOut = false;
};
