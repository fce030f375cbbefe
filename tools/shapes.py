"""The shapes that models are folded of. Each stands on the middle of its lower side: at x, y, z, and so wide, high, deep."""


def box(at, size, color, **more):
    """A number in place of a colour is a paint, which whoever uses the model chooses."""
    return {"at": [*at], "size": [*size], "paint" if isinstance(color, int) else "color": color} | more


def ball(at, size, color, sides=10, **more):
    return {"kind": "Sphere"} | box(at, size, color, sides=sides, **more)


def cylinder(at, size, color, **more):
    return {"kind": "Cylinder"} | box(at, size, color, **more)


def wall(at, size, color, **more):
    """Upright and without depth, seen from the front."""
    return {"kind": "Wall"} | box(at, [*size, 0], color, **more)
