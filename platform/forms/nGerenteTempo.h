#pragma once
#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <functional>
#include <optional>

class QLabel;
class TnDM;

/// Measures how long the program is used, by company and activity. It counts while one of its windows is in front and
/// somebody is there to take the time (SetOnGravarTempo).
class TnGerenteTempo : public QObject {
public:
    TnGerenteTempo();
    ~TnGerenteTempo() override;

    struct TnTempoUso {
        int64_t Empresa, Atividade;
        int64_t Milissegundos = 0; ///< whoever has stored them takes them off
    };
    int GetTempoCount() const { return int(tempos.size()); }
    TnTempoUso &GetTempos(int posicao) { return tempos.at(size_t(posicao)); }

    int64_t Intervalo = 600'000; ///< milliseconds after which the time is handed over
    void SetTempoOcioso(int64_t milissegundos) { tempoOcioso = milissegundos; }
    int64_t TempoOcioso() const { return tempoOcioso; } ///< 0: nobody is ever idle
    void SetOnGravarTempo(std::function<void(TnGerenteTempo &)> gravar);
    /// Changes the activity that a module has by itself where one is assigned to it.
    std::function<void(const TnDM &, int64_t &atividade)> OnPegarAtividade;

    enum TnModo {
        Automatico, ///< it pauses after the idle time
        PararContagem,
        ContaSempre,
        ContaSempreConfigurado, ///< … for the company and activity of the moment when this is chosen
    };
    TnModo Modo() const { return modo; }
    void SetModo(TnModo novo);
    /// Shows the stopwatch in the status bar, or takes it away.
    void Mostrartempodeusoatual();

    /// So much time has passed; its own timer says so every second.
    void Passar(int64_t milissegundos, bool naFrente);
    void Entregar();

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override;

private:
    TnTempoUso EmUso() const;
    void Tique();
    void MostrarCronometro();

    std::vector<TnTempoUso> tempos;
    std::function<void(TnGerenteTempo &)> aoGravar;
    TnModo modo = Automatico;
    std::optional<TnTempoUso> fixado;
    int64_t tempoOcioso = 300'000, semUso = 0, semEntrega = 0, total = 0;
    bool entregando = false;
    QTimer relogio;
    QElapsedTimer desdeOTique;
    QPointer<QLabel> cronometro;
};

/// That of the connection: it is made at the first call, and ends with it.
TnGerenteTempo &GerenteTempo();
