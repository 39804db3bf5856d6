#!/usr/bin/python3
"""The backgrounds behind customers: rays in their colours. Writes content/sprites/people/back_*."""
import os
import numpy as np
from PIL import Image

BACKS = {
    'alfred': '#b9cfe6',
    'lucas': '#a8dcf2',
    'irma': '#fbc6d6',
    'gustav': '#b4d8c4',
    'nicolas': '#f4d9a8',
    'captain': '#9fd0ea',
    'maggy': '#f6cfa8',
    'paggy_and_duby': '#ffdf9a',
    'ads': '#f2b8a0',
}


def back(colour):
    """A customer's background: their colour, lighter in the middle."""
    tone = np.array([int(colour[i : i + 2], 16) for i in (1, 3, 5)], np.float32)
    xs, ys = np.meshgrid(np.linspace(-1, 1, 128), np.linspace(-1, 1, 128))
    light = np.clip(1.1 - np.hypot(xs, ys + 0.2), 0, 1)[..., None]
    beams = np.clip(np.cos(np.arctan2(ys + 0.2, xs) * 12) * 2, 0, 1)[..., None]
    page = tone + (255 - tone) * (0.45 * light + 0.12 * beams)
    return Image.fromarray(np.clip(page, 0, 255).astype(np.uint8))


for name, colour in BACKS.items():
    back(colour).save(
        os.path.join(os.path.dirname(__file__), '..', '..', 'content', 'sprites', 'people', f'back_{name}.png'), optimize=True
    )
