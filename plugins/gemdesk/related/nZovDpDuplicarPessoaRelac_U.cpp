#include "nDMPowerParam.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nZovDpDuplicarPessoaRelac_U {

/// Gives other branches the suppliers and clients that are related to one.
class TnZovDpDuplicarPessoaRelac : public TnDMPowerParam {
public:
    TnZovDpDuplicarPessoaRelac() { MsgTreeExibir = true; }
    void Executar() override;

private:
    QString Filtro(const QString &coluna, const QString &parametro) const { return FiltroInclusion(coluna, Param(parametro).AsString()); }
    QString GetFiltroEmpresaOrigem() const { return Filtro("CODIGOEMPRESA", "pCodigoEmpresaOrigem"); }
    QString GetFiltroFilialOrigem() const { return Filtro("CODIGOESTAB", "pCodigoFilialOrigem"); }
    QString GetFiltroEmpresaDestino() const { return Filtro("CODIGOEMPRESA", "pCodigoEmpresaDestino"); }
    QString GetFiltroFilialDestino() const { return Filtro("CODIGOESTAB", "pCodigoFilialDestino"); }
    QString GetFiltroPessoa() const { return Filtro("CODIGOPESSOA", "pCodigoPessoa"); }
    void GravarDestino(const TnClientDataSet &relacao, TnClientDataSet &destinos);
    void Contar(const QString &texto, bool copiada);

    QString FMsg; ///< what happened last
};

static const QString Duplicados = "Registros Duplicados para Configuração PESSOARELACIONADA ";

void TnZovDpDuplicarPessoaRelac::Executar()
{
    TnDMPowerParam::Executar();
    FMsg.clear();
    const auto origem = ExecutarSQL("select CODIGOPESSOA, DATAINICIAL, DATAFINAL from PESSOARELACIONADA where 1 = 1"
                                    + GetFiltroEmpresaOrigem() + GetFiltroFilialOrigem() + GetFiltroPessoa() + " order by 1, 2");
    const auto destinos = ExecutarSQL("select CODIGOEMPRESA, CODIGOESTAB from ESTAB where 1 = 1" + GetFiltroEmpresaDestino()
                                      + GetFiltroFilialDestino() + " order by 1, 2");
    Progresso().MostrarMultiplo();
    Progresso().ConfigurarProgressoTotal(*origem, "Carregando Configuração de Origem...");
    if (destinos->IsEmpty())
        MsgTree(ntMsgInformacao, "Não existe Configuração no Gerenciador de Empresas para a Empresa e Filial Selecionada");
    for (; !origem->Eof(); origem->Next()) {
        GravarDestino(*origem, *destinos);
        Progresso().IncProgressoTotal();
    }
    if (!FMsg.isEmpty())
        MsgTree(ntMsgConfirmacao, FMsg).Add(ntMsgInformacao, Duplicados);
}

void TnZovDpDuplicarPessoaRelac::Contar(const QString &texto, bool copiada)
{
    FMsg = copiada ? Duplicados : " Registro Ignorado";
    MsgTree(ntMsgConfirmacao, texto).Add(ntMsgInformacao, FMsg);
}

void TnZovDpDuplicarPessoaRelac::GravarDestino(const TnClientDataSet &relacao, TnClientDataSet &destinos)
{
    Progresso().ConfigurarProgressoParcial(destinos, "Duplicando Configuração PESSOARELACIONADA...");
    // Told only when they are written: an error takes back the relation's other copies too.
    std::vector<std::pair<QString, bool>> feitos;
    TnTransacao transacao;
    for (destinos.First(); !destinos.Eof(); destinos.Next()) {
        VariantList valores{destinos["CODIGOEMPRESA"].AsInteger(), destinos["CODIGOESTAB"].AsInteger(), relacao["CODIGOPESSOA"].AsInteger(),
                            relacao["DATAINICIAL"].AsDateTime()};
        const QString onde = Format(" Empresa Destino: %s ,Filial Destino: %d ,Pessoa Destino: %d",
                                    {FormatFloat("0000", valores[0].AsFloat()), valores[1], valores[2]});
        const bool nova = !PegarTemRegistro("PESSOARELACIONADA",
                                            "CODIGOEMPRESA = :E and CODIGOESTAB = :F and CODIGOPESSOA = :P and DATAINICIAL = :D", valores);
        valores.push_back(relacao["DATAFINAL"].AsVariant());
        try {
            if (nova)
                InsertRegistro("PESSOARELACIONADA", "CODIGOEMPRESA, CODIGOESTAB, CODIGOPESSOA, DATAINICIAL, DATAFINAL", valores);
        } catch (const EDatabaseError &) {
            Contar("Erro ao gravar Configuração para" + onde, false);
            throw Exception("Erro ao gravar Configuração para" + onde);
        }
        feitos.emplace_back(nova ? onde : "Já existe Configuração para " + onde, nova);
        Progresso().IncProgressoParcial();
    }
    transacao.Commit();
    for (const auto &[texto, copiada] : feitos)
        Contar(texto, copiada);
}

N_CLASSE(TnZovDpDuplicarPessoaRelac);

}
