/*
 * Holds the language files, data tables and characters against the English phrases, and checks
 * that a save survives a restart in several languages. Read turns a language file into a
 * dictionary from phrase id to text. The first two tests collect problems in a query that must
 * stay empty, so a failure names the language and the phrase.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Varnolo.Art.Avatars;
using Varnolo.Languages;
using Varnolo.Match.Session.Sagas;

namespace Varnolo.Tests.Languages;

public partial class LanguageFileTests
{
    private static readonly string Resources = Path.Combine(AppContext.BaseDirectory, "Resources");

    /// <summary>
    /// Static fields are initialized from top to bottom and Read needs Resources, so this must stay
    /// below it.
    /// </summary>
    private static readonly Dictionary<string, string> English = Read(Locale.English);

    [GeneratedRegex(@"^[a-z]+(-[a-z]+)*\.[a-z0-9]+(-[a-z0-9]+)*$")]
    private static partial Regex Id { get; }

    [Fact]
    public void Every_language_contains_every_English_phrase() => Assert.Empty(
        from locale in Locale.All
        from id in English.Keys.Except(Read(locale).Keys)
        select $"{locale.Code} lacks {id}");

    /// <summary>
    /// Reports the first problem of each phrase. Plain placeholders are removed before the plural
    /// choices are examined; if "{@" is left after the choices are removed too, a placeholder is
    /// malformed. Each choice needs as many wordings between the bars as the language has plural
    /// forms.
    /// </summary>
    [Fact]
    public void Translations_have_the_same_placeholders_and_all_plural_forms() => Assert.Empty(
        from locale in Locale.All
        where locale != Locale.English
        from phrase in Read(locale)
        let problem = !English.TryGetValue(phrase.Key, out var original) ? "isn't an English phrase"
            : !GetPlaceholders(phrase.Value).SequenceEqual(GetPlaceholders(original)) ? "has different placeholders"
            : Combiner.IndexedPlaceHoldersConditionals.Replace(Combiner.IndexedPlaceHolder.Replace(phrase.Value, ""), "").Contains("{@")
                ? "has an incomplete placeholder"
            : Combiner.IndexedPlaceHoldersConditionals.Matches(Combiner.IndexedPlaceHolder.Replace(phrase.Value, ""))
                .Any(choice => choice.Groups["Wordings"].Value.Split('|').Length != locale.PluralFormCount) ? $"needs {locale.PluralFormCount} plural forms"
            : null
        where problem != null
        select $"{locale.Code}: {phrase.Key} {problem}");

    [Fact]
    public void Tables_and_characters_refer_only_to_existing_phrases()
    {
        // Text in a table counts as a phrase id only if it has the form of one and its part before
        // the dot is an English category. Other dotted text, such as a file name, is ignored.
        var categories = English.Keys.Select(static id => id.Split('.')[0]).ToHashSet();
        var referencedIds = Directory.EnumerateFiles(Path.Combine(Resources, "Data"), "*.json", SearchOption.AllDirectories)
            .SelectMany(static file => JToken.Parse(File.ReadAllText(file)) is JContainer table ? table.DescendantsAndSelf().OfType<JValue>() : [])
            .Where(static value => value.Type == JTokenType.String).Select(static value => (string)value!)
            .Where(text => Id.IsMatch(text) && categories.Contains(text.Split('.')[0]))
            .Concat(Bosses.All.Select(static boss => boss.ChallengeResponse));
        // The bosses' responses skip that filter, so a misspelled category fails here as well.
        Assert.Empty(referencedIds.Except(English.Keys));
        Assert.All(Cast.All.Concat(Cast.Newcomers), static character => Assert.True(character.Name.IsPhrase, character.Id));
    }

    [Theory]
    [InlineData("en")]
    [InlineData("tr")]
    [InlineData("ar")]
    public void A_save_loads_in_every_language(string code)
    {
        var folder = Directory.CreateTempSubdirectory("varnolo").FullName;
        using var language = new LanguageScope(code);
        // The first run has to end before the second opens the same folder. The level can then
        // come only from the stored files.
        using (var first = new GameRun(folder))
        {
            first.Save.MainSagaProgression.NextLevel = 1250;
            first.Quit();
        }
        using (var second = new GameRun(folder)) Assert.Equal(1250, second.State.NextLevel);
        Directory.Delete(folder, recursive: true);
    }

    private static Dictionary<string, string> Read(Locale locale)
    {
        var language = Language.Read(locale, Path.Combine(Resources, "Languages"));
        // ToDictionary throws if an id occurs twice, so a duplicate phrase also fails the tests.
        return language.Translations.ToDictionary(static phrase => phrase.PhraseId, phrase => language.GetTranslationText(phrase.PhraseId)!);
    }

    private static IEnumerable<string> GetPlaceholders(string text) =>
        Regex.Matches(text, @"_\{@(\d*)").Select(static match => match.Groups[1].Value).Distinct().Order();
}
