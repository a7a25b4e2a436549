#pragma once

namespace CloudRestore
{
	/// When the store has no progress or was damaged, fills in the missing values from the cloud copy, if that is complete. When the copy
	/// is older than the store, brings it up to date. A newer copy is ignored. Then sets aside what belongs to other builds
	void				Reconcile();
	void				RenewCopy();										///< The next save brings all values into the copy, not only changed ones
}
