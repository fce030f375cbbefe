"""Pictures that the game takes itself. Whoever has them taken names its program; without it he only reads which are old."""
import base64
import hashlib
import json
import re
import subprocess
import sys
import tempfile
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from content import HOME, WRITTEN, read_json

GAME = Path(sys.argv[1]).resolve() if len(sys.argv) > 1 else None
COLORS = read_json("theme.json")["colors"]
SEEN = {"Atmosphere", "Lamp", "Line", "Model", "ParticleEffect", "Sign", "Trail"}  # of the components


def look(value, has_names=False):
    """All that can be seen of an object, with the templates that it uses."""
    if isinstance(value, dict):
        return {key: look(read_json(f"templates/{part}.json") if key == "use" else part, key in ("children", "holds"))
                for key, part in value.items() if has_names or key in SEEN or key[0].islower() and key != "offers"}
    if isinstance(value, list):
        return [look(part) for part in value]
    return COLORS.get(value, value) if isinstance(value, str) else value


def photograph(scene, size, subject=None):
    """What the game shows of a scene, to be put into a drawing. It notes how its subject looks: all of it, or one thing."""
    seen = hashlib.sha256(json.dumps(look(subject or scene), sort_keys=True).encode()).hexdigest()[:16]
    return f'<image data-look="{seen}" width="{size[0]}" height="{size[1]}" href="data:image/png;base64,{take(scene, size)}"/>'


def take(scene, size):
    if not GAME:
        return ""
    with tempfile.TemporaryDirectory() as folder:
        file, picture = Path(folder, "scene.json"), Path(folder, "picture.png")
        file.write_text(json.dumps(scene))
        subprocess.run([GAME, "--headless", "--data", f"{folder}/data", "--scene", file, "--run-seconds", "4",
                        "--screenshot", picture, "--size", "{}x{}".format(*size)], check=True)
        return base64.b64encode(picture.read_bytes()).decode()


def publish(name, drawing):
    """Writes it, or tells that what it shows looks otherwise by now."""
    file = WRITTEN / f"pictures/{name}.svg"
    looks = [re.findall('data-look="(.*?)"', text) for text in (drawing, file.read_text() if file.exists() else "")]
    if GAME:
        file.write_text(drawing)
    elif looks[0] != looks[1]:
        print(f"{file.relative_to(HOME)} is old. Make it anew: python3 {Path(sys.argv[0]).resolve().relative_to(HOME)} build/play/dunmarrow")
