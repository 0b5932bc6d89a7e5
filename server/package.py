"""Points a book's package at a running server."""
import os
import shutil

ADDRESSES = "zuother/addresses.plist"
SAMPLE_PORTS = {"https": 8443, "http": 8080}


def point_at(server, source, package):
    """Gives the package the addresses of the source package with the server's ports, and the server's certificates."""
    with open(os.path.join(source, ADDRESSES), encoding="utf-8") as file:
        addresses = file.read()
    for scheme, port in SAMPLE_PORTS.items():
        addresses = addresses.replace(f"127.0.0.1:{port}", f"127.0.0.1:{server.ports[scheme]}")
    with open(vacated(package, ADDRESSES), "w", encoding="utf-8") as file:
        file.write(addresses)
    for name in ("client.pem", "cacert.pem"):
        shutil.copy(os.path.join(server.certificates, name), vacated(package, name))


def vacated(package, name):
    """Writing through a symbolic link would change the package that it leads to."""
    path = os.path.join(package, name)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    if os.path.lexists(path):
        os.remove(path)
    return path


def link_package(source, package):
    """Fills a folder with symbolic links to the files of a package."""
    shutil.copytree(os.path.abspath(source), package, copy_function=os.symlink, dirs_exist_ok=True)
