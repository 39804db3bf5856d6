#!/usr/bin/python3
"""The interface's panels and buttons: warm wood and paper with round edges. Writes content/sprites/ui/.

tools/art/ui.py [NAME ...]        all pictures, or only these
"""
import sys
from draw import *

WOOD, WOOD_DARK, WOOD_RIM = '#c98a4b', '#a0622c', '#5b3114'
PAPER, PAPER_DARK, PAPER_RIM = '#fff4da', '#f6e0b4', '#c79c62'
PICTURES = {}


def picture(name, width, height, border=None, **data):
    """Declares a picture; border: how much of each side keeps its size when the picture is stretched."""

    def keep(paint):
        PICTURES[name] = (paint, width, height, border, data)
        return paint

    return keep


# ---- surfaces ----------------------------------------------------------------------------------


def wood(p, x0, y0, x1, y1, radius, thick=None, seed=3, tone=WOOD, drop=True):
    """A wooden board, or with `thick` a wooden frame of that width."""
    distance = p.rounded_distance(x0, y0, x1, y1, radius)
    mask = p.inside(distance)
    if thick:
        mask = mask * (1 - p.rounded(x0 + thick, y0 + thick, x1 - thick, y1 - thick, radius - thick * 0.55))
    if drop:
        p.under(p.blurred(p.moved(p.inside(distance), 0, 3), 3), '#3a1d08', 0.4)
    p.fill(p.grown(mask, 1.3) * p.inside(distance - 1.3), WOOD_RIM)
    grain = p.bands(np.maximum(distance, -15), seed)[..., None]
    t = ((p.ys - y0) / (y1 - y0))[..., None]
    p.fill(mask, np.clip((rgb(tone) * 1.07 * (1 - t) + mix(tone, WOOD_DARK, 0.45) * t) * grain, 0, 1))
    p.light(mask, 4.5, 0.5, '#ffe9bd', '#4a1e08')
    return mask


def sheet_of_paper(p, x0, y0, x1, y1, radius, sunk=0.0, tone=PAPER):
    mask = p.rounded(x0, y0, x1, y1, radius)
    distance = p.rounded_distance(x0, y0, x1, y1, radius)
    edge = np.clip(1 + distance / 22, 0, 1) ** 2
    p.fill(mask, rgb(tone) * (1 - edge[..., None] * 0.55) + rgb(PAPER_DARK) * edge[..., None] * 0.55)
    if sunk:  # the frame's shadow falls on it
        hole = p.blurred(1 - mask, sunk * 0.7)
        p.fill(mask * p.moved(hole, sunk * 0.25, sunk * 0.7), '#8a5526', 0.75)
    return mask


def pressed_edge(p, mask, depth=3, alpha=0.5, colour='#6b3c14'):
    """Shade inside the upper edge: what lies lower than its surroundings."""
    p.fill(mask * p.moved(p.blurred(1 - mask, depth * 0.5), 0, depth * 0.6), colour, alpha)
    p.fill(mask * p.moved(p.blurred(1 - mask, depth * 0.3), 0, -depth * 0.35), '#ffffff', 0.25)


def key(p, colour, x0, y0, x1, y1, radius, lip=5):
    """A thick, round push button."""
    base, face = p.rounded(x0, y0, x1, y1, radius), p.rounded(x0, y0, x1, y1 - lip, radius)
    p.shadow(base, 0, 2.5, 2.5, 0.38)
    p.fill(p.grown(base, 1.4), mix(colour, '#2a1002', 0.66))
    p.fill(base, mix(colour, '#3a1800', 0.36))
    p.fill(face, (mix(colour, '#ffffff', 0.24), mix(colour, '#7a3000', 0.05)))
    inner = p.rounded(x0 + 2, y0 + 2, x1 - 2, y1 - lip - 2, radius - 2)
    # Light along the edge.
    p.fill(np.clip(face - inner, 0, 1) * np.clip((y1 - p.ys) / (y1 - y0), 0, 1) ** 1.5, '#fffbe6', 0.75)
    gloss = p.rounded(x0 + 5, y0 + 4, x1 - 5, y0 + (y1 - lip - y0) * 0.46, radius * 0.62)
    p.fill(p.blurred(gloss, 0.6), '#ffffff', 0.17)


# ---- windows and boards ------------------------------------------------------------------------


@picture('window', 160, 160, [44, 44, 44, 48])
def window(p):
    sheet_of_paper(p, 12, 10, 148, 144, 20, sunk=9)
    frame = wood(p, 6, 4, 154, 150, 30, thick=17)
    # The joint of two boards.
    p.fill(p.inside(np.abs(p.rounded_distance(14.5, 12.5, 145.5, 141.5, 23)) - 0.5) * frame, WOOD_RIM, 0.28)
    for x in (18, 142):
        for y in (16, 138):
            p.solid(p.oval(x, y, 3.3), '#f2c14e', 1.6, 0.6, 0.8, WOOD_RIM)


@picture('window_dark', 160, 160, [44, 44, 44, 48])
def window_dark(p):
    inner = p.rounded(12, 10, 148, 144, 20)
    p.fill(inner, '#8a5a30')
    pressed_edge(p, inner, 10, 0.7, '#3a1a06')
    wood(p, 6, 4, 154, 150, 30, thick=17)


@picture('paper', 96, 96, [28, 28, 28, 30])
def paper(p):
    outline = p.rounded(5, 4, 91, 89, 18)
    p.shadow(outline, 0, 2, 2.2, 0.30)
    p.fill(p.grown(outline, 1.2), PAPER_RIM)
    p.light(sheet_of_paper(p, 5, 4, 91, 89, 18), 2.5, 0.3, '#ffffff', '#b07a3c')


@picture('paper_inner', 80, 80, [24, 24, 24, 24])
def paper_inner(p):
    """A slightly darker field sunk into paper: lists, texts."""
    mask = p.rounded(2, 2, 78, 78, 16)
    p.fill(mask, '#f3dcb0')
    pressed_edge(p, mask, 4, 0.4, '#a8743a')


@picture('panel', 112, 112, [34, 34, 34, 38])
def panel(p):
    sheet_of_paper(p, 9, 8, 103, 100, 17, sunk=6)
    wood(p, 5, 4, 107, 104, 24, thick=9)


@picture('panel_dark', 72, 72, [24, 24, 24, 24])
def panel_dark(p):
    mask = p.rounded(2, 2, 70, 70, 18)
    p.fill(mask, '#3d2210', 0.72)
    p.fill(np.clip(mask - p.rounded(3.5, 3.5, 68.5, 68.5, 16.5), 0, 1), '#ffdfa6', 0.28)


@picture('title_board', 220, 76, [64, 30, 64, 34])
def title(p):
    """The board over a window's upper edge."""
    wood(p, 6, 6, 214, 66, 22, tone='#d8964f', seed=5)
    inner = p.inside(np.abs(p.rounded_distance(13, 12, 207, 59, 16)) - 0.8)
    p.fill(inner, '#ffe7b8', 0.35)
    for x in (24, 196):
        p.solid(p.oval(x, 36, 4.2), '#f2c14e', 2, 0.6, 0.9, WOOD_RIM)


def cloth(p, colour, y0, y1, x0, x1, tail):
    dark = mix(colour, '#2a0800', 0.35)
    for side in (0, 1):
        far, near, cut = (x0, x0 + tail, x0 + tail * 0.36) if side == 0 else (x1, x1 - tail, x1 - tail * 0.36)
        end = p.polygon([(far, y0 + 9), (near, y0 + 9), (near, y1 + 9), (far, y1 + 9), (cut, (y0 + y1) / 2 + 9)], 1.2)
        p.shadow(end, 0, 2, 2, 0.3)
        p.solid(end, dark, 2, 0.3, 1.2)
        fold = p.polygon([(near, y1), (near, y1 + 9), (near + (-1 if side == 0 else 1) * 12, y1)], 0.4)
        p.fill(fold, mix(dark, '#000000', 0.35))
    front = p.rounded(x0 + tail * 0.62, y0, x1 - tail * 0.62, y1, 7)
    p.shadow(front, 0, 2, 2, 0.35)
    p.solid(front, colour, 3, 0.4, 1.4)
    for y in (y0 + 5, y1 - 5):
        p.fill(p.inside(np.abs(p.ys - y) - 0.7) * p.grown(front, -1), '#ffe9b0', 0.5)


@picture('ribbon', 220, 72, [70, 30, 70, 34])
def ribbon(p):
    cloth(p, '#d8432f', 6, 52, 4, 216, 40)


@picture('ribbon_green', 220, 72, [70, 30, 70, 34])
def ribbon_green(p):
    cloth(p, '#5fa62e', 6, 52, 4, 216, 40)


@picture('ribbon_blue', 220, 72, [70, 30, 70, 34])
def ribbon_blue(p):
    cloth(p, '#3d8fc9', 6, 52, 4, 216, 40)


# ---- buttons -----------------------------------------------------------------------------------

KEYS = {'green': '#7cc03a', 'red': '#e8553b', 'blue': '#4aa3dd', 'yellow': '#f7b92f', 'grey': '#b5aa9b', 'wood': '#cf9150'}
for _name, _colour in KEYS.items():
    picture('button_' + _name, 96, 68, [26, 24, 26, 30])(lambda p, c=_colour: key(p, c, 4, 3, 92, 61, 20))


def round_key(p, colour, size, lip=5):
    """A round button in a wooden ring."""
    c, r = size / 2, size / 2 - 5
    ring = p.oval(c, c - 1, r)
    p.shadow(ring, 0, 3, 2.6, 0.4)
    p.solid(ring, '#b9773a', 4, 0.55, 1.4, WOOD_RIM)
    p.fill(p.oval(c, c - 1, r - 5.2), WOOD_RIM)
    base, face = p.oval(c, c, r - 6.4), p.oval(c, c - 2.2, r - 6.6, r - 8)
    p.fill(base, mix(colour, '#3a1800', 0.36))
    p.fill(face, (mix(colour, '#ffffff', 0.26), colour))
    p.fill(np.clip(face - p.oval(c, c - 1.2, r - 8.2, r - 9.6), 0, 1) * np.clip((c + 4 - p.ys) / r, 0, 1), '#fffbe6', 0.85)
    p.fill(p.blurred(p.oval(c, c - r * 0.42, r * 0.5, r * 0.26), 0.8), '#ffffff', 0.20)


@picture('button_round', 80, 80)
def button_round(p):
    round_key(p, '#f9dfa6', 80)


@picture('button_round_green', 80, 80)
def button_round_green(p):
    round_key(p, KEYS['green'], 80)


@picture('button_round_blue', 80, 80)
def button_round_blue(p):
    round_key(p, KEYS['blue'], 80)


@picture('button_round_yellow', 80, 80)
def button_round_yellow(p):
    round_key(p, KEYS['yellow'], 80)


@picture('button_round_red', 80, 80)
def button_round_red(p):
    round_key(p, KEYS['red'], 80)


def cross(p, x, y, reach, width):
    return np.maximum(
        p.line([(x - reach, y - reach), (x + reach, y + reach)], width),
        p.line([(x - reach, y + reach), (x + reach, y - reach)], width),
    )


@picture('button_close', 64, 64)
def button_close(p):
    round_key(p, KEYS['red'], 64)
    mark = cross(p, 32, 29.5, 7.6, 6.4)
    p.shadow(mark, 0, 1.4, 0.8, 0.5, '#5a0c00')
    p.fill(mark, ('#ffffff', '#ffeacc'))


# ---- tabs, cells, slots ------------------------------------------------------------------------


def tab(p, active):
    if active:
        outline = p.rounded(4, 4, 92, 90, 17)
        p.fill(p.grown(outline, 1.4), WOOD_RIM)
        p.fill(outline, ('#ffffff', PAPER))
        p.light(outline, 3, 0.3, '#ffffff', '#b07a3c')
    else:
        mask = p.rounded(4, 10, 92, 90, 17)
        p.solid(mask, ('#cf9353', '#a96b34'), 4, 0.5, 1.4, WOOD_RIM)
        p.fill(mask * np.clip((p.ys - 50) / 14, 0, 1), '#4a2208', 0.35)


@picture('tab', 96, 64, [26, 26, 26, 8])
def tab_idle(p):
    tab(p, False)


@picture('tab_active', 96, 64, [26, 26, 26, 8])
def tab_active(p):
    tab(p, True)


def cell(p, top, bottom, rim, size=96, radius=18):
    outline = p.rounded(5, 4, size - 5, size - 7, radius)
    p.shadow(outline, 0, 2, 1.8, 0.28)
    p.fill(p.grown(outline, 1.5), rim)
    p.fill(outline, (top, bottom))
    p.light(outline, 3, 0.45, '#ffffff', '#9a6226')


@picture('cell', 96, 96, [28, 28, 28, 30])
def cell_plain(p):
    cell(p, '#fff8e6', '#f7e0b2', '#b98648')


@picture('cell_selected', 96, 96, [28, 28, 28, 30])
def cell_selected(p):
    outline = p.rounded(5, 4, 91, 89, 18)
    p.fill(p.blurred(p.grown(outline, 2), 2), '#fff3a0', 0.9)
    p.fill(p.grown(outline, 1.4), '#4b7a17')
    p.fill(outline, ('#a6dc56', '#7dba31'))
    inner = p.rounded(9.5, 8.5, 86.5, 84.5, 14)
    p.fill(inner, ('#fffdf2', '#f4f3c4'))
    pressed_edge(p, inner, 2, 0.3, '#5a7a20')


@picture('paper_frame', 80, 80, [26, 26, 26, 26])
def paper_frame(p):
    """Lies over a picture on a window's paper and rounds its corners."""
    inner = p.rounded(3, 3, 77, 77, 18)
    p.fill(1 - inner, PAPER)
    p.fill(p.grown(inner, 2) * (1 - inner), PAPER_RIM)


@picture('cell_gold', 96, 96, [28, 28, 28, 30])
def cell_gold(p):
    cell(p, '#ffeb9a', '#f7bf45', '#a8660e')


@picture('cell_green', 96, 96, [28, 28, 28, 30])
def cell_green(p):
    cell(p, '#eaf7c4', '#c3e184', '#6f9a2c')


@picture('cell_blue', 96, 96, [28, 28, 28, 30])
def cell_blue(p):
    cell(p, '#e2f4fd', '#b3dcf1', '#4f8fb5')


@picture('slot_empty', 88, 88, [28, 28, 28, 28])
def slot_empty(p):
    mask = p.rounded(4, 4, 84, 84, 18)
    p.fill(p.grown(mask, 1.2), '#c99b60', 0.8)
    p.fill(mask, ('#dcb67e', '#ecd0a0'))
    pressed_edge(p, mask, 6, 0.62)


@picture('slot_locked', 88, 88, [28, 28, 28, 28])
def slot_locked(p):
    mask = p.rounded(4, 4, 84, 84, 18)
    p.fill(p.grown(mask, 1.2), '#84715c', 0.9)
    p.fill(mask, ('#a8957e', '#bfae97'))
    pressed_edge(p, mask, 6, 0.55, '#3b2a18')


@picture('field', 96, 56, [24, 20, 24, 20])
def field(p):
    mask = p.rounded(3, 3, 93, 53, 15)
    p.fill(p.grown(mask, 1.3), '#a97640')
    p.fill(mask, ('#f7ead0', '#fffaf0'))
    pressed_edge(p, mask, 3.5, 0.42)


# ---- counters and bars -------------------------------------------------------------------------


@picture('counter', 112, 48, [26, 22, 26, 24])
def counter(p):
    """The background of a number, such as the player's coins."""
    body = p.rounded(4, 3, 108, 42, 20)
    p.shadow(body, 0, 2.4, 2, 0.36)
    p.solid(body, '#b9773a', 4, 0.5, 1.3, WOOD_RIM)
    hollow = p.rounded(8.5, 7, 103.5, 38, 16)
    p.fill(hollow, ('#5a3316', '#6e4220'))
    pressed_edge(p, hollow, 4, 0.8, '#1e0c02')


def bar(p, colour, h):
    mask = p.rounded(2, 2, p.width - 2, h - 2, h / 2)
    p.fill(p.grown(mask, 0.8), mix(colour, '#2a1002', 0.6))
    p.fill(mask, (mix(colour, '#ffffff', 0.25), mix(colour, '#6a2a00', 0.08)))
    p.fill(p.blurred(p.rounded(8, 4.5, p.width - 8, h * 0.42, 4), 0.5), '#ffffff', 0.38)


@picture('progress_back', 72, 30, [16, 14, 16, 14])
def progress_back(p):
    mask = p.rounded(2, 2, 70, 28, 13)
    p.fill(p.grown(mask, 1.2), WOOD_RIM)
    p.fill(mask, ('#6b4220', '#835530'))
    pressed_edge(p, mask, 4, 0.75, '#241002')


for _name, _colour in {'': '#f7b92f', '_green': '#86c93c', '_blue': '#52b0e8', '_purple': '#a878e0'}.items():
    picture('progress_fill' + _name, 60, 22, [11, 10, 11, 10])(lambda p, c=_colour: bar(p, c, 22))


@picture('slider_back', 72, 20, [11, 9, 11, 9])
def slider_back(p):
    mask = p.rounded(2, 2, 70, 18, 8)
    p.fill(p.grown(mask, 1.1), '#9b6a36')
    p.fill(mask, ('#caa06a', '#e2c190'))
    pressed_edge(p, mask, 3, 0.6)


@picture('slider_fill', 60, 16, [9, 7, 9, 7])
def slider_fill(p):
    bar(p, '#86c93c', 16)


@picture('slider_handle', 48, 48)
def slider_handle(p):
    ball = p.oval(24, 22.5, 17.5)
    p.shadow(ball, 0, 3, 2, 0.4)
    p.solid(ball, ('#ffe49a', '#f2a72a'), 5, 0.5, 1.5, '#8a4d0c')
    p.fill(p.blurred(p.oval(19, 15.5, 6.5, 4, -30), 1), '#ffffff', 0.6)


def toggle(p, on):
    track = p.rounded(4, 5, 88, 43, 19)
    colour = '#86c93c' if on else '#b9a88f'
    p.fill(p.grown(track, 1.4), mix(colour, '#2a1002', 0.6))
    p.fill(track, (mix(colour, '#3a1a00', 0.14), mix(colour, '#ffffff', 0.1)))
    pressed_edge(p, track, 4, 0.5, '#2e1a04')
    x = 66 if on else 26
    knob = p.oval(x, 23, 17.5)
    p.shadow(knob, 0, 2, 1.6, 0.4)
    p.solid(knob, ('#fffdf4', '#f3ddb4'), 4, 0.45, 1.2, '#7a5024')


@picture('toggle_on', 92, 48)
def toggle_on(p):
    toggle(p, True)


@picture('toggle_off', 92, 48)
def toggle_off(p):
    toggle(p, False)


def tick_box(p, on):
    mask = p.rounded(5, 4, 43, 42, 11)
    p.shadow(mask, 0, 1.6, 1.4, 0.25)
    p.fill(p.grown(mask, 1.5), WOOD_RIM)
    p.fill(mask, ('#f2ddb2', '#fff6e0'))
    pressed_edge(p, mask, 3, 0.45)
    if on:
        tick(p, 24, 24, 0.6)


def tick(p, x, y, size):
    mark = p.line([(x - 14 * size, y + 1 * size), (x - 4 * size, y + 11 * size), (x + 15 * size, y - 12 * size)], 8.5 * size)
    p.solid(mark, ('#a2e04c', '#5da51e'), 2.5, 0.5, 1.7, '#2f5e0c')


@picture('check_box', 48, 48)
def check_box(p):
    tick_box(p, False)


@picture('check_box_on', 48, 48)
def check_box_on(p):
    tick_box(p, True)


@picture('check', 48, 48)
def check(p):
    tick(p, 24, 24, 1.0)
    p.rimmed(0, drop=1.5)


# ---- tooltips, marks, arrows -------------------------------------------------------------------


@picture('tooltip', 88, 88, [28, 28, 28, 32])
def tooltip(p):
    mask = p.rounded(5, 4, 83, 80, 18)
    p.shadow(mask, 0, 2.5, 2.6, 0.4)
    p.fill(p.grown(mask, 2), '#8d5a2a')
    sheet_of_paper(p, 5, 4, 83, 80, 18)
    p.light(mask, 2.5, 0.3, '#ffffff', '#b07a3c')


@picture('badge', 40, 40, [17, 17, 17, 19])
def badge(p):
    mask = p.oval(20, 18.5, 14.5)
    p.shadow(mask, 0, 2, 1.6, 0.4)
    p.fill(p.grown(mask, 2.4), '#fff6e0')
    p.solid(mask, ('#ff7a58', '#d9301c'), 3, 0.4, 0)
    p.fill(p.blurred(p.oval(16, 12.5, 6, 3, -25), 0.8), '#ffffff', 0.4)


@picture('badge_new', 40, 40)
def badge_new(p):
    badge(p)
    mark = np.maximum(p.rounded(17.8, 9.5, 22.2, 20.5, 2.2), p.oval(20, 25, 2.5))
    p.fill(mark, '#ffffff')


@picture('lock', 64, 64)
def lock(p):
    bow = p.line([(21, 30), (21, 22), (24, 14.5), (32, 11), (40, 14.5), (43, 22), (43, 30)], 6.5)
    p.solid(bow, ('#e8edf2', '#9aa6b3'), 2.4, 0.5, 1.6, '#46505c')
    body = p.rounded(13, 27, 51, 56, 8)
    p.shadow(body, 0, 2, 1.6, 0.35)
    p.solid(body, ('#ffd766', '#e5981f'), 3.5, 0.5, 1.7, '#7a430a')
    hole = np.maximum(p.oval(32, 39, 4.4), p.polygon([(30, 40), (34, 40), (35.5, 49), (28.5, 49)], 0.8))
    p.fill(hole, '#6a3606')


def arrow(p, turn):
    points = [(14, 24), (30, 8), (30, 17.5), (42, 17.5), (42, 30.5), (30, 30.5), (30, 40)]
    c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn))
    mask = p.polygon([(24 + (x - 28) * c - (y - 24) * s, 24 + (x - 28) * s + (y - 24) * c) for x, y in points], 2)
    p.shadow(mask, 0, 2, 1.6, 0.35)
    p.solid(mask, ('#ffe08a', '#f0a028'), 3, 0.5, 1.8, '#7a430a')


for _name, _turn in {'left': 0, 'up': 90, 'right': 180, 'down': 270}.items():
    picture('arrow_' + _name, 48, 48)(lambda p, t=_turn: arrow(p, t))


# ---- effects -----------------------------------------------------------------------------------


@picture('shadow', 96, 96, [40, 40, 40, 40])
def drop_shadow(p):
    p.fill(np.clip(p.blurred(p.rounded(18, 18, 78, 78, 16), 7), 0, 1), '#2a1204', 0.5)


@picture('shade', 8, 8, [2, 2, 2, 2])
def shade(p):
    p.fill(np.ones_like(p.alpha), '#20120a', 0.55)


def ring(p, colour, alpha, inner, outer):
    c = p.width / 2
    mask = p.oval(c, c, outer) * (1 - p.oval(c, c, inner))
    p.fill(mask, colour, alpha)
    return mask


@picture('ring_back', 96, 96)
def ring_back(p):
    ring(p, '#3d2210', 0.85, 29, 44)
    pressed = ring(p, '#6b4220', 1.0, 31, 42)
    pressed_edge(p, pressed, 2, 0.5, '#1e0c02')


@picture('ring_fill', 96, 96)
def ring_fill(p):
    mask = ring(p, '#86c93c', 1.0, 32, 41)
    p.light(mask, 3, 0.5)


@picture('glow', 160, 160)
def glow(p):
    p.fill(np.clip(1 - np.hypot(p.xs - 80, p.ys - 80) / 79, 0, 1) ** 2, '#fff3b0', 0.95)


@picture('rays', 256, 256)
def rays(p):
    """Turns slowly behind a reward."""
    dx, dy = p.xs - 128, p.ys - 128
    reach, around = np.hypot(dx, dy) / 127, np.arctan2(dy, dx)
    beams = np.clip(np.cos(around * 12) * 2.2 + 0.5, 0, 1)
    p.fill(beams * np.clip(1 - reach, 0, 1) ** 0.9 * np.clip(reach * 5, 0, 1), '#fff2b4', 0.8)


def star_points(x, y, outer, inner, turn=-90, tips=5):
    return [
        (
            x + (outer if i % 2 == 0 else inner) * np.cos(np.radians(turn + i * 180 / tips)),
            y + (outer if i % 2 == 0 else inner) * np.sin(np.radians(turn + i * 180 / tips)),
        )
        for i in range(tips * 2)
    ]


def big_star(p, top, bottom, rim):
    k = p.width / 64
    mask = p.polygon(star_points(32 * k, 33 * k, 27 * k, 13.5 * k), 2.6 * k)
    p.shadow(mask, 0, 2 * k, 1.8 * k, 0.35)
    p.solid(mask, (top, bottom), 5 * k, 0.55, 2 * k, rim)


@picture('star', 64, 64)
def star(p):
    big_star(p, '#ffe570', '#f6a81c', '#8a4a08')


@picture('star_large', 224, 224)
def star_large(p):
    """For where a star is larger than an icon: above a new level, and to rate the game."""
    star(p)


@picture('star_empty', 64, 64)
def star_empty(p):
    big_star(p, '#c9b08a', '#b0946a', '#6b4a24')


@picture('spark', 32, 32)
def spark(p):
    dx, dy = np.abs(p.xs - 16) / 15, np.abs(p.ys - 16) / 15
    p.fill(np.clip(1 - (np.sqrt(dx) + np.sqrt(dy)), 0, 1) ** 0.7, '#fffbe0')
    p.fill(np.clip(1 - np.hypot(dx, dy) * 1.6, 0, 1) ** 2, '#fff2a8', 0.8)


@picture('divider', 96, 10, [30, 4, 30, 4])
def divider(p):
    p.fill(p.inside(np.abs(p.ys - 4.5) - 0.9) * np.clip(np.minimum(p.xs, 96 - p.xs) / 26, 0, 1), '#b98648', 0.75)
    p.fill(p.inside(np.abs(p.ys - 6.4) - 0.7) * np.clip(np.minimum(p.xs, 96 - p.xs) / 26, 0, 1), '#ffffff', 0.6)


@picture('price_tag', 88, 40, [20, 18, 20, 20])
def price_tag(p):
    mask = p.rounded(3, 2, 85, 35, 13)
    p.shadow(mask, 0, 1.8, 1.5, 0.3)
    p.solid(mask, ('#8a5a30', '#73461f'), 2.5, 0.35, 1.2, '#3a1c08')


@picture('bubble', 96, 100, [34, 32, 34, 40])
def bubble(p):
    """Speech bubble; its tail is the picture bubble_tail."""
    mask = p.rounded(5, 4, 91, 90, 26)
    p.shadow(mask, 0, 2.5, 2.4, 0.35)
    p.fill(p.grown(mask, 2), '#6b4020')
    p.fill(mask, ('#ffffff', '#fdf3de'))


@picture('bubble_tail', 34, 30)
def bubble_tail(p):
    outline = p.polygon([(2, -3), (32, -3), (8, 27)], 1.6)
    p.fill(outline, '#6b4020')
    p.fill(p.polygon([(5.5, -3), (28, -3), (10.5, 22)], 1.2), '#fdf3de')


def stall(p, bright, deep, rim):
    """An awning: cloth in stripes, with scallops below."""
    stripe, top, edge = 42, 3, 34
    widths = range(4, 970, stripe)
    cloth = p.rounded(4, top, 970, edge, 6)
    for x in widths:
        cloth = np.maximum(cloth, p.oval(x + 21, edge - 2, 21, 18) * (p.ys > edge - 6))
    p.shadow(cloth, 0, 4, 3, 0.35)
    p.fill(p.grown(cloth, 1.3), rim)
    p.fill(cloth, ('#ffffff', '#f3ead6'))
    for x in widths[::2]:
        inside = (p.xs >= x) & (p.xs < x + stripe)
        p.fill(cloth * inside, (bright, deep))
    shade = mix(rim, '#000000', 0.4)
    for x in widths:  # each width of cloth is bent a little
        p.fill(cloth * np.clip(1 - np.abs(p.xs - x) / 5, 0, 1), shade, 0.16)
    p.fill(cloth * np.clip(1 - (p.ys - top) / 9, 0, 1), '#ffffff', 0.45)
    p.fill(cloth * np.clip(1 - np.abs(p.ys - edge + 3) / 2.5, 0, 1), shade, 0.25)


@picture('awning', 974, 62)
def awning(p):
    stall(p, '#7cc84a', '#4f9c2e', '#2e5b22')


@picture('awning_red', 974, 62)
def awning_red(p):
    stall(p, '#f0624a', '#c9341f', '#6e1a10')


@picture('sale_back', 836, 440)
def sale_back(p):
    """Behind the goods of an offer: evening gold, with beams from where they lie."""
    mask = p.rounded(2, 2, 834, 438, 24)
    dx, dy = (p.xs - 418) / 418, (p.ys - 270) / 300
    reach, around = np.hypot(dx, dy), np.arctan2(dy * 300, dx * 418)
    near = np.clip(1 - reach / 1.25, 0, 1)[..., None]
    p.fill(mask, rgb('#ffd96b') * near + rgb('#ee8a2c') * (1 - near))
    p.fill(mask * np.clip(np.cos(around * 14) * 3 + 0.5, 0, 1) * np.clip(1.15 - reach, 0, 1), '#fff0ae', 0.4)
    dice = np.random.default_rng(5)
    for x, y, size in zip(dice.uniform(30, 806, 34), dice.uniform(70, 418, 34), dice.uniform(4, 11, 34)):
        a, b = np.abs(p.xs - x) / size, np.abs(p.ys - y) / size
        p.fill(mask * np.clip(1 - (np.sqrt(a) + np.sqrt(b)), 0, 1) ** 0.7, '#fffbe0', 0.9)
    pressed_edge(p, mask, 7, 0.6, '#8a3c0a')


def main(names):
    for name in names or PICTURES:
        paint, width, height, border, data = PICTURES[name]
        p = Picture(width, height)
        paint(p)
        if border:
            data = {'border': border, **data}
        p.save('ui/' + name, **data)


if __name__ == '__main__':
    main(sys.argv[1:])
