namespace Varnolo.Online.Cloud.Backend;

/// <summary>Which paths are meant: names in braces stand for any name, "**" at the end for all that lies there and below.</summary>
internal sealed class PathPattern(string text)
{
    private readonly string[] _names = text.Split('/');

    /// <remarks>It is asked several times for each call of a game.</remarks>
    public bool Fits(string[] names)
    {
        if (_names[^1] == "**" ? names.Length < _names.Length - 1 : names.Length != _names.Length) return false;
        for (var i = 0; i < Math.Min(names.Length, _names.Length); i++)
            if (_names[i][0] is not ('{' or '*') && names[i] != _names[i]) return false;
        return true;
    }

    /// <summary>Where a name in braces stands, or -1.</summary>
    public int Find(string name) => Array.IndexOf(_names, name);
}
