/*
 * Stands in for a screen: input goes to WebKit as events of its backend, and finished pictures
 * come back through shared memory. Each picture is copied, its buffer released, and the copy
 * written to the memory file as soon as the book is not reading there. pictureTaken() closes the
 * circle: it frees the file, lets WebKit draw on and publishes a picture that was waiting.
 */
#include "platform/browser/program/Surface.h"

#include <glib.h>
#include <unistd.h>
#include <wayland-server.h>
#include <wpe/unstable/fdo-shm.h>

namespace pelio2d::browser {

namespace {

/// Bytes B, G, R, A become R, G, B, A.
uint32_t swapRedAndBlue(uint32_t pixel)
{
    // Alpha and green stay, the outer two change places: 0x11223344 becomes 0x11443322.
    return (pixel & 0xff00ff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
}

} // namespace

bool Surface::loadBackend()
{
    // The order counts: the shared-memory set-up needs the library that the loader has opened.
    return wpe_loader_init("libWPEBackend-fdo-1.0.so.1") && wpe_fdo_initialize_shm();
}

Surface::Surface(Connection& book) : _book(book)
{
    // Static, because the backend goes on using the table after this constructor. The surface
    // itself comes in as the first argument.
    static wpe_view_backend_exportable_fdo_client client{};
    client.export_shm_buffer = [](void* self, wpe_fdo_shm_exported_buffer* buffer) {
        static_cast<Surface*>(self)->copyPicture(buffer);
        static_cast<Surface*>(self)->publishPicture();
    };
    _exportable = wpe_view_backend_exportable_fdo_create(&client, this, 1, 1);
}

void Surface::resize(int width, int height, float scale)
{
    wpe_view_backend_dispatch_set_size(backend(), width, height);
    wpe_view_backend_dispatch_set_device_scale_factor(backend(), scale);
}

void Surface::setVisible(bool visible)
{
    // A hidden page stays focused and in its window; only the visible state goes.
    wpe_view_backend_add_activity_state(backend(), wpe_view_activity_state_focused | wpe_view_activity_state_in_window);
    if (visible)
        wpe_view_backend_add_activity_state(backend(), wpe_view_activity_state_visible);
    else
        wpe_view_backend_remove_activity_state(backend(), wpe_view_activity_state_visible);
}

void Surface::touch(TouchStep step, int x, int y)
{
    const auto type = step == TouchStep::Down   ? wpe_input_touch_event_type_down
                      : step == TouchStep::Move ? wpe_input_touch_event_type_motion
                                                : wpe_input_touch_event_type_up;
    const auto milliseconds = uint32_t(g_get_monotonic_time() / 1000);
    // The event only points to this finger, which has to live until the dispatch returns. The id
    // is 0 throughout, as there is one finger.
    const wpe_input_touch_event_raw finger{type, milliseconds, 0, x, y};
    wpe_input_touch_event event{&finger, 1, type, 0, milliseconds, 0};
    wpe_view_backend_dispatch_touch_event(backend(), &event);
}

void Surface::scroll(int x, int y, int distance)
{
    wpe_input_axis_2d_event event{};
    // The 2d bit tells WebKit that the base is part of a larger event with two axes.
    event.base.type =
        wpe_input_axis_event_type(wpe_input_axis_event_type_mask_2d | wpe_input_axis_event_type_motion_smooth);
    event.base.time = uint32_t(g_get_monotonic_time() / 1000);
    event.base.x = x;
    event.base.y = y;
    event.y_axis = -distance;
    wpe_view_backend_dispatch_axis_event(backend(), &event.base);
}

void Surface::pictureTaken()
{
    // Must come before publishPicture(), which would otherwise return at once and leave a waiting
    // picture unsent.
    _bookIsReading = false;
    wpe_view_backend_exportable_fdo_dispatch_frame_complete(_exportable);
    publishPicture();
}

void Surface::copyPicture(wpe_fdo_shm_exported_buffer* buffer)
{
    wl_shm_buffer* shared = wpe_fdo_shm_exported_buffer_get_shm_buffer(buffer);
    _width = wl_shm_buffer_get_width(shared);
    _height = wl_shm_buffer_get_height(shared);
    _pixels.resize(size_t(_width) * _height);

    wl_shm_buffer_begin_access(shared);
    const auto* source = static_cast<const uint32_t*>(wl_shm_buffer_get_data(shared));
    // Rows may be padded: with 100 pixels in a stride of 448 bytes, row 2 starts at pixel 224 of
    // the source and 200 of the copy.
    const size_t width = _width, stride = wl_shm_buffer_get_stride(shared) / sizeof *source;
    for (size_t row = 0; row < size_t(_height); ++row)
        for (size_t column = 0; column < width; ++column)
            _pixels[row * width + column] = swapRedAndBlue(source[row * stride + column]);
    wl_shm_buffer_end_access(shared);
    wpe_view_backend_exportable_fdo_dispatch_release_shm_exported_buffer(_exportable, buffer);
}

void Surface::publishPicture()
{
    if (_bookIsReading || _pixels.empty())
        return;
    const auto size = ssize_t(_pixels.size() * sizeof _pixels[0]);
    // The message follows the write, so the book finds the whole picture. A short write counts as
    // a failure.
    if (pwrite(pictureDescriptor, _pixels.data(), size, 0) == size)
        _book.send({Kind::Picture, {_width, _height}});
    else
        _book.send({Kind::Failure, {}, "there is no memory for its picture"});
    _pixels.clear();
    _bookIsReading = true;
}

} // namespace pelio2d::browser
