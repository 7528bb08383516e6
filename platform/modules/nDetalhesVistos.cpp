#include "nDetalhesVistos.h"
#include "nDMClientDataSet.h"
#include "nEscritaPropria.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace {

/// A statement compares neither long values nor enciphered ones.
bool MesmaLinha(const TnClientDataSet &vista, const TnClientDataSet &agora, const QString &tabela)
{
    for (int i = 0; i < agora.FieldCount(); ++i) {
        const TField &campo = agora.Fields(i), *mostrado = vista.FindField(campo.FieldName);
        if (campo.Tabela == tabela && campo.DataType < ftMemo && mostrado && !mostrado->Calculado && !mostrado->Definicao.Criptografar
            && !(mostrado->AsVariant() == campo.AsVariant()))
            return false;
    }
    return true;
}

/// What this program itself has written behind the form is no news to its user.
bool DeColega(const TnClientDataSet &linha, const QString &tabela)
{
    TFieldsWhere onde;
    for (const QString &nome : nDMConexao.PegarChavePrimaria(tabela))
        if (const TField *parte = linha.FindField(nome))
            onde.Add(nome, parte->AsVariant());
    if (onde.Valores.empty()) // of a view: nobody can tell
        return false;
    if (nDMConexao.PegarTipoCon() != FireBird)
        return true;
    const Variant escrita = PegarValorCampo(tabela, "RDB$RECORD_VERSION, current_connection", onde.Condicao, onde.Valores);
    return !escrita.IsNull() && !EhTransacaoPropria(escrita[1].AsInteger(), escrita[0].AsInteger());
}

bool MudadoPorColega(TnDMClientDataSet &detalhe)
{
    TnClientDataSet vistas, agora;
    detalhe.nClientDataSet.FetchAll();
    vistas.CloneCursor(detalhe.nClientDataSet);
    agora.CommandText = detalhe.nClientDataSet.CommandText;
    agora.Params = detalhe.nClientDataSet.Params;
    const QString chave = detalhe.ChavePrimaria();
    for (agora.Open(); !agora.Eof(); agora.Next()) {
        VariantList valores;
        for (const QString &nome : SepararNomes(chave))
            valores.push_back(agora[nome].AsVariant());
        const QString tabela = detalhe.nClientDataSet.TableName.isEmpty() ? agora[SepararNomes(chave).last()].Tabela
                                                                          : detalhe.nClientDataSet.TableName.toUpper();
        if ((!vistas.Locate(chave, valores) || !MesmaLinha(vistas, agora, tabela)) && DeColega(agora, tabela))
            return true;
    }
    return false;
}

/// As its tab is called.
QString Titulo(const TnDMClientDataSet &mestre, const TnDMClientDataSet &detalhe)
{
    if (mestre.Form())
        for (const TnDetalhe &aba : mestre.Form()->Detalhes)
            if (aba.Modulo == &detalhe)
                return aba.Caption;
    return detalhe.Caption();
}

}

void ExigirDetalhesVistos(const TnDMClientDataSet &mestre)
{
    for (int i = 0; i < mestre.DetalheCount(); ++i) {
        TnDMClientDataSet &detalhe = *mestre.GetDetalhes(i);
        if (!detalhe.nClientDataSet.Active() || detalhe.PegarTipoObjeto() != 1 || detalhe.nClientDataSet.CommandText.isEmpty())
            continue;
        if (MudadoPorColega(detalhe)) {
            detalhe.Refresh();
            throw Exception(
                QString("Outra estação incluiu ou alterou registros de \"%1\", que seriam excluídos junto. Eles aparecem agora: "
                        "confira-os antes de excluir.")
                    .arg(Titulo(mestre, detalhe)));
        }
        ExigirDetalhesVistos(detalhe);
    }
}
