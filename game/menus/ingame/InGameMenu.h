#pragma once
#include "engine/core/Task.h"
#include "game/player/controls/ControllerManager.h"
#include "game/progression/modes/GameMode.h"
#include "game/world/minigames/MiniGameBase.h"

class AugmentationMenuID;
class InGameMenuTimeProfile;
class RenderToTextureBase;

/// Switches between play and the views over a paused level. Only one view is open at a time
class InGameMenu : public Component
{
public:
	CLASS_ENUM(View, None, Pause, MiniGame, Augmentation, Summary)

	using Callback = std::function<void ()>;

	/// Exactly one of the callbacks is called. A request that can't be served (no such screen, another view is open) fails inside this call
	static void			StartMiniGame(MiniGameBase::MiniGameType inType, IMiniGameDelegates::OnSuccessDelegate inOnSuccess,
							IMiniGameDelegates::OnFailedDelegate inOnFailed, const std::string &inParameter);

	/// Exactly one of the callbacks is called. A request that can't be served is cancelled inside this call
	static void			StartAugmentationMenu(const Res<AudioClip> &inStartClip, Callback inOnAugmentationApplied, Callback inOnAugmentationCanceled);

	static void			StartStatistics(GameMode inMode, int inScore, int inCombos, float inScoreMultiplier); ///< Shows the summary, once a mission
	static void			BlockMenu(bool inBlock);							///< While blocked, the pause menu doesn't open

	STATIC_FIELD(bool, IsEnabled);											///< The menu button may open the pause menu

	static inline Event<void (GameMode inMode, int inScore, int inCombos, float inScoreMultiplier)> OnStatistics;
};
