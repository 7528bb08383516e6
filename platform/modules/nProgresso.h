#pragma once
#include <QString>
#include <functional>
#include <memory>

class TnClientDataSet;

/// How far a long piece of work has come. It counts also where nothing is shown; with windows, a bar stands over the
/// active form. It ends when the object goes.
///     auto progresso = CriarProgresso();
///     progresso->ConfigurarProgressoTotal(cds, "Gerando recibos...");
///     for (…) progresso->IncProgressoTotal();
class TnFraProgresso {
public:
    virtual ~TnFraProgresso() = default;

    void MostrarSimples()
    {
        multiplo = false;
        Atualizar();
    }
    /// A second bar for the parts of each step.
    void MostrarMultiplo()
    {
        multiplo = true;
        Atualizar();
    }
    void MostrarTexto(const QString &texto)
    {
        TextoTotal = texto;
        Atualizar();
    }
    void SetTextoTotal(const QString &texto) { MostrarTexto(texto); }
    /// There is no known end.
    void SetEhCircular(bool sim)
    {
        circular = sim;
        Atualizar();
    }
    /// 2 shows it, 0 hides it.
    void SetProgressoVisivel(int modo)
    {
        visivel = modo != 0;
        Atualizar();
    }

    void ConfigurarProgressoTotal(int minimo, int maximo, const QString &texto = {});
    void ConfigurarProgressoTotal(const TnClientDataSet &dados, const QString &texto = {});
    void IncProgressoTotal(int passo = 1) { IncProgressoTotal({}, passo); }
    void IncProgressoTotal(const QString &texto, int passo = 1);
    void ConfigurarProgressoParcial(int minimo, int maximo, const QString &texto = {});
    void ConfigurarProgressoParcial(const TnClientDataSet &dados, const QString &texto = {});
    void IncProgressoParcial(int passo = 1) { IncProgressoParcial({}, passo); }
    void IncProgressoParcial(const QString &texto, int passo = 1);
    void LimparProgressoParcial() { ConfigurarProgressoParcial(0, 0); }

    /// Offers a way to stop. Then the next step raises a silent abort, so that the work ends where it stands.
    void ConfigurarBtnCancel(bool sim)
    {
        podeCancelar = sim;
        Atualizar();
    }
    /// What the person's click does. The handler may ask first, and answers whether to stop.
    void Cancelar() { cancelado = !OnCancelar || OnCancelar(); }
    std::function<bool()> OnCancelar;
    bool Cancelado() const { return cancelado; }
    /// Another piece of work begins: nobody has asked to stop it yet.
    void Recomecar()
    {
        cancelado = false;
        visivel = true;
    }

    QString TextoTotal, TextoParcial;
    int Total = 0, Posicao = 0, TotalParcial = 0, PosicaoParcial = 0;

protected:
    /// Shows the present state and lets the person's clicks through.
    virtual void Atualizar() {}
    bool multiplo = false, circular = false, visivel = true, podeCancelar = false;

private:
    void Avancar();
    bool cancelado = false;
};

std::unique_ptr<TnFraProgresso> CriarProgresso();
/// The windows say here how progress is shown.
void SetFabricaProgresso(std::unique_ptr<TnFraProgresso> (*fabrica)());
