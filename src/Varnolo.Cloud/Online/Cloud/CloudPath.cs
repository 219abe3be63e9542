namespace Varnolo.Online.Cloud;

/// <summary>
/// The path of a document or collection in the cloud, for example "user_saves/abc". Every name is escaped, so an id that contains a slash can't lead to another
/// document.
/// </summary>
public readonly record struct CloudPath
{
    // The length is limited because databases have indexes for paths.
    private const int MaxLength = 2000, MaxNameLength = 1000;

    private readonly string? _text;

    private CloudPath(string text) => _text = text;

    public static readonly CloudPath Root = new("");

    /// <summary>Creates a path in which collections and ids alternate. The first name can start with a slash, as it does in some constants.</summary>
    public static CloudPath Of(string first, params ReadOnlySpan<string> others)
    {
        var path = Root.Child(first.StartsWith('/') ? first[1..] : first);
        foreach (var name in others) path = path.Child(name);
        return path;
    }

    /// <summary>Parses a path in the form returned by <see cref="ToString"/>.</summary>
    public static CloudPath Parse(string text)
    {
        if (text.Length > MaxLength) throw new CloudException(CloudError.InvalidArgument, "The path is too long");
        return NestingLimit.Split(text.Trim('/'), '/')
            .Where(static name => name.Length > 0)
            .Aggregate(Root, static (path, name) => path.Child(Uri.UnescapeDataString(name)));
    }

    public CloudPath Child(string name)
    {
        if (name is not { Length: > 0 and <= MaxNameLength } || name.Contains('\0'))
            throw new CloudException(CloudError.InvalidArgument, "A name in the path is missing, too long or invalid");
        var text = IsRoot ? Uri.EscapeDataString(name) : $"{_text}/{Uri.EscapeDataString(name)}";
        if (text.Length > MaxLength) throw new CloudException(CloudError.InvalidArgument, "The path is too long");
        NestingLimit.Check(text.Count('/') + 1);
        return new(text);
    }

    public bool IsRoot => string.IsNullOrEmpty(_text);

    /// <summary>The last name, or null for the root.</summary>
    public string? Name => Names.LastOrDefault();

    /// <summary>The path without its last name. The root is its own parent.</summary>
    public CloudPath Parent
    {
        get
        {
            var text = ToString();
            var lastSlash = text.LastIndexOf('/');
            return lastSlash > 0 ? new(text[..lastSlash]) : Root;
        }
    }

    public string[] Names => [.. ToString().Split('/', StringSplitOptions.RemoveEmptyEntries).Select(Uri.UnescapeDataString)];

    public override string ToString() => _text ?? "";
}
