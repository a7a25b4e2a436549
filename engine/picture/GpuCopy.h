#pragma once
#include <cstdint>
#include <memory>

/// A resource's copy in the memory of the graphics card. It is made when it is first needed, and anew after a change.
/// A resource that was copied from another one starts without it
class GpuCopy
{
public:
						GpuCopy() = default;
						GpuCopy(const GpuCopy &)								{ }
	GpuCopy &				operator = (const GpuCopy &)							{ ++m_Version; return *this; }

	uint32_t			m_Version = 1;										///< Counts the changes of the resource
	mutable std::shared_ptr<void> m_Copy;
};
