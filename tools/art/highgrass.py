"""Softens the rendered high grass: gentle waves of blades in the green of the lawn, without bright single blades."""

import numpy as np
from scipy.ndimage import gaussian_filter

SHADE, LIGHT = np.array([0.25, 0.49, 0.14]), np.array([0.57, 0.80, 0.26])  # of the grass, from its darkest to its brightest


def soften(picture, cover):
    """Returns the softened picture. `picture` has the colours, from 0 to 1, and `cover` the alpha."""
    seen = np.maximum(cover, 1e-3)[..., None]
    blur = lambda values, size: gaussian_filter(values * seen, (size, size, 0)) / gaussian_filter(seen, (size, size, 0))
    fine, drift, wide = blur(picture, 1), blur(picture, 5), blur(picture, 22)
    red, green, blue = np.moveaxis(picture, -1, 0)
    grass = gaussian_filter(np.clip((green - np.maximum(red, blue) - 0.05) / 0.12, 0, 1), 0.7)[..., None]
    soft = wide + (drift - wide) * 1.25 + (fine - drift) * 0.62 + (picture - fine) * 0.34
    bright = np.clip((soft @ (0.3, 0.6, 0.1) - 0.24) / 0.36, -0.1, 1.1)[..., None]
    return np.clip(picture * (1 - grass) + (0.25 * soft + 0.75 * (SHADE + (LIGHT - SHADE) * bright)) * grass, 0, 1)
