using System.Globalization;
using Stagix;
using Varnolo.Languages;

namespace Varnolo.Tests.Languages;

/// <summary>The game speaks a language for the time of a test.</summary>
sealed class Speech : IDisposable
{
    public Speech(string code) => Translator.Speak(Locale.Find(code)!);

    public void Dispose()
    {
        Translator.Speak(Locale.English);
        PlayerCulture.Current = CultureInfo.InvariantCulture;
    }
}
