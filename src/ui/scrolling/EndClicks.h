#pragma once

class SceneObject;

// Releases all pressed buttons in `content` without a click. Called when the content begins to move with the finger,
// changes, or disappears.
void EndClicks(const SceneObject& content);
