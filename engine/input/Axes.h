#pragma once
#include <string_view>

/// The named axes of content/Settings/Input.xml
namespace Axes
{
	enum class EWay { Positive, Negative };

	int			Find(std::string_view inName);						///< Always the same number for a name, whether or not the settings have it
	bool		Hold(std::string_view inName, float inValue);		///< Pushes the first key, button or stick that moves it so. False when the settings don't have it
	int			GetFirstControl(int inAxis, EWay inWay = EWay::Positive);	///< The key or button that a prompt names for it; Controls::cNone without one
	void		Step();
	void		Reset();
	void		Forget();											///< The settings are read anew when they are needed

	float		Get(int inAxis);
	float		GetRaw(int inAxis);
}
