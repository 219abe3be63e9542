using System.Globalization;
using Stagix;
using Varnolo.Languages;

namespace Varnolo.Tests.Languages;

/// <summary>Sets the language of the game until it's disposed.</summary>
sealed class LanguageScope : IDisposable
{
    public LanguageScope(string code) => Translator.SetLanguage(Locale.Find(code)!);

    public void Dispose()
    {
        Translator.SetLanguage(Locale.English);
        PlayerCulture.Current = CultureInfo.InvariantCulture;
    }
}
