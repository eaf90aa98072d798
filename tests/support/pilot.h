#pragma once

struct FirstScene;

// As long as there is one, the ship flies by itself in this scene's plays. It tries one weapon after the other, and
// nothing hurts it.
struct Pilot {
    explicit Pilot(FirstScene* scene);
    ~Pilot();
    Pilot(const Pilot&) = delete;
};
