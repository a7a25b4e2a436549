#include "game/core/settings/GameSettings.h"
#include "game/core/ShaderDefs.h"
#include "game/menus/framework/TitledMenu.h"
#include "game/menus/options/OptionsSlider.h"
#include "game/presentation/visibility/LODDefs.h"

namespace
{
	/// The options for the detail of the picture, of shaders and of effects. The page's back button applies them
	class AdvancedOptionsMenuScript : public TitledMenu
	{
	public:
		FIELD(Ref<OptionsSlider>, m_VisualDetailsSlider);
		FIELD(Ref<OptionsSlider>, m_ShaderDetailsSlider);
		FIELD(Ref<OptionsSlider>, m_EffectDetailsSlider);

	private:
		using Quality = GameSettings::Settings::Quality;

		void			OnFirstRun() override								{ StartTask(this, BindSliders()); }
		Task			BindSliders();
		template <class Level> void Bind(OptionsSlider &ioSlider, int32_t Quality::*inSetting);
	};
}
COMPONENT(AdvancedOptionsMenuScript);

Task AdvancedOptionsMenuScript::BindSliders()
{
	co_await NextFrame();													// In their first frame, sliders report a value that isn't the player's choice
	Bind<LODDefs::LOD>(*m_VisualDetailsSlider, &Quality::m_VisualLOD);
	Bind<ShaderDefs::Quality>(*m_ShaderDetailsSlider, &Quality::m_ShaderLOD);
	Bind<LODDefs::LOD>(*m_EffectDetailsSlider, &Quality::m_EffectLOD);
}

template <class Level> void AdvancedOptionsMenuScript::Bind(OptionsSlider &ioSlider, int32_t Quality::*inSetting)
{
	const int32_t stored = GameSettings::Quality().*inSetting;
	ioSlider.SetValue(ToName(stored < 1? Level::High : Level(stored)), false);
	ioSlider.OnValueChanged.Add(this, [inSetting](const std::string &inName)
	{
		Level level;
		if (!FromName(inName, level)) return;
		GameSettings::Quality().*inSetting = int32_t(level);
		GameSettings::SaveSettings();
	});
}
