#pragma once
#include "engine/widgets/UIElement.h"

/// Shows and hides what is below it at the press of a button: m_OnClick="/Interface/Question.Open"
class UIWindow : public UIElement
{
public:
	FIELD(Ref<SceneObject>, m_View);										///< Switched off in the scene
	FIELD(float, m_Seconds, 0.12f);											///< It grows into its size, in real time

	void				Open();
	void				Close();

private:
	void				OnCreated() override;

	Vec3				m_Size;
};
