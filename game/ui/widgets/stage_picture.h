#pragma once

class Camera;
class Image;

// Lets an image on a panel show what a camera sees: a stage of its own, far from everything else. Asked once a frame,
// so that the picture is as fine as the window; true when it has another size than before.
bool DrawInto(Camera& eye, Image& picture);
