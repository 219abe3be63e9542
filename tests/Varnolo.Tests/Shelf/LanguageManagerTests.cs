using Stagix;
using Varnolo.Languages;
using Varnolo.Languages.Scenes;
using Varnolo.Tests.Languages;

namespace Varnolo.Tests.Shelf;

public class LanguageManagerTests
{
    private static readonly TextStyle Small = new(20), Middle = new(30), Large = new(40);

    private readonly Label _one = Say("Hello", Small), _two = Say("Hello", Large), _number = Say("12.5%", Small), _kept = Say("Mira", Small);
    private readonly LanguageManager _manager = new() { FontConversions = [new("pl", Small, Middle), new("pl", Middle, Large)] };
    private readonly Sign _sign = new() { Lines = [new() { Words = "Look" }] };

    [Fact]
    public void Identical_texts_share_one_phrase_and_can_be_restored()
    {
        using var speech = new Speech("en");
        using var host = Show();
        _manager.CollectTranslationTargets();
        _manager.CollectTranslationTargets();
        Assert.Equal(["Look", "Hello"], _manager.PhraseSet.Phrases.Select(static phrase => phrase.Text));
        Assert.Equal("Lines-0.Words", _manager.PhraseSourceSet.PhraseSources[0].PhraseSourcePaths.Single().FieldPath);

        var ids = _manager.PhraseSet.GetIds();
        var polish = new Language
        {
            LanguageCode = "pl",
            Translations = [new(ids[0], "Patrz"), new(ids[1], "")],
        };
        _manager.SetLanguage(polish);
        _manager.SetLanguage(polish);
        Assert.Equal(("", "", "12.5%", "Mira", "Patrz"), (_one.Text, _two.Text, _number.Text, _kept.Text, _sign.Lines[0].Words));
        Assert.Equal((Large, Small, "pl"), (_one.Style, _number.Style, Translator.Locale.Code));
        Assert.Equal(Middle, Translator.Translate(Small));

        _manager.SetLanguage(null);
        Assert.Equal(("Hello", "Look", Small, "en"), (_one.Text, _sign.Lines[0].Words, _one.Style, Translator.Locale.Code));

        // Text that the game has set since is kept.
        _one.Phrase = CombinedText.Untranslated("Bye");
        _manager.ResetLanguage();
        Assert.Equal("Bye", _one.Text);
    }

    [Fact]
    public void Without_collected_phrases_the_texts_themselves_are_translated()
    {
        using var speech = new Speech("en");
        using var host = Show();
        _manager.SetLanguage(new() { LanguageCode = "pl", Translations = [new("Hello", "Witaj"), new("Look", "Patrz")] });
        _manager.TranslateByText();
        Assert.Equal(("Witaj", "Witaj", "12.5%", "Mira", "Patrz"), (_one.Text, _two.Text, _number.Text, _kept.Text, _sign.Lines[0].Words));
        _manager.SetLanguage(null);
        Assert.Equal(("Hello", "Look"), (_one.Text, _sign.Lines[0].Words));
    }

    private static Label Say(string text, TextStyle style) => new(CombinedText.Untranslated(text), style);

    private HeadlessHost Show()
    {
        var host = new HeadlessHost();
        host.Stage.Scenes.Show("Small", [
            new("Manager") { _manager, _sign },
            new("One") { _one },
            new("Two") { _two },
            new("Number") { _number },
            new("Kept") { new ExcludeFromTranslation(), new Stagenode("Name") { _kept } },
        ]);
        host.Step();
        return host;
    }

    private sealed class Sign : Stagelet
    {
        public List<Line> Lines { get; set; } = [];
    }

    private sealed class Line
    {
        [TranslateField] public string Words { get; set; } = "";
    }
}
