#pragma once

namespace CloudRestore
{
	/// Fills a store without any progress from the cloud copy, if that is whole. A store that has progress is left alone
	void				RestoreLostStore();
}
