#pragma once
#include "game/menus/framework/MenuScript_BASE.h"

class Animation;

/// A panel whose title locks into place when it comes into view: "TitleObject/LeftComponentLock" plays "MenuTitleLeftLock", in real time
class TitledMenu : public MenuScript_BASE
{
public:
	void				StartBkgActions() override							{ PlayTitle(1); }
	void				ReverseBkgActions() override						{ PlayTitle(-1); }
	void				StopBkgActions() override;

protected:
	void				OnCreated() override;

private:
	void				PlayTitle(float inDirection);

	Ref<Animation>		_titleObjectLeftLock;
};
