using Stagix;

namespace Varnolo.Languages.Scenes;

// Collects the texts of a scene for its translators. This is only necessary when the scene has changed.
internal sealed partial class LanguageManager
{
    /// <summary>
    /// Collects all texts in the scene: adds the places that show them to the <see cref="PhraseSourceSet"/>, and the texts to the <see cref="PhraseSet"/>.
    /// Places with the same text share one phrase, which keeps its ID when its wording changes.
    /// </summary>
    public void CollectTranslationTargets()
    {
        var sources = PhraseSourceSet.PhraseSources;
        // CleanMissingTargets removes places that no longer exist.
        var hasMissingTarget = sources.Exists(static source => source.PhraseSourcePaths.Exists(static path => path.TargetObject.IsDestroyed));
        if (hasMissingTarget) Log.Error("A tracked phrase provider has been deleted or reference has been broken. A clean is required");
        PhraseSourceSet.AddPlaces([.. FindFields(), .. GetTranslatableTexts().Select(static label => new PhraseSourcePath(label))]);
        sources.RemoveAll(source => !IsTextTranslatable(source.GetText() ?? ""));
        PhraseSet.AddPhrases(sources.Select(source => new Phrase
        {
            Id = source.Id,
            Text = source.GetText(),
            SceneIds = [SceneId],
            SceneName = Node.Scene!.Name,
        }));
    }

    /// <summary>Removes the sources whose phrases no longer exist. Doesn't add any.</summary>
    public void SyncListWithPhraseSet() => PhraseSourceSet.PhraseSources.RemoveAll(source => PhraseSet.Phrases.TrueForAll(phrase => phrase.Id != source.Id));

    public void CleanMissingTargets() => PhraseSourceSet.CleanPaths();

    /// <summary>Logs how many components the loaded scenes contain. Returns nothing.</summary>
    public void GetAllStagemolds()
    {
        var components = Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false));
        Log.Info($"{components.Count()}");
    }

    /// <summary>Returns an empty translation for each phrase, as a template for a new language.</summary>
    public List<Translation> GetRawTranslations() => PhraseSet.GetIds().ConvertAll(static id => new Translation(id, ""));
}
