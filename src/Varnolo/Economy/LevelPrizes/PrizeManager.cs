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
    private readonly Dictionary<string, List<Prize>> _gamePrizes = [];

    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] protected partial PrizeService PrizeService { get; }

    /// <summary>The modifiers that change the list of a game's prizes, for example to add a bonus.</summary>
    public Affect<List<Prize>>.Set PrizeAffectSet { get; } = new();

    /// <summary>Selects the games that this manager handles.</summary>
    protected abstract GameParametersCondition GameParametersCondition { get; }

    public void AddPrizesClaimedListener(PrizesClaimedListener listener) => _prizesClaimedListeners.AddOnce(listener);

    public void RemovePrizesClaimedListener(PrizesClaimedListener listener) => _prizesClaimedListeners.Remove(listener);

    /// <summary>Determines the prizes for a finished game, and adds them to its results.</summary>
    public GameResults OnGameResultPreparation(GameResults results)
    {
        var prizes = GetPrizes(results);
        _gamePrizes[results.Parameters.GameId ?? ""] = prizes;
        return results with { Prizes = prizes };
    }

    /// <summary>Returns the prizes determined for a game, even before they're granted, or an empty list if the game is unknown.</summary>
    public List<Prize> GetClaimedPrizes(string? gameId) => OnGetClaimedPrizes(_gamePrizes.GetValueOrDefault(gameId ?? "", []));

    public void ClaimPrizes(GameResults results) => ClaimPrizes(_gamePrizes.GetValueOrDefault(results.Parameters.GameId ?? "", []));

    public void ClaimPrizes(List<Prize> prizes)
    {
        PrizeService.Claim(prizes);
        _prizesClaimedListeners.Notify(prizes, static (listener, claimed) => listener.OnPrizesClaimed(claimed));
    }

    /// <summary>Determines the prizes for a game, without granting them.</summary>
    protected abstract List<Prize> GetPrizes(GameResults results);

    /// <summary>Converts the prizes that <see cref="GetClaimedPrizes"/> returns.</summary>
    protected virtual List<Prize> OnGetClaimedPrizes(List<Prize> prizes) => prizes;

    protected bool IsPrepared(string? gameId) => _gamePrizes.ContainsKey(gameId ?? "");

    protected override Task OnInitialize()
    {
        GameModeManager.AddGameResultPreparationListener(this, GameParametersCondition);
        return PrizeService.Initialize();
    }
}
