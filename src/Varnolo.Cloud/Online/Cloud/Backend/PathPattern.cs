namespace Varnolo.Online.Cloud.Backend;

/// <summary>A pattern for paths. Names in braces match any name, and "**" at the end matches that place and everything below it.</summary>
internal sealed class PathPattern(string text)
{
    private readonly string[] _names = text.Split('/');

    /// <remarks>Called several times for each request of a game.</remarks>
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
