#pragma once
#include "nAutomatizador_U.h"
#include <memory>

namespace nAutomatizador_U {

/// Gives an engine the variables and notifications of a process or of a driven program. One wraps another, and the outer one has
/// the last word; the chain must outlive the run.
///     TnAutoConfiguradorProcesso(std::make_unique<TnAutoConfiguradorRFB>(), processo)
class TnAutoConfigurador {
public:
    virtual ~TnAutoConfigurador() = default;
    virtual void Configurar(TnAutomatizadorGenerico &robo) = 0;
};

class TnAutoConfiguradorBase : public TnAutoConfigurador {
public:
    void Configurar(TnAutomatizadorGenerico &) override {}
};

class TnAutoConfiguradorDecorator : public TnAutoConfigurador {
public:
    explicit TnAutoConfiguradorDecorator(std::unique_ptr<TnAutoConfigurador> interno = std::make_unique<TnAutoConfiguradorBase>())
        : interno(std::move(interno))
    {}
    void Configurar(TnAutomatizadorGenerico &robo) override { interno->Configurar(robo); }

private:
    std::unique_ptr<TnAutoConfigurador> interno;
};

/// The process's parameters as variables; "SUCESSO" (with the receipt's file) and "ERRO" go to its messages.
class TnAutoConfiguradorProcesso : public TnAutoConfiguradorDecorator {
public:
    TnAutoConfiguradorProcesso(std::unique_ptr<TnAutoConfigurador> interno, TnDMPowerParam &processo)
        : TnAutoConfiguradorDecorator(std::move(interno)), processo(processo)
    {}
    void Configurar(TnAutomatizadorGenerico &robo) override;
    void ApresentarMsgRobo();
    static void CriarAtributoUsuarioPavu(const QString &recibo);

private:
    void Sucesso(const QString &recibo);
    TnDMPowerParam &processo;
};

/// For the federal revenue's transmission program: "SELECIONAR" and "EXCLUIR_ESCRITURACAO", with a row's texts joined by "|".
class TnAutoConfiguradorRFB : public TnAutoConfiguradorDecorator {
public:
    using TnAutoConfiguradorDecorator::TnAutoConfiguradorDecorator;
    void Configurar(TnAutomatizadorGenerico &robo) override;

    /// Walks down the list to the row that has all the texts. Raises EnItemNaoExistente.
    static void SelecionarItemLista(const QStringList &itens);
    static void ExcluirEscrituracao(const QStringList &itens);
    /// The clipboard has all of them.
    static bool Achou(const QStringList &itens);
    static void ConfirmarMensagens(const QStringList &titulos);
    /// "03/2021" as its lists write it: "Mar 01 00:00:00 GMT 2021".
    static QString TraduzirData(const QString &data);
    static QString TraduzirMes(const QString &mes);
};

/// For the program of the health-services declaration.
class TnAutoConfiguradorDMED : public TnAutoConfiguradorDecorator {
public:
    using TnAutoConfiguradorDecorator::TnAutoConfiguradorDecorator;
    void Configurar(TnAutomatizadorGenerico &robo) override;

    /// Closes the list either way.
    static void TentarExcluirDeclaracao(const QStringList &itens);
    /// "log-file :found|:missing text"; the file lies beside the variable "NomeExecutavelDMED".
    static void ExecutarRotinaSeTemTextoLog(TnAutomatizadorGenerico &robo, const QString &pedido);
};

}
