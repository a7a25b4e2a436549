#pragma once
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/player/controls/JoystickMapping.h"

/// Notices gamepads that come and go, and knows what each part of them does: as its make has it, or as the player has mapped it
class JoystickManager : public Component
{
public:
	using Axes = JoystickMapping::Axes;
	using Mapping = JoystickMapping::Mapping;
	static constexpr const char *KEY_JOYSTICK_MAPPING = "KEY_JOYSTICK_MAPPING";

	static inline Event<void (const std::string &inName)> OnJoystickConnected;
	static inline Event<void ()> OnJoystickDisconnected;					///< Also before the mapping is read anew
	static inline Event<void ()> OnJoystickMappingChanged;

	static void			Start();											///< The first hub of the controls does so. From then on it lives for the whole run
	static bool			IsJoystickConnected();
	static const std::string &GetAxisName(Axes inAxis);						///< Empty when nothing does it
	static float		GetAxis(Axes inAxis);								///< Smoothed
	static float		GetAxisRaw(Axes inAxis);
	static Mapping		GetActualMapping();
	static std::string	GetJoystickName();
	static void			SaveMapping(const Mapping &inMapping);				///< In the selected slot
	static void			ResetToDefaults();
	static Mapping		LoadMapping(const Mapping &inDefault);				///< The player's own, if he has one. While no slot is selected he has none
	static void			ForceRefreshMapping();
	static void			InitializeMapping();
	static const Mapping &GetMapping(std::string_view inPadName);			///< Of its make

	STATIC_FIELD(Mapping, m_JoystickMapping);
	STATIC_FIELD(bool, m_IsJoystickConnected);
	STATIC_FIELD(std::string, m_JoystickName);

private:
	void				OnCreated() override;
	void				OnFirstRun() override;
	Task				Detect();
	static void			DetectNow();

	STATIC_FIELD(Ref<JoystickManager>, m_THIS);
};
