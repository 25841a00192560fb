#pragma once

class SceneObject;

// Called when a content begins to move with the finger, shows something else, or disappears: what is pressed on it is
// released without a click.
void EndClicks(const SceneObject& content);
