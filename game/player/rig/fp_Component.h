#pragma once
#include "engine/core/Preset.h"

/// Base of what the first-person rig is made of: body, eyes, weapon in view, shooter. It counts the player's time, and it has states, such as
/// "Zoom", "Reload", "Crouch" and "Run", in which some of its fields have other values:
///		<fp_FPSCamera RenderingFieldOfView="60"><States><Zoom RenderingFieldOfView="35"/></States></fp_FPSCamera>
class fp_Component : public Component
{
public:
	FIELD(std::vector<Preset>, States);										///< Later ones win

	void				SetState(std::string_view inState, bool inIsEnabled);
	void				ResetState();										///< All off
	virtual void		AllowState(std::string_view inState, bool inIsAllowed);	///< One that isn't allowed has no effect and reads as off
	void				AllowStateRecursively(std::string_view inState, bool inIsAllowed);	///< Here and below
	bool				StateEnabled(std::string_view inState) const;
	void				RefreshDefaultState();								///< What the fields are now counts as normal. So it is when the component is created
	void				ApplyPreset(const Preset &inPreset);				///< For good
	Preset				Load(const std::string &inPath);					///< Applies the preset in this resource, <preset FIELD="VALUE" .../>, and returns it
	template <class T> const T &GetDefault(const T &inField) const			{ const T *const found = m_DefaultState.Find(*this, inField); return found != nullptr? *found : inField; }	///< What one of its plain fields is without any state
	virtual void		Refresh()											{ }	///< Brings changed fields into force

	float				m_Delta = 1;										///< Of the last frame: sixtieths of a second of player time

protected:
	// ---- Derived classes begin their own steps with these
	void				OnCreated() override;
	void				OnFrame() override;

private:
	struct Switch { std::string m_Name; bool m_IsOn = false, m_IsAllowed = true; };

	Switch &			GetSwitch(std::string_view inState);
	void				RestoreDefaults();									///< Of all that any state names; the rest may have been changed for good
	void				Combine();

	Preset				m_DefaultState;
	std::vector<Switch>	m_Switches;											///< One for each state that was ever named
};
