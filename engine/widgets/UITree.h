#pragma once
#include "engine/core/SceneObject.h"
#include "engine/widgets/UIGeometry.h"

class UICollider;
class UIPanel;
class UIRoot;
class UIWidget;

/// All elements below the live roots, in the order of drawing. It is found anew only when an element has come or gone, or an object got another parent
class UITree
{
public:
	struct Panel
	{
		bool			operator == (const Panel &inPanel) const			{ return m_Panel == inPanel.m_Panel && m_Outer == inPanel.m_Outer && m_Order == inPanel.m_Order; }

		const UIPanel *	m_Panel = nullptr;									///< None for what belongs to no panel
		int				m_Outer = -1;
		int				m_Order = 0;										///< Of all panels around it together
		bool			m_IsOn = true;
		float			m_Alpha = 1;
		size_t			m_FirstClip = 0, m_NumClips = 0;
		bool			m_HasChanged = true;								///< Since the last call of Update
	};
	template <class T> struct Entry
	{
		bool			operator == (const Entry &) const = default;

		int				GetLayer() const									{ const int own = m_Element->GetObject().GetLayer(); return own != 0? own : m_Layer; }

		T *				m_Element;
		int				m_Panel;
		int				m_Layer;											///< Of the nearest object above that has one: 0 means none here
	};

	static UITree &		Get();
	void				Update();											///< Reads what panels say now
	bool				IsInClip(int inPanel, const Vec3 &inPoint) const;	///< Reads their places anew
	bool				IsOn(int inPanel) const;

	std::vector<Panel>	m_Panels;												///< Outer ones first
	std::vector<Entry<UIWidget>> m_Widgets;
	std::vector<Entry<UICollider>> m_Colliders;
	std::vector<UIHalfPlane> m_Clips;
	uint32_t			m_Version = 0;										///< Grows with each new order

private:
	friend class UIRoot;

	void				Collect();
	void				Add(const SceneObject &inObject, int inPanel, int inLayer);

	static std::vector<UIRoot *> &GetRoots();
	uint32_t			m_SeenChanges = 0, m_SeenAttached = 0;
};
