using System.Collections;
using Stagix;
using Varnolo.Economy;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Results.Prizes;

/// <summary>Shows prizes below its node, either together or one after another. Equal prizes are combined.</summary>
/// <param name="prizeService">Filters out prizes that the player can't receive again.</param>
public sealed class PrizeDisplayManager(PrizeService? prizeService = null) : Stagelet
{
    /// <summary>Arranges the prizes. Must be attached to the manager's node or to one of its ancestors.</summary>
    public interface PrizeArrangement
    {
        void OnPrizeDisplayerCreated(PrizeDisplay displayer);
    }

    private const float StepSeconds = .5f;

    private readonly List<PrizeDisplay> _displays = [];

    /// <summary>The animation in which prizes appear one after another, and its callback. Null if there is none.</summary>
    private (Stageroutine Routine, Callback Completed)? _animation;

    public bool Animated { get; init; }

    /// <summary>Whether to show unique prizes that the player already has.</summary>
    public bool ShowClaimed { get; init; }
    public bool ClearOnDisable { get; init; } = true;

    /// <summary>All displays, including those that are still to appear.</summary>
    public IReadOnlyList<PrizeDisplay> PrizeDisplayers => _displays;

    /// <summary>Whether prizes are appearing one after another.</summary>
    public bool IsDisplayingAnimation => _animation != null;

    /// <summary>Adds prizes to those already shown. The returned callback is called once all of them are visible.</summary>
    public Callback DisplayPrizes(IEnumerable<Prize> prizes)
    {
        if (!ShowClaimed && prizeService != null) prizes = prizeService.FilterOutUniqueAndClaimed(prizes);
        List<PrizeDisplay> displays = [.. prizes.Select(AddOrMerge).Distinct()];
        if (!Animated || !Node.ActiveInTree || displays.Count == 0)
        {
            foreach (var display in displays) display.JustDisplay();
            Node.Active = true;
            return Callback.Instant;
        }
        SkipShowing();
        var completed = new Callback();
        _animation = (StartRoutine(Show(displays, completed)), completed);
        return completed;
    }

    /// <summary>Merges several lists of prizes into one, in which currencies are added up, and shows it like <see cref="DisplayPrizes"/>.</summary>
    public Callback MixAndDisplayPrizes(params IEnumerable<IEnumerable<Prize>> prizes)
    {
        if (prizeService == null) return DisplayPrizes(prizes.SelectMany(static list => list));
        // Leave out claimed prizes before currencies are added up, because they would otherwise be part of the sum.
        var mixedPrizes = ShowClaimed ? prizeService.Mix(prizes) : prizeService.MixAndFilter(prizes);
        return DisplayPrizes(mixedPrizes);
    }

    /// <summary>Shows all remaining prizes immediately.</summary>
    public void SkipShowing()
    {
        if (_animation is not { } animation) return;
        animation.Routine.Stop();
        foreach (var display in _displays) display.JustDisplay();
        _animation = null;
        animation.Completed.Call();
    }

    public void Clear()
    {
        foreach (var display in _displays) display.Node.Destroy();
        _displays.Clear();
    }

    protected override void OnDisable()
    {
        _animation = null;
        if (ClearOnDisable) Clear();
    }

    private IEnumerator Show(List<PrizeDisplay> displays, Callback completed)
    {
        foreach (var display in displays)
        {
            display.DisplayAnimated();
            yield return Wait.Seconds(StepSeconds);
        }
        yield return Wait.Seconds(displays[^1].GetAnimatedTime());
        _animation = null;
        completed.Call();
    }

    /// <summary>
    /// Returns the display for a prize. Equal prizes share a display, which shows a new prize with their total. The original prizes don't change, because they
    /// may still be claimed.
    /// </summary>
    private PrizeDisplay AddOrMerge(Prize prize)
    {
        if (_displays.Find(other => CanMerge(other.Prize, prize)) is { } same)
        {
            same.SetPrizeToDisplay(Add(same.Prize, prize));
            return same;
        }
        var display = new PrizeDisplay(prize);
        Node.Add((Stagenode)display);
        _displays.Add(display);
        FindArrangement()?.OnPrizeDisplayerCreated(display);
        return display;
    }

    private PrizeArrangement? FindArrangement()
    {
        for (Stagenode? node = Node; node != null; node = node.Parent)
            if (node.Get<PrizeArrangement>() is { } arrangement) return arrangement;
        return null;
    }

    private static bool CanMerge(Prize one, Prize other) => one.PrizeType == other.PrizeType && one.PrizeType switch
    {
        Prize.Type.Currency => one.CurrencyAmount.Currency is { } currency && currency == other.CurrencyAmount.Currency,
        Prize.Type.MultiWare => one.MultiWare.Ware == other.MultiWare.Ware,
        Prize.Type.Life => true,
        _ => false,
    };

    private static Prize Add(Prize one, Prize other) => one.PrizeType switch
    {
        Prize.Type.Currency => new(one.CurrencyAmount.Currency!.OfAmount((one.CurrencyAmount + other.CurrencyAmount).Value)),
        Prize.Type.MultiWare => new(one.MultiWare with { Amount = one.MultiWare.Amount + other.MultiWare.Amount }),
        _ => Prize.MakeLivesPrize(one.Lives + other.Lives),
    };
}
