#pragma once

namespace CloudRestore
{
	/// If the preference store has no progress or has lost values, copies the missing values from the cloud copy, if the copy is complete. If the copy is older
	/// than the store, brings the copy up to date. Values that the store has are never replaced, even by newer ones. Then calls OtherBuilds::Exchange
	void				Reconcile();
	/// Makes the next save write all values that belong into the cloud copy, not only changed ones
	void				RenewCopy();
}
