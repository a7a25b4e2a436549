#pragma once
#include "engine/widgets/UIElement.h"

/// Shows and hides what is below it at the press of a button: m_OnClick="/Interface/Question.Open"
class UIWindow : public UIElement
{
public:
	FIELD(Ref<SceneObject>, m_View);										///< Shown and hidden; switched off in the scene
	FIELD(float, m_Seconds, 0.12f);											///< Real seconds in which it grows into its size

	void				Open();
	void				Close();

private:
	void				OnCreated() override;

	Vec3				m_Size;
};
