namespace Varnolo.Match.Older;

/// <summary>What the last action did. Victory and loss are seen from the searching player's side.</summary>
[Flags]
public enum Tag
{
    None = 0,
    NextTurn = 1,

    /// <summary>The player moves again, because the sow has ended in their store. Also called a free move.</summary>
    FreeTurnRule = 2,

    /// <summary>The sow has captured stones.</summary>
    CaptureRule = 4,
    Victory = 8,
    Loss = 16,
    Tie = 32,
    Powerup = 64,

    /// <summary>The player to move can't complete their turn.</summary>
    Invalid = 128,
}

/// <summary>A sow, or a powerup used on a slot.</summary>
public readonly record struct MindAction(PowerupRule? Powerup, int Slot)
{
    public override string ToString() => $"{Powerup?.Id ?? "Sow"} {BoardRing.SideOf(Slot)}-{Slot % BoardState.SlotsPerSide}";
}

/// <summary>
/// A powerup that the search can use: its effect, its price, how many are left and, for <see cref="PowerupRule.Perk"/>, how many stones it takes.
/// </summary>
public readonly record struct MindPowerup(PowerupRule Rule, int Cost, int Uses, int Count = 1);

/// <summary>The settings that apply to a whole search.</summary>
public sealed record MindRules(int Target, bool HasCaptures = true, bool HasFreeTurns = true)
{
    /// <summary>The searching player's own powerups. The opponent's aren't considered.</summary>
    public MindPowerup[] Powerups { get; init; } = [];
}

/// <summary>A board as plain stone counts, with the actions that led to it. Each action creates a new board.</summary>
public sealed class MindBoard : ICandidateTurn
{
    private readonly MindRules _rules;

    /// <summary>
    /// The slots that a powerup on the player's own side has just changed, or null. Only these are considered for the next sow, because the player could have
    /// sown the others without the powerup.
    /// </summary>
    private int[]? _changedSlots;
    private bool _hasUsedBoost, _hasUsedPerk;
    private int _sowsThisTurn;

    private MindBoard(MindRules rules, int[] stones, int mindPlayer)
    {
        _rules = rules;
        Stones = stones;
        MindPlayer = mindPlayer;
    }

    /// <summary>The board before the last action. Null for the root, where a search starts.</summary>
    public MindBoard? Parent { get; private init; }

    /// <summary>The action that led from the parent to this board.</summary>
    public MindAction Action { get; private init; }

    public int[] Stones { get; }
    public int MindPlayer { get; }
    public int ActivePlayer { get; private set; }

    /// <summary>The number of turns since the root.</summary>
    public int Turns { get; private set; }

    /// <summary>What the last action did. Unless it has a special effect, it only ends the turn.</summary>
    public Tag Tags { get; internal set; } = Tag.NextTurn;
    public float Score { get; internal set; }

    /// <summary>Whether one of the actions tried on this board so far captures or earns a free move.</summary>
    public bool HasChildWithFreeOrCaptureMove { get; private set; }

    public int BoostsUsed { get; private set; }

    public bool IsOver => HasAny(Tag.Victory | Tag.Loss | Tag.Tie);
    public int StoreDifference => Stones[BoardRing.StoreOf(MindPlayer)] - Stones[BoardRing.StoreOf(1 - MindPlayer)];

    /// <summary>Whether a boost or a perk has been used since the root. These are the two kinds of powerups.</summary>
    public bool UsesPowerup => _hasUsedBoost || _hasUsedPerk;

    public bool BeginsWithCaptureOrFreeMove => GetBoardAfterFirstAction().HasAny(Tag.FreeTurnRule | Tag.CaptureRule);
    public bool BeginsWithPowerup => GetBoardAfterFirstAction().HasAny(Tag.Powerup);

    /// <summary>Creates the root board of a search, with the searching player to move.</summary>
    public static MindBoard Root(MindRules rules, int[] stones, int player) => new(rules, stones, player) { ActivePlayer = player };

    public bool HasAny(Tag tags) => (Tags & tags) != 0;

    /// <summary>Returns the actions that have led from the root to this board, in order.</summary>
    public List<MindAction> GetMoves()
    {
        List<MindAction> moves = [];
        for (var board = this; board.Parent != null; board = board.Parent) moves.Add(board.Action);
        moves.Reverse();
        return moves;
    }

    /// <summary>Returns the actions that the player can choose from now.</summary>
    public IEnumerable<MindAction> GetActions()
    {
        for (var pit = BoardRing.FirstPitOf(ActivePlayer); pit < BoardRing.StoreOf(ActivePlayer); pit++)
        {
            // The player could have sown an unchanged pit without spending a powerup first.
            var isWorthSowing = _changedSlots == null || _changedSlots.Contains(pit);
            if (isWorthSowing && Stones[pit] > 0) yield return new MindAction(Powerup: null, pit);
        }
        // Powerups are only considered for the turn that is about to be played, not for later ones.
        var isFirstTurn = Turns == 0;
        if (!isFirstTurn || _hasUsedBoost) yield break;
        foreach (var powerup in _rules.Powerups)
        {
            if (powerup.Uses <= 0) continue;
            var isPerkAvailable = !_hasUsedPerk && _sowsThisTurn == 0;
            if (powerup.Rule.IsPerk && !isPerkAvailable) continue;
            for (var slot = 0; slot < BoardState.SlotCount; slot++)
                if (BoardRules.CanUse(Stones, powerup.Rule, powerup.Cost, ActivePlayer, slot)) yield return new(powerup.Rule, slot);
        }
    }

    /// <summary>Returns the board after an action. Also updates <see cref="HasChildWithFreeOrCaptureMove"/> on this one.</summary>
    public MindBoard ActOn(MindAction action)
    {
        var child = new MindBoard(_rules, (int[])Stones.Clone(), MindPlayer)
        {
            Parent = this,
            Action = action,
            ActivePlayer = ActivePlayer,
            Turns = Turns,
            BoostsUsed = BoostsUsed,
            _hasUsedBoost = _hasUsedBoost,
            _hasUsedPerk = _hasUsedPerk,
            _sowsThisTurn = _sowsThisTurn,
        };
        if (action.Powerup is { } powerup) child.UsePowerup(powerup, action.Slot);
        else child.Sow(action.Slot);
        if (child.HasAny(Tag.FreeTurnRule | Tag.CaptureRule)) HasChildWithFreeOrCaptureMove = true;
        if (child.FindVerdict() is { } verdict) child.Tags = (child.Tags & ~Tag.NextTurn) | verdict;
        if (child.HasAny(Tag.NextTurn)) child.PassTurn();
        return child;
    }

    private MindBoard GetBoardAfterFirstAction()
    {
        var board = this;
        while (board.Parent is { Parent: not null } parent) board = parent;
        return board;
    }

    private void Sow(int pit)
    {
        var end = pit;
        var stones = Stones[pit];
        Stones[pit] = 0;
        for (var sown = 0; sown < stones; sown++)
        {
            end = BoardRing.Next(end, ActivePlayer);
            Stones[end]++;
        }
        _sowsThisTurn++;
        // An ordinary sow only ends the turn, which is what the tags of a new board say.
        var endsInStore = !BoardRing.IsPit(end);
        if (_rules.HasFreeTurns && endsInStore)
        {
            Tags = Tag.FreeTurnRule;
        }
        else if (_rules.HasCaptures && BoardRing.Captures(Stones, ActivePlayer, end))
        {
            var facing = BoardRing.Facing(end);
            Stones[BoardRing.StoreOf(ActivePlayer)] += Stones[end] + Stones[facing];
            Stones[end] = 0;
            Stones[facing] = 0;
            Tags = Tag.CaptureRule | Tag.NextTurn;
        }
    }

    private void UsePowerup(PowerupRule powerup, int slot)
    {
        var terms = Array.Find(_rules.Powerups, candidate => candidate.Rule == powerup);
        Stones[BoardRing.StoreOf(ActivePlayer)] -= terms.Cost;
        var transfers = powerup.Act(Stones, ActivePlayer, slot, terms.Count);
        foreach (var (from, to, count) in transfers)
        {
            if (from != Transfer.Nowhere) Stones[from] -= count;
            if (to != Transfer.Nowhere) Stones[to] += count;
        }
        Tags = Tag.Powerup;

        // A powerup on the opponent's side can improve every sow, so all pits are considered after it.
        var isOnOwnSide = BoardRing.SideOf(slot) == ActivePlayer;
        _changedSlots = isOnOwnSide
            ? [.. transfers.Select(static transfer => transfer.From), .. transfers.Select(static transfer => transfer.To)]
            : null;

        if (powerup.IsPerk)
        {
            _hasUsedPerk = true;
        }
        else
        {
            _hasUsedBoost = true;
            BoostsUsed++;
        }
    }

    private void PassTurn()
    {
        ActivePlayer = 1 - ActivePlayer;
        _sowsThisTurn = 0;
        Turns++;
    }

    /// <summary>Returns how the round has ended, or null if it goes on.</summary>
    private Tag? FindVerdict()
    {
        if (BoardVerdict.Judge(Stones, _rules.Target) is not { } verdict) return null;
        if (verdict.IsTie) return Tag.Tie;
        return verdict.Winner == MindPlayer ? Tag.Victory : Tag.Loss;
    }
}
