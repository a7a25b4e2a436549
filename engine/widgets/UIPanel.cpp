#include "engine/widgets/UIPanel.h"

COMPONENT(UIPanel);
