using System.Globalization;
using System.Reflection;
using Stagix;
using Varnolo.Languages;
using Varnolo.Tests.Languages;
using Xunit.v3;

[assembly: ResetLanguage]

namespace Varnolo.Tests.Languages;

/// <summary>Switches back to English before each test. The language belongs to the process, so a test that changes it would affect the next one.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class ResetLanguageAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo methodUnderTest, IXunitTest test)
    {
        if (Translator.Locale == Locale.English) return;
        Translator.SetLanguage(Locale.English);
        PlayerCulture.Current = CultureInfo.InvariantCulture;
    }
}
