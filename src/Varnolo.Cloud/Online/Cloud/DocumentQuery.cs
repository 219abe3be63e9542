namespace Varnolo.Online.Cloud;

public enum Comparison { Equal, Less, Greater, GreaterOrEqual }

/// <param name="Field">The path of the field, for example "multiplayerProfile.Trophies".</param>
public sealed record FieldFilter(string Field, Comparison Comparison, object? Value);

/// <summary>Selects documents of a collection. Skips documents in which a queried field is missing or has another type.</summary>
public sealed record DocumentQuery(CloudPath Collection)
{
    public IReadOnlyList<FieldFilter> Filters { get; private init; } = [];
    public string? Order { get; private init; }
    public bool IsDescending { get; private init; }
    public int? Limit { get; private init; }

    public DocumentQuery Where(string field, Comparison comparison, object? value)
    {
        if (value is double.NaN or float.NaN) throw new CloudException(CloudError.InvalidArgument, $"{field} can only be compared with a number");
        return this with { Filters = [.. Filters, new FieldFilter(field, comparison, CloudValue.From(value))] };
    }

    public DocumentQuery OrderBy(string field) => this with { Order = field, IsDescending = false };

    public DocumentQuery OrderByDescending(string field) => this with { Order = field, IsDescending = true };

    public DocumentQuery Take(int count) => this with { Limit = count };
}
