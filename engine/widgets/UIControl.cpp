#include "engine/widgets/UIControl.h"
#include "engine/widgets/UICollider.h"

void UIControl::OnCreated() { GetObject().GetOrAdd<UICollider>(); }
