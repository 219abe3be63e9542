namespace Varnolo.Languages.Scenes;

/// <summary>A piece of text from a scene, in the scene's original language.</summary>
internal sealed class Phrase
{
    public string Id { get; init; } = "";
    public string? Text { get; set; }

    /// <summary>Whether the text must not be translated.</summary>
    public bool SkipTranslation { get; init; }

    /// <summary>The IDs of the scenes that contain the text.</summary>
    public List<string> SceneIds { get; set; } = [];
    public string SceneName { get; init; } = "";
    public bool SceneIndependent { get; init; }
}

/// <summary>All phrases of a scene.</summary>
internal sealed class PhraseSet
{
    public string LanguageName { get; init; } = "";
    public string LanguageCode { get; init; } = "";
    public List<Phrase> Phrases { get; init; } = [];

    public string? GetText(string id) => Phrases.Find(phrase => phrase.Id == id)?.Text;

    public List<Phrase> GetTranslatablePhrases() => Phrases.FindAll(static phrase => !phrase.SkipTranslation);

    public List<string> GetIds() => GetTranslatablePhrases().ConvertAll(static phrase => phrase.Id);

    /// <summary>Adds phrases. If a phrase with the same ID exists, its text is replaced.</summary>
    public void AddPhrases(IEnumerable<Phrase> phrases)
    {
        foreach (var phrase in phrases)
        {
            var existing = Phrases.Find(candidate => candidate.Id == phrase.Id);
            if (existing == null)
            {
                Phrases.Add(phrase);
                continue;
            }
            existing.Text = phrase.Text;
            var hasNewScene = phrase.SceneIds.Except(existing.SceneIds).Any();
            if (hasNewScene) existing.SceneIds = [.. phrase.SceneIds.Union(existing.SceneIds)];
        }
    }
}
