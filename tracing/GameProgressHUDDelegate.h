#pragma once

/// Hears which numbered button of the progress HUD was tapped.
class GameProgressHUDDelegate {
public:
	virtual void btnProgressLevelMenuSelectedByUser(int buttonNumber) = 0;

protected:
	~GameProgressHUDDelegate() = default;
};
