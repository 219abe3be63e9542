using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;

namespace Varnolo.Players.Prizes;

// What other classes implement to take part in giving or displaying prizes.
public sealed partial class Prize
{
    public const string ColorContext = "color";

    private readonly List<ClaimListener> _claimListeners = [];

    /// <summary>Notified when the player gets the prize.</summary>
    public interface ClaimListener
    {
        void OnClaim(Prize prize);
    }

    /// <summary>Remembers which unique prizes the player has claimed.</summary>
    public interface UniquePrizeClaimer
    {
        /// <summary>The IDs of all claimed prizes, oldest first.</summary>
        IEnumerable<string> ClaimedPrizes { get; }

        void Claim(string uniquePrizeId);
        bool IsClaimed(string uniquePrizeId);
        void Forget(IReadOnlySet<string> uniquePrizeIds);
    }

    /// <summary>A bonus that adds prizes to those of a game, for example a percentage of the gems.</summary>
    public interface Source
    {
        Descriptor GetSourceDescriptor();
    }

    /// <summary>How a bonus is displayed next to its prizes.</summary>
    public sealed record Descriptor(Sprite Sprite, Color Color);

    /// <summary>Decides whether a player may be offered more of a ware. Implemented by the ware's content, for example a boost.</summary>
    public interface MultiWareProviderAvailability
    {
        bool IsAvailable(PlayerProfile player, MultiWare multiWare);
    }

    /// <summary>Provides details for displaying a prize, by name. For example, a powerup provides its <see cref="ColorContext"/>.</summary>
    public interface ContextProvider
    {
        bool HasContext(string key);
    }

    public interface ContextProvider<out T> : ContextProvider
    {
        T GetContext(string key);
    }

    /// <summary>Providers for this prize. Their details replace those of its content.</summary>
    public List<ContextProvider> ContextProviders { get; private init; } = [];

    public void AddClaimListener(ClaimListener listener) => _claimListeners.AddUnique(listener);

    public void RemoveClaimListener(ClaimListener listener) => _claimListeners.Remove(listener);

    public void TriggerClaimListeners()
    {
        foreach (var listener in _claimListeners.ToArray()) listener.OnClaim(this);
    }
}
