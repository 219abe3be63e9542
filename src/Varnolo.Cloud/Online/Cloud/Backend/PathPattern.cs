namespace Varnolo.Online.Cloud.Backend;

/// <summary>Which paths are meant: names in braces stand for any name, "**" at the end for all that lies there and below.</summary>
internal sealed class PathPattern(string text)
{
    private readonly string[] _names = text.Split('/');

    public bool Fits(string[] names) =>
        (_names[^1] == "**" ? names.Length >= _names.Length - 1 : names.Length == _names.Length)
        && names.Zip(_names).All(static pair => pair.Second[0] is '{' or '*' || pair.First == pair.Second);

    /// <summary>Where a name in braces stands, or -1.</summary>
    public int Find(string name) => Array.IndexOf(_names, name);
}
