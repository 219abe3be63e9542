/*
 * Gives testers buttons beside elements of the running game, for changing currencies, boosts,
 * lives and points and for ending matches. A script describes its buttons as QAMethod entries, and
 * the base class hands them to the ManualTestManager in Start. A press calls back into the script,
 * which passes the change on to the game, for example through Purse, RunningMatch or the flow of
 * the older board. Some scripts read other components from their own Node, so they must sit on the
 * element that QaScriptAttacher chooses for them.
 */
using System.Numerics;
using Stagix;
using Varnolo.Core.Timing;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Offers;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Online;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Online;

namespace Varnolo.Debug.Qa;

/// <summary>The base class of scripts that show buttons beside the game element that they are attached to.</summary>
internal abstract class QAScript : Stagelet
{
    /// <summary>
    /// The overrides build new entries whenever this is read, and Start reads it a single time.
    /// </summary>
    protected abstract IEnumerable<QAMethod> Buttons { get; }

    protected override void Start()
    {
        // Buttons are registered only here, without a retry: if the manager is missing or
        // unavailable at this moment, the script adds none.
        if (ManualTestManager.Instance is not { IsAvailable: true } manager) return;
        foreach (var button in Buttons) manager.AddQAButton(button);
    }
}

/// <summary>Adds and removes a currency. Each press shortly after the previous one doubles the amount.</summary>
internal sealed class CurrencyQAScript(string currency, int amount) : QAScript
{
    private const double DoublingSeconds = .5;

    /// <summary>
    /// Negative infinity makes the gap before the first press infinite, so that press can't count
    /// as a quick repeat.
    /// </summary>
    private double _lastTime = double.NegativeInfinity;
    /// <summary>
    /// A long, because the capped value is doubled before it is capped again, and is then
    /// multiplied by the amount. Both products can exceed an int but fit here.
    /// </summary>
    private long _multiplier = 1;

    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("+", nameof(IncreaseCurrency), this, IncreaseCurrency, AbsoluteOffset: new(50, 30)),
        new("-", nameof(DecreaseCurrency), this, DecreaseCurrency, AbsoluteOffset: new(-50, 30)),
    ];

    public void IncreaseCurrency() => Purse.Add(currency, NextAmount());

    /// <summary>
    /// The amount is computed before the call, so this press counts towards the doubling whether or
    /// not anything is taken.
    /// </summary>
    public void DecreaseCurrency() => Purse.TakeIfAvailable(currency, NextAmount());

    /// <summary>
    /// Both buttons share the multiplier. With an amount of 10, presses at 0, 0.3, 0.6 and 1.5
    /// seconds give 10, 20, 40 and 10, and a quick "-" after a first "+" takes 20. A gap of exactly
    /// half a second already resets it.
    /// </summary>
    private int NextAmount()
    {
        var now = Stage.Clock.Time;
        _multiplier = now - _lastTime < DoublingSeconds ? Math.Min(_multiplier * 2, int.MaxValue) : 1;
        _lastTime = now;
        return (int)Math.Min(_multiplier * amount, int.MaxValue);
    }
}

/// <summary>Adds and removes the boost whose button it is attached to.</summary>
internal sealed class PowerupQAScript(BoostKind boost) : QAScript
{
    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("+", nameof(IncreasePowerupAmount), this, IncreasePowerupAmount, AbsoluteOffset: new(0, -50)),
        new("-", nameof(DecreasePowerupAmount), this, DecreasePowerupAmount, AbsoluteOffset: new(0, 50)),
    ];

    public void IncreasePowerupAmount() => Change(1);

    public void DecreasePowerupAmount() => Change(-1);

    /// <summary>
    /// Passes the same signed step to the purse and to the current match, so that both move
    /// together. The display is refreshed after the purse has changed, and is skipped if the node
    /// isn't below an InventoryDisplaySet.
    /// </summary>
    private void Change(int amount)
    {
        Purse.AddBoost(boost, amount);
        Node.GetAbove<InventoryDisplaySet>()?.UpdateDisplay();
        GameServices.Find<BoosterPurchaseService>()!.AddToCurrentMatch(boost.PowerupId, amount);
    }
}

/// <summary>Wins or loses the current match.</summary>
internal sealed class VictoryQAScript : QAScript
{
    /// <summary>
    /// Shared by both buttons. Only the additional absolute offset of "Lose" keeps the two apart.
    /// </summary>
    private static readonly Vector2 ButtonOffset = new(.4f, -.3f);

    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("Win", nameof(Win), this, Win, RelativeOffset: ButtonOffset) { ShouldShow = IsPlaying },
        new("Lose", nameof(Lose), this, Lose, AbsoluteOffset: new(0, 60), RelativeOffset: ButtonOffset) { ShouldShow = IsPlaying },
    ];

    public void Win() => End(isWon: true);

    public void Lose() => End(isWon: false);

    /// <summary>
    /// Comparing with true makes a missing GameModeManager count as not playing, which hides both
    /// buttons.
    /// </summary>
    private static bool IsPlaying() => GameServices.Find<GameModeManager>()?.IsInGame == true;

    private static void End(bool isWon)
    {
        var result = isWon ? "Win" : "Lose";
        // Only the message depends on the board. Both kinds of match end through the same call
        // below.
        Log.Info(RunningMatch.IsOnOlderBoard
            ? $"[VictoryQAScript] Using legacy Force{result} method"
            : $"[VictoryQAScript] Board rebuild enabled, sending VictorySignal for {result}");
        RunningMatch.End(isWon);
    }
}

/// <summary>Adds and removes points in a match on the older board, and ends its rounds.</summary>
internal sealed class PointRankQAScript : QAScript
{
    private const int Step = 20;

    /// <summary>
    /// The conditions are lambdas, so the flow is looked up when they are evaluated, not when the
    /// list is built.
    /// </summary>
    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("+", nameof(IncreasePointRank), this, IncreasePointRank, AbsoluteOffset: new(100, 50)) { ShouldShow = () => Flow.IsPlaying },
        new("-", nameof(DecreasePointRank), this, DecreasePointRank, AbsoluteOffset: new(-100, 50)) { ShouldShow = () => Flow.IsPlaying },
    ];

    /// <summary>The player's points.</summary>
    public int RankAmount
    {
        get => Flow.Points.Total;
        set
        {
            // Points can only be added, so the setter adds the difference: with a total of 50,
            // setting 80 adds 30 and setting 20 adds -30.
            var missingPoints = value - Flow.Points.Total;
            AddPoints(missingPoints);
        }
    }

    /// <summary>
    /// Looked up anew on each use, and requires a board on the same node.
    /// </summary>
    private BoardFlow Flow => Node.Get<LegacyBoard.Board>()!.Flow;

    public void IncreasePointRank() => AddPoints(Step);

    public void DecreasePointRank() => AddPoints(-Step);

    public void AddPoints(int amount) => Flow.Points.Add(amount);

    public Rank GetRank(int amount) => Flow.Points.GetRank(amount);

    public void AnnounceBrilliantMove() => Flow.Encouragements.AnnounceBrilliantMove();

    /// <summary>Declares the round a draw, if a turn is in progress.</summary>
    public void Tie() => Decide(null);

    public void DeclareVictor() => Decide(Flow.Players[0]);

    private void Decide(Player? winner)
    {
        // Outside a turn the request is dropped silently. A null winner stands for a draw, which
        // is passed with the same victory type as a win.
        if (Flow.IsTurn) Flow.Decide(winner, VictoryType.Difference);
    }
}

/// <summary>Adds buttons to search for an online opponent and to abort the match.</summary>
internal sealed class QAStartPvP : QAScript
{
    private static readonly TimeSpan BotDelay = TimeSpan.FromSeconds(10);

    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("FindMatch", nameof(FindMatch), this, FindMatch, RelativeOffset: new(0, -.15f)) { ShouldShow = () => Node.Get<PvPMenu>()!.IsShowing },
        new("AbortMatch", nameof(AbortMatch), this, AbortMatch, RelativeOffset: new(0, -.05f)) { ShouldShow = () => PlayedBoard != null },
    ];

    /// <summary>The older board while a match is being played on it, otherwise null.</summary>
    private LegacyBoard.Board? PlayedBoard => Stage.Scenes.FindFirst<LegacyBoard.Board>() is { GameMode.InGame: true } board ? board : null;

    /// <summary>
    /// The search isn't awaited, so LogFailure is attached to report its failure. Without a
    /// PvPManager the whole chain is skipped.
    /// </summary>
    public void FindMatch() => GameServices.Find<PvPManager>()?.FindStranger(BotDelay, CancellationToken.None).LogFailure("[QAStartPvP] Matchmaking failed");

    public void AbortMatch()
    {
        // The board is looked up again on the press, so nothing happens if the match has ended
        // since the button was shown.
        PlayedBoard?.NetworkedGameManager.AbortGame();
    }
}

/// <summary>Gives infinite lives for a limited time.</summary>
internal sealed class LivesQA : QAScript
{
    /// <summary>
    /// The number in a label repeats the argument that its method passes to the purse, so change
    /// both together.
    /// </summary>
    protected override IEnumerable<QAMethod> Buttons =>
    [
        new("∞30", nameof(SetInfiniteFor30), this, SetInfiniteFor30, AbsoluteOffset: new(-100, 0)),
        new("∞180", nameof(SetInfiniteFor180), this, SetInfiniteFor180, AbsoluteOffset: new(-100, -50)),
    ];

    public void SetInfiniteFor30() => Purse.SetInfiniteLives(30);

    public void SetInfiniteFor180() => Purse.SetInfiniteLives(180);
}
