using System.Globalization;
using Stagix;
using Varnolo.Languages;

namespace Varnolo.Tests.Languages;

/// <summary>Sets the language of the game until it's disposed.</summary>
sealed class Speech : IDisposable
{
    public Speech(string code) => Translator.Speak(Locale.Find(code)!);

    public void Dispose()
    {
        Translator.Speak(Locale.English);
        PlayerCulture.Current = CultureInfo.InvariantCulture;
    }
}
