using System.Numerics;
using Stagix;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Shows one player's powerups: how many are left, what they cost and which can be used now.</summary>
internal abstract class PowerupBar : Stagelet
{
    private static readonly BoostKind[] Kinds = [.. BoostKind.All, .. BoostKind.OlderOnly];

    private readonly int _seat;
    private bool _canBuyPowerups;

    /// <param name="seat">0 for the local player.</param>
    protected PowerupBar(Board board, int seat)
    {
        Board = board;
        _seat = seat;
        Displays = [.. Kinds.Select(kind => new BoostTouchable(kind, isOpponentBoost: seat > 0))];
        board.OnGameStarted += parameters =>
        {
            _canBuyPowerups = GameConditions.IsInGamePurchasingEnabled(parameters);
            Refresh();
        };
        board.OnPowerupsChanged += Refresh;
        board.Flow.OnChanged += Refresh;
    }

    protected Board Board { get; }

    protected BoostTouchable[] Displays { get; }

    /// <summary>The selected powerup, for which the player must choose a pit.</summary>
    public string? CurrentPowerup { get; protected set; }

    /// <summary>The owner of these powerups.</summary>
    protected Player Player => Board.Flow.Players[_seat];

    public BoostTouchable? Find(string? powerup) => Array.Find(Displays, display => display.Kind.PowerupId == powerup);

    protected void Refresh()
    {
        var flow = Board.Flow;
        var player = Player;
        var stock = player.Stock;
        Node.Active = stock?.Powerups.Any(IsShown) == true;
        if (stock == null || !Node.Active) return;
        foreach (var display in Displays)
        {
            var id = display.Kind.PowerupId;
            display.Node.Active = stock.Powerups.Contains(id) && IsShown(id);
            if (flow.Terms is { } terms) display.SetBoostCost(terms.FindPowerup(id)?.Cost ?? 0);
            display.SetState(new BoostStateData(display.Kind.Id)
            {
                InventoryCount = stock.Count(id),
                IsPlayable = flow.Powerups.FindTargets(player, id).Any(),
                IsPlayerTurn = flow.IsTurn && flow.ActivePlayer == player,
                IsSelected = CurrentPowerup == id,
                IsOtherBoostSelected = CurrentPowerup != null && CurrentPowerup != id,
                // Buttons never sell more of a boost that can be used once per game. So if nothing can be bought, treat all of them like that.
                IsOnePerGameBoost = !_canBuyPowerups,
            });
        }

        // The player's own powerups stay visible when they are used up.
        bool IsShown(string id) => player.IsPlayerControlled || stock?.Count(id) > 0;
    }

    protected Stagenode BuildBar(string name, Rect area, Vector2 buttonSize, LayoutGroup layout) => new(name, area)
    {
        layout,
        this,
        Displays.Select(display => new Stagenode(display.Kind.Id, Rect.Around(Vector2.Zero, buttonSize)) { display }),
    };
}
