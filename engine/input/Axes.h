#pragma once
#include <string_view>

/// The named axes of content/Settings/Input.xml
namespace Axes
{
	enum class EWay { Positive, Negative };

	int			Find(std::string_view inName);						///< Returns the same number for a name at any time, whether or not the settings have it
	/// Moves the axis by the first key, button or stick that the settings name for it. Returns false if they name none
	bool		Hold(std::string_view inName, float inValue);
	/// For prompts: returns the first control of the axis on the gamepad or, if inIsOnPad is false, on the other devices. Controls::cNone if there is none
	int			GetFirstControl(int inAxis, EWay inWay, bool inIsOnPad);
	void		Step();
	void		Reset();
	void		Forget();											///< Drops the settings; they are read anew when they are needed

	float		Get(int inAxis);
	float		GetRaw(int inAxis);
}
