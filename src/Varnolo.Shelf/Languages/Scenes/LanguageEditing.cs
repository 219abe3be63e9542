namespace Varnolo.Languages.Scenes;

/// <summary>Changes what a language says, before it has said anything. A new text replaces that of the same phrase.</summary>
internal static class LanguageEditing
{
    extension(Language language)
    {
        public void AddTranslation(Translation translation)
        {
            var place = language.Translations.FindIndex(known => known.PhraseId == translation.PhraseId);
            if (place < 0) language.Translations.Add(translation);
            else language.Translations[place] = translation;
        }

        /// <summary>They come last, in their order.</summary>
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
