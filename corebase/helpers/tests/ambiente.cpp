// The tests of this program have settings of their own.
#include <QTemporaryDir>

namespace {

struct TnAmbiente {
    TnAmbiente()
    {
        for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            qputenv(pasta, pastas.path().toUtf8());
    }
    QTemporaryDir pastas;
} const ambiente;

}
