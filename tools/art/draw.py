"""Soft, toy-like shapes for everything that is painted and not rendered: the interface's panels, buttons and flat icons.

A Picture is painted at four times its size and reduced when it is saved. Shapes are masks (arrays of 0..1). `solid` makes a mask
look round: warm light from the upper left and a soft dark rim, as on the map.
"""

import json, os
import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont
from scipy import ndimage

FINE = 4  # painted pixels per saved pixel, each way
CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content')


def rgb(colour):
    if isinstance(colour, str):
        colour = colour.lstrip('#')
        return np.array([int(colour[i : i + 2], 16) / 255 for i in (0, 2, 4)], np.float32)
    return np.asarray(colour, np.float32)


def mix(a, b, t):
    return rgb(a) * (1 - t) + rgb(b) * t


class Picture:
    def __init__(self, width, height, fine=FINE):
        self.width, self.height, self.fine = width, height, fine
        self.tall, self.wide = height * fine, width * fine
        self.colour = np.zeros((self.tall, self.wide, 3), np.float32)  # premultiplied
        self.alpha = np.zeros((self.tall, self.wide), np.float32)
        ys, xs = np.mgrid[0 : self.tall, 0 : self.wide].astype(np.float32)
        self.xs, self.ys = (xs + 0.5) / fine, (ys + 0.5) / fine

    # ---- masks -----------------------------------------------------------------------------

    def inside(self, distance):
        return np.clip(0.5 - distance * self.fine, 0, 1)

    def rounded_distance(self, x0, y0, x1, y1, radius):
        """Distance to the edge of a box with round corners, negative inside."""
        half_w, half_h = (x1 - x0) / 2, (y1 - y0) / 2
        radius = min(radius, half_w, half_h)
        dx = np.abs(self.xs - (x0 + x1) / 2) - half_w + radius
        dy = np.abs(self.ys - (y0 + y1) / 2) - half_h + radius
        return np.hypot(np.maximum(dx, 0), np.maximum(dy, 0)) + np.minimum(np.maximum(dx, dy), 0) - radius

    def rounded(self, x0, y0, x1, y1, radius):
        return self.inside(self.rounded_distance(x0, y0, x1, y1, radius))

    def oval(self, x, y, rx, ry=None, turn=0):
        ry = ry or rx
        c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn))
        dx, dy = self.xs - x, self.ys - y
        a, b = (dx * c + dy * s) / rx, (-dx * s + dy * c) / ry
        reach = np.hypot(a, b)
        return np.clip(0.5 + (1 - reach) * min(rx, ry) * self.fine, 0, 1)

    def _drawn(self, draw):
        image = Image.new('L', (self.wide, self.tall), 0)
        draw(ImageDraw.Draw(image))
        return np.asarray(image, np.float32) / 255

    def polygon(self, points, soft=0.0):
        """soft rounds the corners, in pixels."""
        mask = self._drawn(lambda d: d.polygon([(x * self.fine, y * self.fine) for x, y in points], fill=255))
        return self.smooth(mask, soft)

    def smooth(self, mask, soft):
        if soft <= 0:
            return mask
        blurred = ndimage.gaussian_filter(mask, soft * self.fine * 0.6)
        return np.clip((blurred - 0.5) * (2.2 * soft * self.fine * 0.6) + 0.5, 0, 1)

    def line(self, points, width, closed=False):
        points = list(points) + ([points[0]] if closed else [])
        distance = np.full((self.tall, self.wide), 1e9, np.float32)
        for (x0, y0), (x1, y1) in zip(points, points[1:]):
            dx, dy = x1 - x0, y1 - y0
            length = max(1e-6, dx * dx + dy * dy)
            t = np.clip(((self.xs - x0) * dx + (self.ys - y0) * dy) / length, 0, 1)
            distance = np.minimum(distance, np.hypot(self.xs - x0 - t * dx, self.ys - y0 - t * dy))
        return self.inside(distance - width / 2)

    def text(self, x, y, text, size, font, anchor='mm'):
        face = ImageFont.truetype(font, int(size * self.fine))
        return self._drawn(lambda d: d.text((x * self.fine, y * self.fine), text, font=face, fill=255, anchor=anchor))

    def grown(self, mask, by):
        """The mask widened (or with a negative amount narrowed) by so many pixels."""
        solid = mask > 0.5
        by *= self.fine
        if by >= 0:
            return np.clip(by + 0.5 - ndimage.distance_transform_edt(~solid), 0, 1)
        return np.clip(ndimage.distance_transform_edt(solid) + by - 0.5, 0, 1)

    def blurred(self, mask, by):
        return ndimage.gaussian_filter(mask, by * self.fine)

    def moved(self, mask, dx, dy):
        return ndimage.shift(mask, (dy * self.fine, dx * self.fine), order=1)

    # ---- paint -----------------------------------------------------------------------------

    def fill(self, mask, colour, alpha=1.0):
        """colour: one colour, a pair (top, bottom) across the mask, or an array of the picture's size."""
        if isinstance(colour, tuple) and len(colour) == 2:
            rows = np.nonzero(mask.max(axis=1) > 0.02)[0]
            if not len(rows):
                return self
            t = np.clip((np.arange(self.tall) - rows[0]) / max(1, rows[-1] - rows[0]), 0, 1)[:, None, None]
            colour = rgb(colour[0]) * (1 - t) + rgb(colour[1]) * t
        else:
            colour = rgb(colour)
        cover = (mask * alpha)[..., None]
        self.colour = self.colour * (1 - cover) + colour * cover
        self.alpha = self.alpha * (1 - cover[..., 0]) + cover[..., 0]
        return self

    def under(self, mask, colour, alpha=1.0):
        """Paints below everything that has been painted so far."""
        cover = mask * alpha * (1 - self.alpha)
        self.colour = self.colour + rgb(colour) * cover[..., None]
        self.alpha = self.alpha + cover
        return self

    def shadow(self, mask, dx=0, dy=2, blur=2, alpha=0.35, colour='#3a1d08'):
        return self.fill(self.blurred(self.moved(mask, dx, dy), blur), colour, alpha)

    def light(self, mask, depth=3, strength=0.35, warm='#fff6dc', dark='#4a1e08'):
        """Light on the upper left slope of the shape, shade on the lower right one."""
        soft = self.blurred(mask, depth * 0.5)
        slope = ndimage.shift(soft, (depth * self.fine * 0.5, depth * self.fine * 0.3), order=1) - ndimage.shift(
            soft, (-depth * self.fine * 0.5, -depth * self.fine * 0.3), order=1
        )
        self.fill(mask * np.clip(-slope, 0, 1), warm, strength * 1.5)
        return self.fill(mask * np.clip(slope, 0, 1), dark, strength * 1.1)

    def solid(self, mask, colour, depth=3.0, strength=0.4, rim=1.6, rim_colour=None):
        """A round toy-like body: rim, colour that darkens a little downwards, light and shade."""
        if not isinstance(colour, tuple) and not (isinstance(colour, np.ndarray) and colour.ndim == 3):
            colour = (mix(colour, '#ffffff', 0.12), mix(colour, '#5a2400', 0.12))
        if rim:
            tone = (
                rim_colour
                if rim_colour is not None
                else mix(colour[1] if isinstance(colour, tuple) else colour.reshape(-1, 3).mean(axis=0), '#2c1204', 0.62)
            )
            self.fill(self.grown(mask, rim), tone)
        self.fill(mask, colour)
        return self.light(mask, depth, strength)

    def grain(self, along='x', seed=1, fineness=1.6, length=60, depth=0.10):
        """Wood grain as a factor on a colour."""
        noise = np.random.default_rng(seed).standard_normal((self.tall, self.wide)).astype(np.float32)
        across, far = fineness * self.fine * 0.5, length * self.fine * 0.5
        noise = ndimage.gaussian_filter(noise, (across, far) if along == 'x' else (far, across), mode='wrap')
        return 1 + depth * noise / noise.std()

    def bands(self, distance, seed=1, step=2.4, depth=0.09):
        """Grain that runs along an edge: it depends only on the distance to it, so it can be stretched."""
        tones = np.random.default_rng(seed).standard_normal(256)
        tones = ndimage.gaussian_filter1d(tones, 0.8)
        tones /= tones.std()
        return 1 + depth * np.interp(np.abs(distance) / step * 2, np.arange(256), tones)

    def paste(self, image, x, y, width, height):
        """A picture (PIL, RGBA) drawn into the given box."""
        image = image.convert('RGBA').resize((max(1, round(width * self.fine)), max(1, round(height * self.fine))), Image.LANCZOS)
        full = Image.new('RGBA', (self.wide, self.tall))
        full.paste(image, (round(x * self.fine), round(y * self.fine)))
        data = np.asarray(full, np.float32) / 255
        cover = data[..., 3:]
        self.colour = self.colour * (1 - cover) + data[..., :3] * cover
        self.alpha = self.alpha * (1 - cover[..., 0]) + cover[..., 0]
        return self

    def rimmed(self, width=2.0, colour='#4a2410', alpha=0.85, drop=2.0):
        """Adds the outline that all icons have, and a small shadow, below everything painted so far."""
        shape = self.alpha.copy()
        self.under(self.grown(shape, width) if width else shape, colour, alpha)
        if drop:
            self.under(self.blurred(self.moved(self.grown(shape, width), 0, drop), drop * 0.8), '#2a1204', 0.35)
        return self

    def image(self):
        f = self.fine
        colour = self.colour.reshape(self.height, f, self.width, f, 3).mean(axis=(1, 3))
        alpha = self.alpha.reshape(self.height, f, self.width, f).mean(axis=(1, 3))
        plain = np.where(alpha[..., None] > 1e-4, colour / np.maximum(alpha[..., None], 1e-4), 0)
        data = np.dstack([np.clip(plain, 0, 1), np.clip(alpha, 0, 1)]) * 255 + 0.5
        return Image.fromarray(data.astype(np.uint8), 'RGBA')

    def save(self, sprite, **data):
        save(self.image(), sprite, **data)


def save(image, sprite, **data):
    """Writes content/sprites/<sprite>.png and, where there is any, its data beside it."""
    path = os.path.join(CONTENT, 'sprites', sprite + '.png')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    image.save(path, optimize=True)
    if data:
        with open(path[:-4] + '.json', 'w') as f:
            json.dump(data, f)
            f.write('\n')


def sheet(folder, names, out, cell=150, columns=8, back='#8fbf4a'):
    """A contact sheet to look at."""
    rows = -(-len(names) // columns)
    page = Image.new('RGBA', (columns * cell, rows * cell), back)
    for i, name in enumerate(names):
        image = Image.open(os.path.join(CONTENT, 'sprites', folder, name + '.png')).convert('RGBA')
        if max(image.size) > cell - 8:
            image.thumbnail((cell - 8, cell - 8), Image.LANCZOS)
        page.alpha_composite(
            image, (i % columns * cell + (cell - image.width) // 2, i // columns * cell + (cell - image.height) // 2)
        )
    page.convert('RGB').save(out)


def framed(page, rim='#7a4a22', corner=27):
    """A landscape with round corners and a thin rim."""
    w, h = page.size
    edge = Image.new('L', (w * 4, h * 4))
    ImageDraw.Draw(edge).rounded_rectangle((8, 8, w * 4 - 9, h * 4 - 9), corner * 4, fill=255)
    edge = edge.resize((w, h), Image.LANCZOS)
    inner = edge.filter(ImageFilter.MinFilter(9)).filter(ImageFilter.GaussianBlur(0.8))
    page = Image.composite(page.convert('RGBA'), Image.new('RGBA', (w, h), rim), inner)
    page.putalpha(edge)
    return page
