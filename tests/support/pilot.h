#pragma once

struct FirstScene;

// From now on the ship flies by itself in this scene's plays. It tries one weapon after the other, and nothing hurts it.
void hire_pilot(FirstScene* scene);
