namespace Varnolo.Languages.Scenes;

/// <summary>
/// Changes the translations of a language. The language must not have been used yet, because it builds its lookup only once. A new
/// translation replaces the phrase's old one.
/// </summary>
internal static class LanguageEditing
{
    extension(Language language)
    {
        public void AddTranslation(Translation translation)
        {
            var index = language.Translations.FindIndex(existing => existing.PhraseId == translation.PhraseId);
            if (index < 0) language.Translations.Add(translation);
            else language.Translations[index] = translation;
        }

        /// <summary>Adds the translations at the end, in the given order.</summary>
        public void AddTranslations(IEnumerable<Translation> translations)
        {
            foreach (var translation in translations)
            {
                language.RemoveTranslations([translation.PhraseId]);
                language.Translations.Add(translation);
            }
        }

        public void RemoveTranslations(IReadOnlyCollection<string> phraseIds) =>
            language.Translations.RemoveAll(translation => phraseIds.Contains(translation.PhraseId));
    }
}
