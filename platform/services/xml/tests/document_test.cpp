/*
 * Reads, searches, edits and saves small XML documents through TXMLDocument and the TXMLNode
 * handles it gives out. The inputs are awkward on purpose: stray blanks, wrong encodings, entities
 * and external references. Several checks use a node after its document is gone or has changed, so
 * they also pin down how long a node stays usable. A failed search must give an empty node, while
 * a bad expression, bad input or a write to an empty node must raise EXMLDocError.
 */
#include "nServidorDeTeste.h"
#include "nXMLDocument.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

TEST(XmlDocument, NodesAreFoundWithoutTheirNamespace)
{
    // The document is a temporary that ends with this statement, so the nodes alone must keep the
    // tree alive. The text also has a mark and blanks before a declaration that names UTF-16.
    const TXMLNode raiz =
        TXMLDocument(
            "\uFEFF  <?xml version='1.0' encoding='UTF-16'?>\n<s:Lote xmlns:s='urn:s' xmlns='urn:n'>\n <Nota Id='a'><N>1</N><Nome> José &amp; Cia</Nome></Nota>\n"
            " <!-- x --><Nota Id='b'><N>2</N><Obs> <![CDATA[<a/>]]> </Obs><Vazio/></Nota></s:Lote>")
            .DocumentElement();
    EXPECT_EQ(raiz.NodeName() + raiz.LocalName(), "s:LoteLote");
    // Line breaks and the comment between the two Nota elements are not counted.
    ASSERT_EQ(raiz.ChildNodes().Count(), 2);
    const TXMLNode segunda = raiz.ChildNodes()[1];
    EXPECT_EQ(raiz.FindNode("Nota").FindNode("Nome").Text(), " José & Cia");
    // Names differ by case. The empty node that comes back can be searched and read further, which
    // yields an empty text.
    EXPECT_EQ(raiz.FindNode("nota").FindNode("Nome").Text(), "");
    EXPECT_EQ(segunda.SelectNode(".//*[local-name()=\"N\"]").XML(), "<N xmlns=\"urn:n\">2</N>");
    EXPECT_EQ(raiz.SelectNodes(".//@Id").size(), 2);
    // A leading slash starts at the document, whichever node is asked.
    EXPECT_EQ(segunda.SelectNode("/s:Lote"), raiz);
    EXPECT_EQ(segunda.Attribute("Id"), "b");
    EXPECT_EQ(segunda.FindNode("Obs").ChildNodes()[0].XML(), "<![CDATA[<a/>]]>");
    EXPECT_TRUE(segunda.FindNode("Vazio").IsTextElement());
    EXPECT_FALSE(segunda.IsTextElement());
    EXPECT_FALSE(raiz.SelectNode("Nada") || raiz.ParentNode());
    EXPECT_THROW(raiz.SelectNode("a["), EXMLDocError);
    EXPECT_THROW(raiz.FindNode("Nada").SetText("x"), EXMLDocError);
}

TEST(XmlDocument, APositionCountsWithinTheParent)
{
    TXMLDocument documento;
    documento.LoadFromBytes("<n><det><i>1</i><i>2</i></det><det><b><i>3</i></b><i>4</i></det></n>");
    const auto achados = [&](const QString &xpath) {
        QString textos;
        for (const TXMLNode &no : documento.DocumentElement().SelectNodes(xpath))
            textos += no.Text();
        return textos;
    };
    const QString det = ".//*[local-name()='det']", item = "//*[local-name()=\"i\"]";
    EXPECT_EQ(achados(det + item), "1234");
    // "//" puts a step to the children before the name, so [1] picks the first i of each parent: 1
    // in the first det, 3 within b, and 4 as the only i directly under the second det.
    EXPECT_EQ(achados(det + item + "[1]"), "134");
    EXPECT_EQ(achados(item), "1234");
}

TEST(XmlDocument, ChangesAreEscapedAndRemovedNodesStayReadable)
{
    TXMLDocument documento;
    documento.Version = "1.0";
    // Asking ChildNodes() for a missing name creates that child; asking again below finds the same
    // Tomador.
    const TXMLNode raiz = documento.AddChild("Nota", "urn:n"), nome = raiz.ChildNodes()["Tomador"].AddChild("Nome");
    nome.SetText("<José>\x01 & €");
    raiz.SetAttribute("Id", "antigo");
    raiz.SetAttribute("Id", "\"ã&amp;");
    raiz.ChildNodes()["Tomador"].AddChild("Endereco").AddChild("Rua");
    raiz.AddChild("Item").SetAttribute("n", "1");
    const TXMLNode rua = raiz.SelectNode(".//*[local-name()='Rua']");
    // Rua is empty, and without it so is Endereco, so both go. Item stays because it has an
    // attribute.
    LimparNoVazio(raiz);
    EXPECT_EQ(
        documento.XML(),
        R"(<?xml version="1.0" encoding="UTF-8"?><Nota xmlns="urn:n" Id="&quot;ã&amp;amp;"><Tomador><Nome>&lt;José&gt; &amp; €</Nome></Tomador><Item n="1"/></Nota>)");
    EXPECT_EQ(rua.NamespaceURI(), "urn:n");
    EXPECT_THROW(raiz.AddChild("a><b"), EXMLDocError);

    for (const char *codificacao : {"", "ISO-8859-1", "UTF-16", "windows-1252"}) {
        documento.Encoding = codificacao;
        // Only UTF-8 writes é as the two bytes of this literal; the other encodings use different
        // bytes.
        EXPECT_EQ(documento.SaveToBytes().contains("é"), documento.Encoding.isEmpty());
        TXMLDocument relido;
        relido.LoadFromBytes(documento.SaveToBytes());
        EXPECT_EQ(relido.XML(), documento.XML()) << codificacao;
    }
    // E9 is not valid UTF-8 here, yet it must be read as é despite the declaration.
    documento.LoadFromBytes("<?xml version='1.0' encoding='UTF-8'?><a>Jos\xE9</a>");
    EXPECT_EQ(documento.DocumentElement().Text(), "José");
    EXPECT_EQ(nome.ParentNode().LocalName(), "Tomador");
}

TEST(XmlDocument, NothingIsFetchedOrExpanded)
{
    TXMLDocument documento("<!DOCTYPE a SYSTEM 'http://127.0.0.1:9/a.dtd' [<!ATTLIST a b CDATA 'c'>]><a>1</a>");
    for (const char *xml : {"<!DOCTYPE a [<!ENTITY x SYSTEM 'file:///etc/passwd'>]><a>&x;</a>",
                            "<!DOCTYPE a [<!ENTITY x 'muito'>]><a b='&x;'/>", "<!DOCTYPE a SYSTEM 'a.dtd'><a>&x;</a>", "", "<a/><b/>"})
        EXPECT_THROW(documento.LoadFromXML(xml), EXMLDocError) << xml;
    EXPECT_THAT(ErroDe([&] { documento.LoadFromXML("<a>\n<b></a>"); }), HasSubstr("linha 2"));
    // None of the failed loads touched the earlier document, and the default attribute from its
    // DTD was not added.
    EXPECT_EQ(documento.XML(), "<a>1</a>");
}
