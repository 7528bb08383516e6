// The establishment's form, and the ways to fill it without typing.
#include "nControleFixarField_U.h"
#include "nDMPowerParam.h"
#include "nDadosPessoaRFB.h"
#include "nDialogos.h"
#include "nInscrFederalCampo.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nZovArquivoREGIN_U.h"
#include "nZovDMEstab_U.h"

namespace nZovDMEstab_U {

void TnZovDMEstab::DepoisConfigurar(TnFormulario &form)
{
    TnZovDMDaEmpresa::DepoisConfigurar(form);
    // The rules keep this module's own fields and dataset, so one set serves each form that is
    // built later; the test stops a second set from being made over the same fields.
    if (!regrasStatusVyk) { // a detail outlives its form
        std::vector<TField *> noPortal;
        for (const char *nome :
             {"NOMEESTAB",      "NOMEESTABCOMPLETO", "DDDFONE",           "NUMEROFONE",        "APELIDOESTAB", "EMAIL",
              "PAGINAINTERNET", "CEPENDERESTAB",     "CODIGOATIVFEDERAL", "DESCRATIVFEDESTAB", "TIPOINSCR",    "INSCRFEDERAL",
              "ENDERECOESTAB",  "NUMENDERESTAB",     "COMPLENDERESTAB",   "BAIRROENDERESTAB",  "SIGLAESTADO",  "CODIGOEMPRESA",
              "CODIGOESTAB",    "CODIGOMUNIC"})
            noPortal.push_back(&Campo(nome));
        regrasStatusVyk = nZovRegrasStatusSincVyk_U::TnZovRegrasStatusSincVyk::New();
        regrasStatusVyk->SetDataSet(nClientDataSet).SetCamposAVerificar(noPortal).SetCampoStatusSincVyk(Campo("STATUSSINCVYK"));
    }
    nControleFixarField_U::TnControleFixarField fixos{.Owner = &form, .Parent = &form, .DataSet = &nClientDataSet};
    for (const char *nome : {"CodigoEmpresa", "CodigoEstab", "NomeEstab"})
        fixos.AddField(nome);
    fixos.FixarField();
    // Inside the company's form the master already fixes the company, so its code shows only when
    // this module stands alone.
    EdVisibleField("CODIGOEMPRESA", !DmMaster());
    PegarDefinicao("CEPENDERESTAB").OnButtonClick = [this](TField &) { BuscarCEP(); };
    // The web client gets no buttons here. In the cloud, PegarJsonConfigExtra hangs the lookup on
    // INSCRFEDERAL instead.
    if (!EhWebOrWebExe())
        CriarBotoesFerramentas(form);
}

// Gives an empty object outside the cloud. The result names are the fields that
// PreencherDadosPessoaRFB fills, in the same order, so a field added to one list belongs in the
// other too.
QJsonObject TnZovDMEstab::PegarJsonConfigExtra() const
{
    if (!EhCloud())
        return {};
    return {
        {"INSCRFEDERAL",
         QJsonObject{{"TipoControle", "ntwActReginRFBBeta"},
                     {"LinkLookupResultField",
                      "NOMEESTAB;NOMEFANTASIA;CEPENDERESTAB;CODIGOTIPOLOGRAD;ENDERECOESTAB;NUMENDERESTAB;COMPLENDERESTAB;BAIRROENDERESTAB;"
                      "SIGLAESTADO;CODIGOMUNIC;CODIGOATIVFEDERAL;DATAINICIOATIV;DDDFONE;NUMEROFONE;CODIGONATURJURID;EMAIL;"}}}};
}

QString TnZovDMEstab::TextoLabelBaixado() const
{
    // A closing date that still lies ahead gives no text. A date without a time counts from
    // midnight of its day, because Now() carries the time: one of today is already shown as
    // closed.
    const TField &encerramento = Campo("DATAENCERATIV");
    return !encerramento.IsNull() && encerramento.AsDateTime() <= Now() ? "Baixa: " + encerramento.Text() : QString();
}

void TnZovDMEstab::CriarBotoesFerramentas(TnFormulario &form)
{
    const auto criar = [&](const char *caption, const char *tecla, const char *imagem, void (TnZovDMEstab::*acao)(),
                           const char *hint = nullptr) {
        // The action is captured by value, as the click comes long after this function has
        // returned. Without a hint of its own a button shows its caption.
        form.CriarToolButton(caption, hint ? hint : caption, tecla, [this, acao] { (this->*acao)(); }, imagem);
    };
    criar("Busca Dados Cadastrais site RFB", "F6", "abrir", &TnZovDMEstab::BuscarDadosRFB);
    criar("Busca Dados CAEPF site RFB", "Ctrl+F6", "abrir", &TnZovDMEstab::ConferirCAEPF);
    criar("Buscar dados cadastrais da Receita Federal BETA", "Alt+F6", "buscar", &TnZovDMEstab::BuscarDadosOrvalo);
    criar("Cadastrar Atualizar Dados REGIN", "Shift+F6", "arquivo", &TnZovDMEstab::ImportarArquivoREGIN,
          "Atualiza ou cadastra dados de um estabelecimento através do arquivo REGIN");
}

/// Among the codes that stand for a whole town, else among the addresses that the office has.
void TnZovDMEstab::BuscarCEP()
{
    // Both queries compare with the code as FormatarCep writes it, however it was typed.
    const QString cep = FormatarCep(Campo("CEPENDERESTAB").AsString());
    // Small towns have one code for all streets: that of the one address which is known there is somebody else's.
    auto achado = ExecutarSQL("select SIGLAESTADO, CODIGOMUNIC from MUNICIPIO where CEPMUNIC = :CEP", {cep});
    // Each column bears the name of the field it fills, since the loop below assigns by column
    // name. The left join keeps an address whose kind of street isn't in the list; only
    // CODIGOTIPOLOGRAD is then null. State comes before town, because DataModuleCreate ties the
    // town to the state.
    if (achado->IsEmpty())
        achado = ExecutarSQL(
            "select M.SIGLAESTADO, M.CODIGOMUNIC, T.CODIGOTIPOLOGRAD, V.NOMELOGRADORO ENDERECOESTAB, V.NOMEBAIRRO BAIRROENDERESTAB "
            "from VENDERECO V join MUNICIPIO M on M.CODIGOMUNICIPIO = V.CODIGOMUNICIPIO "
            "left join TIPOLOGRADOURO T on F_COLLATEBR(T.DESCRTIPOLOGRAD) = F_COLLATEBR(V.DSTIPOLOGRADORO) where V.CEP = :CEP",
            {cep});
    // Thrown before Edit, so a search without result doesn't put the row into editing.
    if (achado->IsEmpty())
        throw EnField("CEPENDERESTAB", "Nenhum endereço cadastrado tem este CEP.");
    nClientDataSet.Edit();
    // Only what all its addresses agree on follows from it.
    for (int i = 0; i < achado->FieldCount(); ++i) {
        // With three addresses on two streets of one district, state, town and district are
        // written and the street keeps what it had. A column whose first value is null is left
        // alone, even if the others agree.
        const VariantList valores = GetFieldRecordValues(*achado, achado->Fields(i).FieldName);
        if (!valores.front().IsNull() && std::ranges::count(valores, valores.front()) == std::ssize(valores))
            Campo(achado->Fields(i).FieldName) = valores.front();
    }
}

// ---- the federal revenue

TDateTime TnZovDMEstab::NascimentoDoSocio() const
{
    return PegarValorCampo("SOCIO", "DATANASC", "CODIGOEMPRESA = :EMPRESA", {Empresa()}).AsDateTime();
}

void TnZovDMEstab::BuscarDadosRFB()
{
    const QString numero = Campo("INSCRFEDERAL").AsString();
    // The kind comes from the check digits and not from TIPOINSCR, which may not be filled yet or
    // may say something else.
    const auto tipo = TipoInscrFederalDoTexto(numero);
    if (!tipo)
        throw EnField("INSCRFEDERAL", "Informe um CNPJ ou CPF válido.");
    // Only the query for a person takes a date of birth; for a CNPJ an empty one goes along.
    TnDadosPessoaRFB dados = PegarDadosRFB(*tipo, numero, tipo == nifCPF ? NascimentoDoSocio() : TDateTime());
    // Going on to PreencherDadosPessoaRFB would write null over the address and all else that this
    // answer lacks.
    if (tipo == nifCPF) { // of a person it tells the name alone
        nClientDataSet.Edit();
        Campo("NOMEESTAB") = dados.RazaoSocial;
        return;
    }
    // These aren't read from the page.
    dados.DDD = Campo("DDDFONE").AsString();
    dados.Telefone = Campo("NUMEROFONE").AsString();
    dados.Email = Campo("EMAIL").AsString();
    // An empty member is written as null, so without the three values copied above the row would
    // lose its phone and e-mail.
    PreencherDadosPessoaRFB(dados);
}

void TnZovDMEstab::ConferirCAEPF()
{
    // Declared outside the try because ShowModal needs it afterwards.
    TnDMPtr<TnDMPowerParam> portal;
    try {
        portal = ExigirDMNovo<TnDMPowerParam>("TnZovDPConferirCAEPF");
        portal->Param("pCAEPF") = Campo("INSCRCAEPF").AsVariant();
        portal->Param("pDATANASC") = NascimentoDoSocio();
        // Has to be set before CriarForm, so that the one run is the explicit Executar below,
        // whose errors are caught here.
        portal->NaoExecutarAutomatico = true;
        portal->CriarForm();
        portal->Executar();
    } catch (const Exception &erro) {
        throw Exception("Ocorreu um erro ao acessar o portal do CAEPF. Tente mais tarde.\r\r" + erro.Message());
    }
    // Stands outside the try: an error while the dialog is open is not reported as a failure to
    // reach the portal.
    ShowModal(*portal);
}

void TnZovDMEstab::BuscarDadosOrvalo()
{
    const QString numero = Campo("INSCRFEDERAL").AsString();
    if (!ValidarCNPJ(numero))
        throw EnField("INSCRFEDERAL", "Informe um CNPJ válido.");
    TnDadosPessoaRFB dados = PegarDadosOrvalo(numero);
    // Area code and number are replaced as a pair, so that the code of one source is never joined
    // to the number of the other.
    if (dados.Telefone.isEmpty()) { // what the office knows stays
        dados.DDD = Campo("DDDFONE").AsString();
        dados.Telefone = Campo("NUMEROFONE").AsString();
    }
    if (dados.Email.isEmpty())
        dados.Email = Campo("EMAIL").AsString();
    PreencherDadosPessoaRFB(dados);
}

void TnZovDMEstab::PreencherDadosPessoaRFB(const TnDadosPessoaRFB &dados)
{
    // A code of 0 means that none was found. It becomes null, so that no 0 is stored as if it were
    // a real code.
    const auto codigo = [](int64_t numero) { return numero ? Variant(numero) : Variant(); };
    const std::pair<const char *, Variant> valores[] = {
        {"NOMEESTAB", dados.RazaoSocial},
        {"NOMEFANTASIA", dados.NomeFantasia},
        {"CEPENDERESTAB", dados.CEP},
        {"CODIGOTIPOLOGRAD", codigo(dados.CodigoTipoLograd)},
        {"ENDERECOESTAB", dados.Endereco},
        {"NUMENDERESTAB", dados.Numero},
        {"COMPLENDERESTAB", dados.Complemento},
        {"BAIRROENDERESTAB", dados.Bairro},
        {"SIGLAESTADO", dados.SiglaEstado},
        {"CODIGOMUNIC", codigo(dados.CodigoMunic)},
        {"CODIGOATIVFEDERAL", dados.CodigoAtivFederal},
        {"DATAINICIOATIV", dados.DataAbertura},
        {"DDDFONE", dados.DDD},
        {"NUMEROFONE", dados.Telefone},
        {"CODIGONATURJURID", dados.NaturezaJuridica},
        {"EMAIL", dados.Email},
    };
    nClientDataSet.Edit();
    // Every listed field is overwritten, also by nothing: a trade name typed earlier goes if the
    // source has none. Whoever calls this must first copy into dados what is to survive.
    for (const auto &[campo, valor] : valores)
        Campo(campo) = valor.AsString().isEmpty() ? Variant() : valor;
}

void TnZovDMEstab::ImportarArquivoREGIN()
{
    // The importer gets this same dataset, so a pending edit has to end first. What was typed and
    // not stored is dropped here, even if no file is chosen afterwards.
    nClientDataSet.Cancel();
    const QString arquivo = SelecionarArquivo("Selecionar Arquivo REGIN Origem dos dados", "Arquivo XML (*.xml);;Todos (*)");
    if (arquivo.isEmpty())
        return;
    nZovArquivoREGIN_U::TImportadorRegin(arquivo, nClientDataSet).Importar();
    // As a detail the module must show its master's company again; alone it may stay where the
    // import left it.
    if (DmMaster())
        Refresh(); // the file may have been of another company
}

}
