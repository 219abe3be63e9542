namespace Varnolo.Online.Cloud.Backend;

/// <summary>A pattern for paths. A name in braces matches any name, and "**" at the end matches any number of further names.</summary>
internal sealed class PathPattern(string text)
{
    private readonly string[] _names = text.Split('/');

    /// <remarks>Must be fast, because it runs several times for each request.</remarks>
    public bool Fits(string[] names)
    {
        if (_names[^1] == "**" ? names.Length < _names.Length - 1 : names.Length != _names.Length) return false;
        for (var i = 0; i < Math.Min(names.Length, _names.Length); i++)
            if (_names[i][0] is not ('{' or '*') && names[i] != _names[i]) return false;
        return true;
    }

    /// <summary>The position of a name in braces, or -1.</summary>
    public int Find(string name) => Array.IndexOf(_names, name);
}
