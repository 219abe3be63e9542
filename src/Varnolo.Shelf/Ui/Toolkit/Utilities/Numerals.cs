using Varnolo.Core.Services;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>The numerals for levels. Levels beyond the end of the list are shown as digits.</summary>
public sealed class Numerals(IReadOnlyList<string> numerals) : Singleton
{
    private static Numerals? _instance;

    public static string Get(int index) => _instance?.Find(index) ?? $"{index + 1}";

    public void Initialize() => _instance = this;

    private string? Find(int index) => index >= 0 && index < numerals.Count ? numerals[index] : null;
}
