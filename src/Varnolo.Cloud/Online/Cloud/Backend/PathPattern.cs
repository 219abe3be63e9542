namespace Varnolo.Online.Cloud.Backend;

/// <summary>A pattern for the paths of documents, for example "user_saves/{player}". A name in braces stands for any name.</summary>
internal sealed class PathPattern(string text)
{
    private readonly string[] _names = text.Split('/');

    /// <param name="isCollection">Whether the names are those of a collection. In that case, the pattern's last name stands for the documents in it.</param>
    /// <remarks>Must be fast, because it runs several times for each request.</remarks>
    public bool Fits(string[] names, bool isCollection)
    {
        if (names.Length != (isCollection ? _names.Length - 1 : _names.Length)) return false;
        for (var i = 0; i < names.Length; i++)
            if (_names[i][0] != '{' && names[i] != _names[i]) return false;
        return true;
    }

    /// <summary>Returns the name that a placeholder such as "{player}" stands for, or null if the path has none there.</summary>
    public string? Find(string placeholder, string[] names)
    {
        var position = Array.IndexOf(_names, placeholder);
        return position >= 0 && position < names.Length ? names[position] : null;
    }
}
