#pragma once
#include "engine/core/SceneObject.h"

/// Base of all parts of an interface. They work below a UIRoot. Within a panel, the order in the tree is the order of drawing:
/// parents behind their children, later children in front of earlier ones. UIPanel::m_Order decides which panel is in front
class UIElement : public Component
{
protected:
						UIElement()											{ MarkTreeChanged(); }
						~UIElement() override								{ MarkTreeChanged(); }
	static void			MarkTreeChanged()									{ ++sNumChanges; }

private:
	friend class UITree;

	static inline uint32_t sNumChanges = 0;							///< Counts elements that came or went. After a change the order of drawing is found anew
};
