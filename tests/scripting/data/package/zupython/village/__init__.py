from lanterns import hang
from pelio2d import Layer, ParticleSystem


def build(scene):
    """A row of lanterns on a swinging rope, with sparks above the middle one."""
    street = Layer.create()
    scene.addChild(street)
    for number in range(5):
        hang(street, number)

    sparks = ParticleSystem.create('sparks.json')
    sparks.setPosition((683, 420))
    for _ in range(60):
        sparks.update(1 / 60.)
    street.addChild(sparks, 1)
