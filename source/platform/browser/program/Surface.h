#pragma once

#include "platform/browser/Connection.h"

#include <vector>
#include <wpe/fdo.h>

namespace pelio2d::browser {

/// The screen that WebKit draws on and takes touches from. Pictures go to the book through the memory file, and the
/// page draws its next one only when the book has taken the last: the book's frames pace the page.
class Surface {
public:
    /// Once, before the first surface.
    [[nodiscard]] static bool loadBackend();

    explicit Surface(Connection& book);
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    wpe_view_backend* backend() const { return wpe_view_backend_exportable_fdo_get_view_backend(_exportable); }

    void resize(int width, int height, float scale);
    void setVisible(bool visible);
    void touch(TouchStep step, int x, int y);
    void scroll(int x, int y, int distance);
    void pictureTaken();

private:
    void copyPicture(wpe_fdo_shm_exported_buffer* buffer);
    void publishPicture();

    Connection& _book;
    wpe_view_backend_exportable_fdo* _exportable;
    /// The picture that is not published yet; empty when there is none.
    std::vector<uint32_t> _pixels;
    int _width = 0, _height = 0;
    bool _bookIsReading = false;
};

} // namespace pelio2d::browser
