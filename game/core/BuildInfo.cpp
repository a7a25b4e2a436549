#include "engine/app/App.h"
#include "engine/widgets/UILabel.h"

/// The device's system, on the label beside it
class BuildInfo : public Component
{
	void			OnFirstRun() override		{ if (UILabel *const label = GetObject().Get<UILabel>()) label->m_Text = App::GetSystemName(); }
};
COMPONENT(BuildInfo);
