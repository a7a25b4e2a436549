#pragma once

namespace CloudRestore
{
	/// Fills from the cloud copy, if that is whole, what a store without any progress or with damage lacks. Any other store is left alone
	void				RestoreLostValues();
}
