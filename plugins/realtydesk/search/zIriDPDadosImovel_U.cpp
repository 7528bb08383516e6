/*
 * Loads one property into a single record for its page, with keys, rooms, facilities, development
 * and thumbnails. Executar takes the two codes from the parameters and opens a new record; the
 * loading methods fill its fields from statements of their own, and Post closes it. CarregarImovel
 * comes first because it finds the code of the development, which decides whether the development
 * is loaded and which photos are read. The codes stay in members, where the buttons for photo,
 * visit and map read them at the click.
 */
#include "zIriDPDadosImovel_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "realtymenuAgendar_U.h"
#include "realtymenuSSql_U.h"
#include "zIriSFuncoes_U.h"

using namespace realtymenuSSql_U;
using namespace zIriTipos;

namespace zIriDPDadosImovel_U {

void TnMobDPDadosImovel::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamGrid::DepoisConfigurar(form);
    form.FindAction("ActionExecutar")->SetVisible(false);
    FBtnAmpliarFoto = &form.CriarToolButton("Ampliar Imagem", "Ampliar Imagem", "F6", [this] { AmpliarFoto(0); }, "buscar");
    FBtnAmpliarFoto->SetEnabled(false);
    form.CriarToolButton("Agendar Visita", "Agendar Visita", "Ctrl+A", [this] { AgendarVisita(); }, "calendario");
    const QString mapa = "Mostrar localização do imóvel no Google Maps";
    form.CriarToolButton(mapa, mapa, "F8", [this] { zIriSFuncoes_U::MostrarImovelGoogleMaps(FCodigoEscrit, FCodigoImovel); }, "abrir");
    nCds["ValorVenda"].Visible = PegarModuloAtual() != npmnLoc;
    nCds["ValorLocacao"].Visible = ModuloAtivo(npmnMob) || ModuloAtivo(npmnLoc);
}

void TnMobDPDadosImovel::Executar()
{
    TnDMPowerParamGrid::Executar();
    FCodigoEscrit = Param("pCodigoEscrit").AsInteger();
    FCodigoImovel = Param("pCodigoImovel").AsInteger();
    // Set back, or a property without a development would show that of the one before.
    FCodigoEmpreend = 0;
    nCds.EmptyDataSet();
    TnEdicao edicao(nCds, TnEdicao::Nova);
    CarregarImovel();
    CarregarComodos();
    CarregarInfraEstrutura("Imovel", "IMOVELINFRAESTRU", "CODIGOIMOVEL", FCodigoImovel);
    if (FCodigoEmpreend != 0) {
        CarregarEmpreendimento();
        CarregarInfraEstrutura("Empreendimento", "EMPREENDIMENTOINFRAESTRU", "CODIGOEMPREEND", FCodigoEmpreend);
    }
    edicao.Post();
    Fotos = zIriMiniaturas_U::LerMiniaturas(SelectFotoPequenaImovelEmpreend(FCodigoEscrit, FCodigoImovel, FCodigoEmpreend), "Fotos Imóvel",
                                            "Fotos Empreendimento");
    // The button is made in DepoisConfigurar, so a run without a form has none.
    if (Form())
        FBtnAmpliarFoto->SetEnabled(!Fotos.empty());
}

void TnMobDPDadosImovel::CarregarImovel()
{
    const auto achado = ExecutarSQL(
        "select ti.DSTPIMOVEL, iv.VLRLOCACAO, iv.VLRVENDA, im.TIPOCONSTRUCAO, im.ESTADODOIMOVEL, im.CODIGOEMPREEND, ia.TOTALMCONSTRUIDO, "
        "ia.TOTALMUTIL, ia.TOTALMQUADRADO, ve.ENDERECO1, ve.COMPLEMENTO, ve.NOMEBAIRRO, ve.NOMEMUNICIPIO || '\\' || ve.SIGLAESTADO CIDADEUF, "
        "im.COMPLEMENTO COMPLIMOVEL, im.NRENDERECO from IMOVEL im join TPIMOVEL ti on ti.CODIGOTPIMOVEL = im.CODIGOTPIMOVEL "
        "left join IMOVELVALORES iv on iv.CODIGOESCRIT = im.CODIGOESCRIT and iv.CODIGOIMOVEL = im.CODIGOIMOVEL "
        "left join IMOVELAREA ia on ia.CODIGOESCRIT = im.CODIGOESCRIT and ia.CODIGOIMOVEL = im.CODIGOIMOVEL "
        "left join VENDERECO ve on ve.CODIGOENDERECO = im.CODIGOENDERECO where im.CODIGOESCRIT = :ESCRIT and im.CODIGOIMOVEL = :IMOVEL",
        {FCodigoEscrit, FCodigoImovel});
    // No such property: the development's code stays 0, and title, address and keys stay blank.
    if (achado->IsEmpty())
        return;
    const TnClientDataSet &imovel = *achado;
    FCodigoEmpreend = imovel["CODIGOEMPREEND"].AsInteger();
    // Complemento is the property's own; that of the address goes into Logradouro below.
    for (const auto &[campo, coluna] : {std::pair{"ValorVenda", "VLRVENDA"},
                                        {"ValorLocacao", "VLRLOCACAO"},
                                        {"AreaConst", "TOTALMCONSTRUIDO"},
                                        {"AreaUtil", "TOTALMUTIL"},
                                        {"Area", "TOTALMQUADRADO"},
                                        {"Complemento", "COMPLIMOVEL"}})
        nCds[campo] = imovel[coluna];

    QString titulo = QString::number(FCodigoImovel) + " - " + imovel["DSTPIMOVEL"].AsString();
    // Null has to be told from 0, since 0 is a kind of its own, "Alvenaria"; the same goes for the
    // state, where 0 is "Novo".
    if (const TField &tipo = imovel["TIPOCONSTRUCAO"]; !tipo.IsNull())
        titulo += "  | Construção: " + zIriSFuncoes_U::DescricaoTipoConstrucaoImovel(TTipoConstrucao(tipo.AsInteger()));
    if (const TField &estado = imovel["ESTADODOIMOVEL"]; !estado.IsNull())
        titulo += "  | Estado: " + zIriSFuncoes_U::DescricaoEstadoDoImovel(TTipoEstadoImovel(estado.AsInteger()));
    nCds["Imovel"] = titulo;

    // A separator comes with its column or not at all: without a complement the text reads "Rua XV
    // de Novembro - NRO 10 - Centro - Blumenau\SC".
    const auto parte = [&](const char *antes, const char *coluna) { return TemDados(antes, imovel[coluna].AsString()); };
    nCds["Logradouro"] = parte("", "ENDERECO1") + parte(", ", "COMPLEMENTO") + parte(" - NRO ", "NRENDERECO") + parte(" - ", "NOMEBAIRRO")
        + parte(" - ", "CIDADEUF");
    CarregarChaves();
}

void TnMobDPDadosImovel::CarregarChaves()
{
    // Red is in the lowest byte: 255 is pure red, and 42495 is 165 * 256 + 255, red with some
    // green.
    constexpr int Laranja = 42495, Verde = 32768, Vermelho = 255;
    const QString chaves = Trim(zIriSFuncoes_U::PegarChaveDisponivel(FCodigoEscrit, FCodigoImovel, true));
    // A "~" means that no key is registered, a blank that none is to be had now.
    nCds["Chave"] = chaves == "~" ? QString("Não Cadastrada") : chaves.isEmpty() ? QString("Indisponível") : chaves;
    CorChave = chaves == "~" ? Laranja : chaves.isEmpty() ? Vermelho : Verde;
}

void TnMobDPDadosImovel::CarregarComodos()
{
    const auto comodos = ExecutarSQL(SelectTipoComodosImovel(), {FCodigoEscrit, FCodigoImovel});
    QStringList itens;
    // Gives "2 Quarto(s), 1 Suíte(s), 1 Garagem(ns)".
    comodos->ForEach([&] { itens << comodos->Fields(0).AsString() + u' ' + Trim(comodos->Fields(1).AsString()); });
    nCds["Comodos"] = itens.join(", ");
}

void TnMobDPDadosImovel::CarregarEmpreendimento()
{
    // Three columns come back as one array. The left join keeps a development without a builder;
    // its code and name joined are then null, and so is Construtora.
    const Variant dados = PegarValorCampo("EMPREENDIMENTO EM left join PESSOAFINANCEIRO PE on PE.CODIGOPESSOAFIN = EM.CONSTRUTORA",
                                          "EM.NOMEEMPRE, EM.TIPOEMPREENDIMENTO, EM.CONSTRUTORA || ' - ' || PE.NOME",
                                          "EM.CODIGOESCRIT = :ESCRIT and EM.CODIGOEMPREEND = :EMPREEND", {FCodigoEscrit, FCodigoEmpreend});
    nCds["Empreendimento"] = QString::number(FCodigoEmpreend) + " - "
        + zIriSFuncoes_U::DescricaoTipoEmpreendimento(TTipoEmpreendimento(dados[1].AsInteger())) + u' ' + dados[0].AsString();
    nCds["Construtora"] = dados[2];
}

void TnMobDPDadosImovel::CarregarInfraEstrutura(const QString &titulo, const QString &tabela, const QString &coluna, int64_t codigo)
{
    // Table and column are names and can't be parameters, so they go into the text and must be
    // constants of the callers; the codes are bound. A facility without a quantity counts as 1.
    const auto linhas = ExecutarSQL(QString("select coalesce(IE.QUANTIDADE, 1) || ' ' || TI.DSINFRAESTRU from %1 IE "
                                            "join TPINFRAESTRU TI on TI.CODIGOTPINFRAEST = IE.CODIGOTPINFRAEST "
                                            "where IE.CODIGOESCRIT = :ESCRIT and IE.%2 = :CODIGO order by IE.CODIGOTPINFRAEST")
                                        .arg(tabela, coluna),
                                    {FCodigoEscrit, codigo});
    QStringList itens;
    linhas->ForEach([&] { itens << linhas->Fields(0).AsString(); });
    // The second call adds to what the first wrote, so the property's list stands above the
    // development's. A list without items leaves out its heading too.
    QString texto = nCds["InfraEstru"].AsString();
    Add(texto, TemDados("=== " + titulo + " ===\r\n", itens.join(", ")), "\r\n\r\n");
    nCds["InfraEstru"] = texto;
}

void TnMobDPDadosImovel::AmpliarFoto(int64_t seq) const
{
    zIriSFuncoes_U::AmpliarFoto(SelectFotoGrandeImovelEmpreend(FCodigoEscrit, FCodigoImovel, FCodigoEmpreend), int(seq));
}

void TnMobDPDadosImovel::AgendarVisita() const
{
    // Code 0 is no property, and then nothing is scheduled. The street is what stands before the
    // first "-", such as "Rua XV de Novembro".
    if (FCodigoImovel != 0)
        realtymenuAgendar_U::AgendarVisita(*this, FCodigoEscrit, FCodigoImovel, nCds["Imovel"].AsString(),
                                           Trim(PegarAnteriorToken(nCds["Logradouro"].AsString(), "-")));
}

N_CLASSE(TnMobDPDadosImovel);

}
