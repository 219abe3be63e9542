/*
 * Gives CosmeticsService the catalogues of boards and stones, each a remote config with its own
 * paths. The providers only expose the list in their data, and the interface supplies the lookup
 * by id for both.
 */
using System.Diagnostics.CodeAnalysis;
using Varnolo.Config;

namespace Varnolo.Economy.Cosmetics;

/// <summary>The catalogue of one type of skin.</summary>
public interface ICosmeticsDataProvider<TCosmetic> : IRemoteConfig where TCosmetic : Cosmetic
{
    IReadOnlyList<TCosmetic> All { get; }

    /// <summary>
    /// Scans the list in order, so the first entry wins if an id occurs twice. As a default
    /// interface method, it can't be called on a variable of a provider class, only through the
    /// interface.
    /// </summary>
    bool TryGetCosmeticByID(string id, [NotNullWhen(true)] out TCosmetic? found)
    {
        found = All.FirstOrDefault(cosmetic => cosmetic.Id == id);
        return found != null;
    }
}

public interface IBoardCosmeticsDataProvider : ICosmeticsDataProvider<BoardCosmetic>;

internal interface IStoneCosmeticsDataProvider : ICosmeticsDataProvider<StoneCosmetic>;

internal sealed class BoardCosmeticsDataProvider : RemoteConfig<BoardCosmeticsDataProvider, BoardCosmeticData>, IBoardCosmeticsDataProvider
{
    private BoardCosmeticsDataProvider() { }

    public IReadOnlyList<BoardCosmetic> All => Data.BoardCosmetics;

    protected override string DataPath => "Data/BoardCosmetics";
    protected override string RemoteConfigPath => "boardCosmetics";
}

internal sealed class StoneCosmeticsDataProvider : RemoteConfig<StoneCosmeticsDataProvider, StoneCosmeticData>, IStoneCosmeticsDataProvider
{
    private StoneCosmeticsDataProvider() { }

    public IReadOnlyList<StoneCosmetic> All => Data.StoneCosmetics;

    protected override string DataPath => "Data/StoneCosmetics";
    protected override string RemoteConfigPath => "stoneCosmetics";
}
