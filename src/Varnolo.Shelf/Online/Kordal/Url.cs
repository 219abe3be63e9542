namespace Varnolo.Online.Kordal;

/// <summary>A URL whose parameters keep their order.</summary>
internal sealed class Url(string url = "", params IEnumerable<Url.Parameter> parameters)
{
    public readonly record struct Parameter(string Key, string Value);

    private readonly List<Parameter> _parameters = [.. parameters];
    private string _url = url;

    public void SetUrl(string url) => _url = url;

    /// <summary>Changes the value of the first parameter with this name, or adds a new one.</summary>
    public void SetParameter(string key, string value)
    {
        var index = _parameters.FindIndex(parameter => parameter.Key == key);
        if (index < 0) _parameters.Add(new(key, value));
        else _parameters[index] = new(key, value);
    }

    public string BuildUrl()
    {
        if (_parameters.Count == 0) return _url;
        var pairs = _parameters.Select(static parameter => $"{Uri.EscapeDataString(parameter.Key)}={Uri.EscapeDataString(parameter.Value)}");
        var separator = _url.Contains('?') ? '&' : '?';
        return $"{_url}{separator}{string.Join('&', pairs)}";
    }
}
