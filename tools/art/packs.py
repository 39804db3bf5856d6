#!/usr/bin/python3
"""The bank's packs, `sprites/custom/pack_*`: the money, and in front of it the other contents of the pack in `bankDatas.json`.

tools/art/packs.py     all of them; run it after changing the table or the picture of a product
"""
import json
from draw import CONTENT, Image, os, save

MONEY = (92, 72, 128)  # the middle and the longer side
PLACES = {2: ((178, 66, 96), (106, 132, 88)), 3: ((178, 58, 94), (58, 132, 84), (152, 132, 86))}


def lay(page, good, x, y, size):
    image = Image.open(os.path.join(CONTENT, 'sprites', 'icons', good + '.png')).convert('RGBA')
    image = image.crop(image.getbbox())
    scale = size / max(image.size)
    image = image.resize((round(image.width * scale), round(image.height * scale)), Image.LANCZOS)
    page.alpha_composite(image, (x - image.width // 2, y - image.height // 2))


with open(os.path.join(CONTENT, 'config', 'bankDatas.json')) as file:
    packs = [row for row in json.load(file) if row['id'].startswith('pack_')]
for pack in packs:
    goods = [reward['type'] for reward in pack['products'][0]['rewards']]
    page = Image.new('RGBA', (240, 180))
    lay(page, pack['type'], *MONEY)
    for good, place in zip(goods, PLACES[len(goods)], strict=True):
        lay(page, good, *place)
    save(page, 'custom/' + pack['id'])
