"""Runs once, when the book starts. Other scripts are imported from this folder."""
import sys

import kavo
from assetimport import AssetImport

importer = AssetImport('zupython')
importer.set_reader(kavo.getAsset)
sys.meta_path.append(importer)

kavo.registerMuteManager()
