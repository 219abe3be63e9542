/*
 * Turns the currency buffs on the balls in the players' loadouts into CurrencyBonus objects when a
 * game mode starts, and disposes of them when it ends. Start and OnDestroy register and remove the
 * listener that receives both calls.
 */
using Varnolo.Core.Services;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Loadouts;

namespace Varnolo.LegacyBoard;

/// <summary>Applies the buffs of the players' stones from the start of a game to its end.</summary>
internal sealed partial class BuffBoardManager(Board board) : StageletServiceReceiver, GameModeManager.GameModeListener
{
    private readonly List<CurrencyBonus> _buffInstances = [];

    [Injected] private partial GameModeManager GameModeManager { get; }

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters)
    {
        // Without a launcher or a PrizeManager there is nothing to add a bonus to, so the list
        // stays empty.
        if (parameters.Launcher?.GetPrizeManager() is not PrizeManager prizes) return;
        foreach (var player in board.Flow.Players)
        {
            if (player.Controller.Profile is not Loadout.LoadoutProvider owner) continue;
            var buffs = owner.GetLoadout().Balls.OfType<Ball>().SelectMany(static stone => stone.Buffs).OfType<CurrencyBonusBuff>();
            foreach (var buff in buffs) _buffInstances.Add(new CurrencyBonus(buff, prizes));
        }
    }

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        // A bonus also disposes itself once prizes are claimed, so this may be its second Dispose.
        _buffInstances.ForEach(static buff => buff.Dispose());
        _buffInstances.Clear();
    }

    protected override void Start() => GameModeManager.AddGameModeListener(this, GameConditions.IsBuffsEnabled);

    protected override void OnDestroy() => GameModeManager?.RemoveGameModeListener(this);
}
