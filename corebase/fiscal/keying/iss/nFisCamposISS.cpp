#include "nFisCamposISS.h"
#include "nCampoNaTela.h"
#include "nConsultar.h"
#include "nFisSistemasISS.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisCamposISS {

void Habilitar(const TField &campo, const QString &nomes, bool sim)
{
    if (TnDMCampos *modulo = ModuloDoCampo(campo))
        for (const QString &nome : SepararNomes(nomes))
            modulo->EdEnabledField(nome, sim);
}

void AplicarRegras(const TnClientDataSet &dados)
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (TField &campo = dados.Fields(i); campo.Definicao.TipoControle == ntcComboBox && campo.Definicao.OnEnter)
            campo.Definicao.OnEnter(campo);
}

QString TextoDe(const TField &campo, const QString &nome)
{
    const TField *outro = campo.DataSet().FindField(nome);
    return outro ? outro->AsString() : QString();
}

Variant Escolher(const QString &consulta, const QString &coluna)
{
    Variant valor;
    return Consultar(consulta, coluna, valor) ? valor : Variant();
}

void DerivarConsulta(const QString &consulta, const QString &sufixo, const std::function<void(TnClasse &)> &ajustar)
{
    const TnClasse *declarada = ProcurarClasse(consulta);
    if (!declarada)
        return;
    TnClasse derivada{declarada->Nome + sufixo, declarada->Declaracao};
    derivada.Declaracao.Menus.clear();
    ajustar(derivada);
    nUnRegisterClass(derivada.Nome);
    nRegisterClass(std::move(derivada));
}

void Ligar(TField &campo, const QString &consulta, const QString &chave, const QString &descricao)
{
    TnFieldDefinicao &definicao = campo.Definicao;
    definicao.TipoControle = ntcLinkEdit;
    definicao.DisplayWidth = std::min(campo.Size, 15); // the description needs room too
    definicao.LinkKeyFields = campo.FieldName;
    definicao.LinkLookupDataSetNome = consulta;
    definicao.LinkLookupKeyFields = chave;
    definicao.LinkLookupResultField = descricao;
}

QString ServicosDoTipo(int64_t tipo)
{
    if (!PegarTemRegistro("SERVICOMUNICIPAL", "TIPO = :TIPO and CODIGO is not null", {tipo}))
        return "Tipo = 0";
    return QString(tipo == nFisSistemasISS::SISS ? "Tipo in(0, %1)" : "Tipo = %1").arg(tipo);
}

void FiltrarServicos(TField &campo, const QString &condicao)
{
    const QString sufixo = "ISS" + campo.FieldName;
    const bool semPonto = campo.Definicao.LinkLookupDataSetNome.endsWith("SPonto");
    DerivarConsulta("TnZovDCServicoMunicipal", sufixo, [&](TnClasse &classe) {
        classe.Declaracao.CommandText =
            QString(
                "select t_t.ID, t_t.TIPO, t_t.CODIGO, t_t.DESCRICAO, t_t.SIGLAESTADO, t_t.CODIGOMUNIC from (select ID, TIPO, %1 CODIGO, "
                "DESCRICAO, SIGLAESTADO, CODIGOMUNIC from SERVICOMUNICIPAL where %2) t_t order by t_t.ID, t_t.TIPO")
                .arg(semPonto ? "replace(CODIGO, '.', '')" : "CODIGO", condicao);
    });
    campo.Definicao.LinkLookupDataSetNome = "nZovDCServicoMunicipal" + sufixo;
}

}
