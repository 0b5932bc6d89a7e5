from pelio2d import Rect, Sprite


def hang(street, number):
    lantern = Sprite.create('pictures/lantern.png')
    lantern.setAnchorPoint((0.5, 1))
    lantern.setPosition(283 + 200 * number, 500)
    lantern.setScale(2)
    lantern.setRotation(15 * (number - 2))
    street.addChild(lantern)

    # A reflection: the lower half of the picture alone.
    half = Sprite.create('pictures/lantern.png', Rect(0, 32, 48, 32))
    half.setPosition((283 + 200 * number, 200))
    half.setScale(2, -1)
    street.addChild(half, -1)
