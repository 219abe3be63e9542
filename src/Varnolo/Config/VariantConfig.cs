using System.Collections.Frozen;

namespace Varnolo.Config;

/// <summary>One variant of a live event or offer.</summary>
public interface ILiveEventVariantData
{
    /// <summary>The id of the variant in the schedule, in saves and in reports.</summary>
    string VariantID { get; }

    /// <summary>Decides which variant runs if several could. The lowest value wins.</summary>
    int Priority { get; }

    /// <summary>Only players whose next level is at least this one see the variant.</summary>
    int MinLevel { get; }

    /// <summary>Only players whose next level is at most this one see the variant.</summary>
    int MaxLevel { get; }

    /// <summary>How often a player can complete the variant, or 0 for no limit. Each kind of event counts this differently.</summary>
    int FulfillLimit { get; }
}

public interface ILiveEventConfigProvider
{
    /// <summary>Looks up a variant by id. Returns false and an empty variant if the table doesn't contain it.</summary>
    bool GetVariantData(string? variantID, out ILiveEventVariantData variantData);

    /// <summary>Returns all variants in the order of the table.</summary>
    IReadOnlyList<ILiveEventVariantData> GetAllVariantData();
}

/// <summary>A table of variants, with an index by id.</summary>
public abstract class VariantConfig<TConfig, TConfigData, TVariant> : RemoteConfig<TConfig, TConfigData>, ILiveEventConfigProvider
    where TConfig : class
    where TConfigData : class, new()
    where TVariant : class, ILiveEventVariantData, new()
{
    private static readonly TVariant EmptyVariant = new();

    // Always replace the whole dictionary, because tables are loaded on other threads.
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
        variant = _variants.GetValueOrDefault(id ?? "", EmptyVariant);
        return variant != EmptyVariant;
    }

    protected override void OnLoadedData()
    {
        var variants = new Dictionary<string, TVariant>();
        foreach (var variant in Variants)
        {
            var isAdded = variant.VariantID.Length > 0 && variants.TryAdd(variant.VariantID, variant);
            if (!isAdded) Log.Error($"[{ConfigTypeName}] Skipped variant '{variant.VariantID}': its id is empty or a duplicate");
        }
        _variants = variants.ToFrozenDictionary();
    }
}
