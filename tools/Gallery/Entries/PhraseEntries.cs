/*
 * Shows one sample popup in several languages, to check plural forms, text direction and script.
 * Each language is an entry that carries its own translations for the same four sample keys. Build
 * is common to them and names texts by key, so the differences on screen come from the entry's
 * language. A key used in Build therefore needs a translation in Create.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Languages;
using Varnolo.Ui.Widgets;

namespace Gallery;

/// <summary>Phrases in languages whose plurals, reading direction or script differ from English.</summary>
static class PhraseEntries
{
    /// <summary>
    /// Covers the plural forms: under Arabic rules 0, 1, 2, 5, 11 and 100 pick the six forms in
    /// turn, while Polish has one form for 1, another for 2 and a third for 5 and 11.
    /// </summary>
    private static readonly int[] Amounts = [0, 1, 2, 5, 11, 100, 1250];

    public static readonly Entry[] All =
    [
        Create(
            "ar", "_{@1}_ في المقدمة!", "_{@1|لا أحجار|حجر واحد|حجران|_{@1}_ أحجار|_{@1}_ حجرًا|_{@1}_ حجر}_", "الإعدادات",
            "استرح قليلًا ثم أكمل اللعب من حيث توقفت. كل ما ربحته محفوظ لك."),
        Create("ja", "_{@1}_がリード！", "石_{@1}_個", "設定", "直前の対局を再開。獲得した宝石は全部残っています。"),
        Create(
            "pl", "_{@1}_ prowadzi!", "_{@1}_ _{@1|kamień|kamienie|kamieni}_", "USTAWIENIA", "Odpocznij chwilę i graj dalej. Wszystko, co już masz, zostaje."),
    ];

    /// <summary>
    /// The code must be one that Locale knows: a null from Find throws here, while All is being
    /// initialised.
    /// </summary>
    private static Entry Create(string code, string lead, string stones, string title, string text) =>
        new($"phrases-{code}", $"names, numbers and lines in {Locale.Find(code)!.Name}", Build)
        {
            Language = new()
            {
                LanguageCode = code,
                Translations = [new("sample.lead", lead), new("sample.stones", stones), new("sample.title", title), new("sample.text", text)],
            },
        };

    private static IEnumerable<Stagenode> Build()
    {
        yield return ArtEntries.Backdrop();
        yield return new PopupFrame(CombinedText.FromTable("sample.title"))
        {
            Body =
            [
                new Paragraph(CombinedText.FromTable("sample.lead", CombinedText.Untranslated("Mira"))),
                new Paragraph(CombinedText.FromTable("sample.lead", CombinedText.Untranslated("أمل"))),
                new Paragraph(CombinedText.Lines([.. Amounts.Select(static amount => CombinedText.FromTable("sample.stones", amount))])),
                new Paragraph(CombinedText.FromTable("sample.text")),
                new ProgressBar(10, 3),
                new TabRow(CombinedText.FromTable("sample.title"), CombinedText.Untranslated("Mira")).In(Rect.Around(0, 0, PopupFrame.ContentWidth, 104)),
            ],
            Main = new MainButton(CombinedText.FromTable("sample.title")) { Icon = IconArt.Check },
        };
    }
}
