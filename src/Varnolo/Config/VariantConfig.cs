using System.Collections.Frozen;

namespace Varnolo.Config;

/// <summary>One of the forms that a live event or offer comes in.</summary>
public interface ILiveEventVariantData
{
    /// <summary>By which the schedule, saves and reports call it.</summary>
    string VariantID { get; }

    /// <summary>Of several that could run the smallest does.</summary>
    int Priority { get; }

    /// <summary>The next levels of the players who see it.</summary>
    int MinLevel { get; }
    int MaxLevel { get; }

    /// <summary>How often it may be taken, as each kind counts that; below 1 for always.</summary>
    int FulfillLimit { get; }
}

public interface ILiveEventConfigProvider
{
    /// <summary>Gives a blank variant when the table does not know the id.</summary>
    bool GetVariantData(string? variantID, out ILiveEventVariantData variantData);

    /// <summary>In the order of the table.</summary>
    IReadOnlyList<ILiveEventVariantData> GetAllVariantData();
}

/// <summary>A table of variants, with an index by their ids.</summary>
public abstract class VariantConfig<TConfig, TConfigData, TVariant> : RemoteConfig<TConfig, TConfigData>, ILiveEventConfigProvider
    where TConfig : class
    where TConfigData : class, new()
    where TVariant : class, ILiveEventVariantData, new()
{
    private static readonly TVariant Nothing = new();

    // Changed as a whole, since tables load on other threads.
    private volatile FrozenDictionary<string, TVariant> _variants = FrozenDictionary<string, TVariant>.Empty;

    protected abstract IReadOnlyList<TVariant> Variants { get; }

    public bool GetVariantData(string? variantID, out ILiveEventVariantData variantData)
    {
        var isFound = TryGetVariant(variantID, out var variant);
        variantData = variant;
        return isFound;
    }

    public IReadOnlyList<ILiveEventVariantData> GetAllVariantData() => Variants;

    protected bool TryGetVariant(string? id, out TVariant variant)
    {
        variant = _variants.GetValueOrDefault(id ?? "", Nothing);
        return variant != Nothing;
    }

    protected override void OnLoadedData()
    {
        var variants = new Dictionary<string, TVariant>();
        foreach (var variant in Variants)
            if (variant.VariantID.Length == 0 || !variants.TryAdd(variant.VariantID, variant))
                Log.Error($"[{ConfigTypeName}] A second variant calls itself '{variant.VariantID}'; the first one counts");
        _variants = variants.ToFrozenDictionary();
    }
}
