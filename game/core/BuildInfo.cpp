#include "engine/app/App.h"
#include "engine/widgets/UILabel.h"

/// Writes the device's system to the label beside it
class BuildInfo : public Component
{
	void			OnFirstRun() override		{ if (UILabel *const label = GetObject().Get<UILabel>()) label->m_Text = App::GetSystemName(); }
};
COMPONENT(BuildInfo);
