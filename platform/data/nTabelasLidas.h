#pragma once
#include "nVariant.h"
#include <QStringList>
#include <map>
#include <optional>

/// While one exists, PegarValorCampo() asks the main database each question about these tables only once: for a run over many rows that
/// needs them with each row and doesn't change them. Over a network a question takes longer than the row itself.
class TnTabelasLidas {
public:
    explicit TnTabelasLidas(QStringList tabelas);
    TnTabelasLidas(const TnTabelasLidas &) = delete;
    ~TnTabelasLidas();

    /// Where the answer to a question is kept; nothing when it is asked each time.
    static std::optional<Variant> *Resposta(const QString &tabela, const QString &campos, const QString &condicao,
                                            const VariantList &valores);

private:
    const QStringList tabelas;
    TnTabelasLidas *const anterior;
    std::map<QString, std::optional<Variant>> respostas;
};
