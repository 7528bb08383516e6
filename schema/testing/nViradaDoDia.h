#pragma once
#include <QByteArray>
#include <ctime>

/// Midnight passes: it is the next day here and in the database, which runs in this program.
class TnViradaDoDia {
public:
    TnViradaDoDia() : antes(qgetenv("TZ")), tinha(qEnvironmentVariableIsSet("TZ")) { Mudar("OESTE+12"); }
    ~TnViradaDoDia()
    {
        tinha ? qputenv("TZ", antes) : qunsetenv("TZ");
        tzset();
    }
    TnViradaDoDia(const TnViradaDoDia &) = delete;
    void Virar() { Mudar("LESTE-12"); }

private:
    static void Mudar(const QByteArray &zona)
    {
        qputenv("TZ", zona);
        tzset();
    }
    const QByteArray antes;
    const bool tinha;
};
