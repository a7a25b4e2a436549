#pragma once
#include <cstdint>
#include <memory>

/// What the display keeps of a resource. It is made when first drawn, and again after a change; copies of the resource start without
class GpuCopy
{
public:
						GpuCopy() = default;
						GpuCopy(const GpuCopy &)								{ }
	GpuCopy &				operator = (const GpuCopy &)							{ ++m_Version; return *this; }

	uint32_t			m_Version = 1;										///< Grows with each change of the resource
	mutable std::shared_ptr<void> m_Copy;
};
