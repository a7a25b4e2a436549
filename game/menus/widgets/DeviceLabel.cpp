#include "engine/widgets/UILabel.h"
#include "game/player/controls/ControlNames.h"
#include <optional>

/// Shows the text for the device that the player uses
class DeviceLabel : public Component
{
	FIELD(DeviceTexts, m_Texts);

	void			OnEnabled() override									{ Write(); }
	void			OnFrame() override										{ Write(); }
	void			Write();

	std::optional<EDevice> m_Written;
};
COMPONENT(DeviceLabel);

void DeviceLabel::Write()
{
	const EDevice device = ControlNames::GetDeviceInUse();
	if (std::exchange(m_Written, device) != device) GetObject().Need<UILabel>().m_Text = m_Texts.Get(device);
}
