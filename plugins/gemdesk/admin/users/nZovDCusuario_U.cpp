/*
 * Read-only lists of users: the general one, and those of a reseller with or without their
 * clients. While being created they add the reseller and client columns where the module calls for
 * them, and DoMontarFiltro narrows the rows with the same module test. In the support module the
 * general list also has a status column, which isn't read with the rows but filled in on request
 * from the attendants' open calls.
 */
#include "nCatOrdemServico.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovDMComUsuarios.h"

namespace nZovDCusuario_U {

class TnZovDCComBaixa : public TnZovDMComUsuarios {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDMComUsuarios::DepoisConfigurar(form);
        form.Inativo = {.Tipo = 1, .Campo = "DATABAIXAUSUARIO"};
    }
};

class TnZovDCUsuario : public TnZovDCComBaixa {
public:
    void DataModuleCreate() override
    {
        if (NoSuporte())
            Acrescentar({Codigo("CODIGOREVENDA"), Codigo("CODIGOCLIENTE")});
        // No column of USUARIO stands behind this field. It stays blank until AtualizarStatus
        // fills it.
        if (PegarModuloAtual() == npmnVKD)
            nClientDataSet.AddField("STATUS", ftString, 20).DisplayLabel = "Status";
    }

    void DoMontarFiltro(QString &condicao) const override
    {
        // The condition so far goes into parentheses, or an "or" in it would let rows past the
        // part added here. A user without a client passes; one whose client is inactive or not
        // found doesn't, since a null result never equals '1'.
        if (PegarModuloAtual() == npmnVKD)
            condicao = TemDados("(", condicao, ") and ")
                + "(t_t.CODIGOCLIENTE is null or '1' = (select t_c.CLIENTEATIVO from CLIENTE t_c where t_t.CODIGOCLIENTE = t_c.CODIGOCLIENTE))";
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnZovDCComBaixa::DepoisConfigurar(form);
        if (PegarModuloAtual() == npmnVKD)
            form.CriarToolButton("Atualizar Status", "Atualizar Status", "F8", [this] { AtualizarStatus(); }, "atualizar");
    }

private:
    static QString NomeDoStatus(const QString &status)
    {
        static const std::map<QString, QString> nomes{{"D", "Disponivel"}, {"O", "Ocupado"}, {"A", "Ausente"}};
        const auto nome = nomes.find(status.trimmed());
        // An unknown or missing code gives no text instead of an error.
        return nome == nomes.end() ? QString() : nome->second;
    }

    void AtualizarStatus()
    {
        // Only attendants are asked for, so neither the administrator with code 0 nor the clients'
        // users above the limit get a status.
        const auto atendentes = ExecutarSQL("select U.CODIGOUSUARIO, U.STATUSUSUARIO, (select count(*) from ATENDIMENTO A where "
                                            "A.CODIGOUSUARIOATENDENTE = U.CODIGOUSUARIO and A.STATUSATENDIMENTO = 'A') as ABERTOS "
                                            "from USUARIO U where U.CODIGOUSUARIO between 1 and :ULTIMO",
                                            {UltimoAtendente});
        // Locate finds only rows that were already fetched, so all have to be there first.
        nClientDataSet.FetchAll();
        TnClientDataSet todos; // the person's order, filter and position stay as they are
        todos.CloneCursor(nClientDataSet);
        // The status is for display only and must not be recorded as a change waiting to be saved.
        todos.nLogChanges = false;
        for (TnClientDataSet &atendente = *atendentes; !atendente.Eof(); atendente.Next()) {
            // With one open call and code O the text becomes "At: 1 Ocupado". Without open calls
            // the first part falls away.
            QString texto = atendente["ABERTOS"].AsInteger() ? "At: " + atendente["ABERTOS"].AsString() : QString();
            Add(texto, NomeDoStatus(atendente["STATUSUSUARIO"].AsString()), " ");
            // An attendant whom the list filters out has no row to update, and a row that already
            // shows the text is left alone.
            if (!todos.Locate("CODIGOUSUARIO", atendente["CODIGOUSUARIO"].AsVariant()) || todos["STATUS"].AsString() == texto)
                continue;
            TnEdicao edicao(todos);
            todos["STATUS"] = texto;
            edicao.Post();
        }
    }
};

/// The users of the reseller for whom one works; on request with their clients, and then in the service-order module only.
template <bool ComCliente> class TnCatDCDaRevenda : public TnZovDCComBaixa {
public:
    void DataModuleCreate() override
    {
        if (!Restrita())
            return;
        std::vector campos{Codigo("CODIGOREVENDA")};
        if (ComCliente)
            campos.push_back(Codigo("CODIGOCLIENTE"));
        Acrescentar(campos);
    }

    void DoMontarFiltro(QString &condicao) const override
    {
        // Where the reseller column doesn't exist, naming it would break the query and leaving the
        // condition out would show everybody. The condition 1 = 0 gives an empty list instead.
        if (Restrita())
            condicao = TemDados("(", condicao, ") and ")
                + (TemRevendas() ? QString("t_t.CODIGOREVENDA = %1").arg(nCatSfuncoes_U::REVENDAUSUARIOATIVO) : "1 = 0");
    }

private:
    // DataModuleCreate and DoMontarFiltro both ask this, so the extra columns and the filter come
    // and go together.
    static bool Restrita() { return ComCliente ? PegarModuloAtual() == npmnCat : NoSuporte(); }
};

N_CLASSE(TnZovDCUsuario);
N_CLASSE_COMO(TnCatDCUsuarioRevenda, TnCatDCDaRevenda<false>);
N_CLASSE_COMO(TnCatDCUsuarioCliente, TnCatDCDaRevenda<true>);

}
