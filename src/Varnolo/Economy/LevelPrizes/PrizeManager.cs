using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Prizes;

namespace Varnolo.Economy.LevelPrizes;

/// <summary>Determines the prizes for one type of game before the results are shown, and grants them on request.</summary>
public abstract partial class PrizeManager() : BaseService(autoInitialize: true), IPrizeManager, GameModeManager.GameResultPreparationListener
{
    public interface PrizesClaimedListener
    {
        void OnPrizesClaimed(IReadOnlyList<Prize> prizes);
    }

    private readonly ListenerList<PrizesClaimedListener> _prizesClaimedListeners = new(nameof(PrizeManager));
    /// <summary>The prizes of each game, by its ID.</summary>
    private readonly Dictionary<string, List<Prize>> _gamePrizes = [];

    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] protected partial PrizeService PrizeService { get; }

    /// <summary>A set of modifiers, each of which can change the list of a game's prizes, for example to add a bonus.</summary>
    public Affect<List<Prize>>.Set PrizeAffectSet { get; } = new();

    /// <summary>Selects the games that this manager handles.</summary>
    protected abstract GameParametersCondition GameParametersCondition { get; }

    public void AddPrizesClaimedListener(PrizesClaimedListener listener) => _prizesClaimedListeners.AddOnce(listener);

    public void RemovePrizesClaimedListener(PrizesClaimedListener listener) => _prizesClaimedListeners.Remove(listener);

    /// <summary>Determines the prizes for a finished game, and adds them to its results.</summary>
    public GameResults OnGameResultPreparation(GameResults results)
    {
        var prizes = GetPrizes(results);
        RememberPrizes(results.Parameters.GameId, prizes);
        return results with { Prizes = prizes };
    }

    /// <summary>Returns the prizes of a game, whether they have been claimed or not. Empty if none have been determined.</summary>
    public List<Prize> GetClaimedPrizes(string? gameId) => OnGetClaimedPrizes(FindPrizes(gameId) ?? []);

    /// <summary>Grants the prizes that were determined for this game.</summary>
    public void ClaimPrizes(GameResults results) => ClaimPrizes(FindPrizes(results.Parameters.GameId) ?? []);

    public void ClaimPrizes(List<Prize> prizes)
    {
        PrizeService.Claim(prizes);
        _prizesClaimedListeners.Notify(prizes, static (listener, claimed) => listener.OnPrizesClaimed(claimed));
    }

    /// <summary>Determines the prizes for a game, without granting them.</summary>
    protected abstract List<Prize> GetPrizes(GameResults results);

    /// <summary>Called by <see cref="GetClaimedPrizes"/> to convert the prizes that it returns.</summary>
    protected virtual List<Prize> OnGetClaimedPrizes(List<Prize> prizes) => prizes;

    /// <summary>Returns the prizes of a game, or null if they haven't been determined yet.</summary>
    protected List<Prize>? FindPrizes(string? gameId) => _gamePrizes.GetValueOrDefault(gameId ?? "");

    protected void RememberPrizes(string? gameId, List<Prize> prizes) => _gamePrizes[gameId ?? ""] = prizes;

    protected override Task OnInitialize()
    {
        GameModeManager.AddGameResultPreparationListener(this, GameParametersCondition);
        return PrizeService.Initialize();
    }
}
