// Every test of this program runs in one application, with settings and keys of its own.
#include "nProjeto.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class Ambiente : public ::testing::Environment {
public:
    Ambiente()
    {
        for (const char *pasta : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME"})
            qputenv(pasta, pastas.path().toUtf8());
    }
    void SetUp() override { programa = std::make_unique<TnAplicacao>(quantos, argumentos); }
    void TearDown() override { programa.reset(); }

private:
    QTemporaryDir pastas;
    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    std::unique_ptr<TnAplicacao> programa;
};

[[maybe_unused]] const auto *const ambiente = ::testing::AddGlobalTestEnvironment(new Ambiente);

}
