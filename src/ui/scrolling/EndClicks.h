#pragma once

class SceneObject;

// A content has begun to move with the finger, shows something else, or goes: what is pressed on it goes up again and
// hears no click.
void EndClicks(const SceneObject& content);
