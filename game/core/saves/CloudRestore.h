#pragma once

namespace CloudRestore
{
	/// When the store has no progress or was damaged, fills in the missing values from the cloud copy, if that is complete. Otherwise does nothing
	void				RestoreLostValues();
}
