import sys

import assetimport

importer = assetimport.AssetImport('zupython')
importer.set_reader(read)
sys.meta_path.append(importer)

import village

village.build(scene)
