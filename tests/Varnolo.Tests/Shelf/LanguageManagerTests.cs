/*
 * Tests two ways in which LanguageManager translates a scene and restores it. The first collects
 * phrases and finds translations by phrase ID; the second skips collecting and matches the texts
 * themselves in TranslateByText. ShowScene puts the manager, the labels and the sign from the
 * fields into a scene, and xUnit's new instance per test provides fresh ones. Translator.Locale is
 * static, so both tests open a LanguageScope first.
 */
using Stagix;
using Varnolo.Languages;
using Varnolo.Languages.Scenes;
using Varnolo.Tests.Languages;

namespace Varnolo.Tests.Shelf;

public class LanguageManagerTests
{
    private static readonly TextStyle Small = new(20), Middle = new(30), Large = new(40);

    private readonly Label _smallHello = MakeLabel("Hello", Small), _largeHello = MakeLabel("Hello", Large);
    private readonly Label _percentage = MakeLabel("12.5%", Small), _excluded = MakeLabel("Mira", Small);
    /// <summary>
    /// The conversions form a chain, Small to Middle and Middle to Large, so a style shows how many
    /// steps it has taken.
    /// </summary>
    private readonly LanguageManager _manager = new() { FontConversions = [new("pl", Small, Middle), new("pl", Middle, Large)] };
    private readonly Sign _sign = new() { Lines = [new() { Words = "Look" }] };

    [Fact]
    public void Scene_text_is_translated_and_restored_when_the_language_is_reset()
    {
        using var languageScope = new LanguageScope("en");
        using var host = ShowScene();
        _manager.CollectTranslationTargets();
        // Collecting again must not add duplicates. "Hello" is listed once although two labels
        // show it, and the number and the excluded name are left out.
        _manager.CollectTranslationTargets();
        Assert.Equal(["Look", "Hello"], _manager.PhraseSet.Phrases.Select(static phrase => phrase.Text));
        // The path consists of the list's field, the index and the field inside the item, and so
        // leads to Lines[0].Words.
        Assert.Equal("Lines-0.Words", _manager.PhraseSourceSet.PhraseSources[0].PhraseSourcePaths.Single().FieldPath);

        // The IDs follow the phrase order: ids[0] belongs to "Look" and ids[1] to "Hello". The
        // empty translation must appear as empty text and not fall back to "Hello".
        var ids = _manager.PhraseSet.GetIds();
        var polish = new Language
        {
            LanguageCode = "pl",
            Translations = [new(ids[0], "Patrz"), new(ids[1], "")],
        };
        _manager.SetLanguage(polish);
        // Repeating the call must not make the later reset restore Polish text instead of the
        // original.
        _manager.SetLanguage(polish);
        Assert.Equal("", _smallHello.Text);
        Assert.Equal("", _largeHello.Text);
        Assert.Equal("12.5%", _percentage.Text);
        Assert.Equal("Mira", _excluded.Text);
        Assert.Equal("Patrz", _sign.Lines[0].Words);
        // The label has taken both steps of the chain, while Translator.Translate(Small) below
        // takes one and gives Middle.
        Assert.Equal(Large, _smallHello.Style);
        Assert.Equal(Small, _percentage.Style);
        Assert.Equal("pl", Translator.Locale.Code);
        Assert.Equal(Middle, Translator.Translate(Small));

        _manager.SetLanguage(null);
        Assert.Equal("Hello", _smallHello.Text);
        Assert.Equal("Look", _sign.Lines[0].Words);
        Assert.Equal(Small, _smallHello.Style);
        Assert.Equal("en", Translator.Locale.Code);

        // Text that the game has set since is kept.
        _smallHello.Phrase = CombinedText.Untranslated("Bye");
        _manager.ResetLanguage();
        Assert.Equal("Bye", _smallHello.Text);
    }

    [Fact]
    public void Texts_are_translated_directly_if_no_phrases_were_collected()
    {
        using var languageScope = new LanguageScope("en");
        using var host = ShowScene();
        // The first argument is the source text here and not a phrase ID, because without
        // collecting there are no IDs to look up.
        _manager.SetLanguage(new() { LanguageCode = "pl", Translations = [new("Hello", "Witaj"), new("Look", "Patrz")] });
        _manager.TranslateByText();
        Assert.Equal("Witaj", _smallHello.Text);
        Assert.Equal("Witaj", _largeHello.Text);
        Assert.Equal("12.5%", _percentage.Text);
        Assert.Equal("Mira", _excluded.Text);
        Assert.Equal("Patrz", _sign.Lines[0].Words);
        _manager.SetLanguage(null);
        Assert.Equal("Hello", _smallHello.Text);
        Assert.Equal("Look", _sign.Lines[0].Words);
    }

    private static Label MakeLabel(string text, TextStyle style) => new(CombinedText.Untranslated(text), style);

    /// <summary>
    /// The caller has to dispose the returned host. The exclusion sits on the parent of the node
    /// with the label, so it must also cover child nodes.
    /// </summary>
    private HeadlessHost ShowScene()
    {
        var host = new HeadlessHost();
        host.Stage.Scenes.Show("Small", [
            new("Manager") { _manager, _sign },
            new("One") { _smallHello },
            new("Two") { _largeHello },
            new("Number") { _percentage },
            new("Kept") { new ExcludeFromTranslation(), new Stagenode("Name") { _excluded } },
        ]);
        host.Step();
        return host;
    }

    /// <summary>
    /// Covers text outside labels: a string inside a list of plain objects, marked with
    /// TranslateField.
    /// </summary>
    private sealed class Sign : Stagelet
    {
        public List<Line> Lines { get; set; } = [];
    }

    private sealed class Line
    {
        [TranslateField] public string Words { get; set; } = "";
    }
}
