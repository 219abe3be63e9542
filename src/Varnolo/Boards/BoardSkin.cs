using System.Numerics;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>The visible board of one match: its 14 slots, the target score, whose turn it is, and who has won.</summary>
public sealed class BoardSkin : Stagelet, ISlots
{
    /// <summary>The names of the animator's states, and the triggers that start them.</summary>
    public const string IdleState = "Score_Movement_Idle", PlayerWonState = "Score_Movement_Player", OpponentWonState = "Score_Movement_Opponent";
    public const string IdleTrigger = "_idle", PlayerWonTrigger = "_playerWon", OpponentWonTrigger = "_playerLost";

    /// <summary>The longest time that a match waits for the winner's animation.</summary>
    private const float MaxAnimationSeconds = 1.6f;

    /// <summary>The share of the winner's animation after which the match goes on.</summary>
    private const float CompletedShare = .95f;

    /// <summary>How long the winner is shown after the last round. It's short because the results screen shows the winner again.</summary>
    private const float LastRoundSeconds = .8f;

    private double _animationStartTime;
    private bool _isLastRound;

    /// <summary>All slots, ordered by index.</summary>
    public required SlotAgent[] Slots { get; init; }
    public required Label TargetScore { get; init; }

    /// <summary>The texts on the ribbons that announce the winner.</summary>
    public required Label WonText { get; init; }
    public required Label LostText { get; init; }
    public required TurnImageTinter TurnImageTinter { get; init; }
    public required Animator Animator { get; init; }

    /// <summary>Covers the board during a pause or a popup in a level, so that players can't study it.</summary>
    public required Button Lid { get; init; }

    /// <summary>Hides the board until it has been painted.</summary>
    public required Curtain Curtain { get; init; }

    /// <summary>Whether the match must wait, because the board is appearing or the winner is being shown.</summary>
    public bool IsBusy { get; private set; } = true;

    private double AnimationSeconds => Stage.Clock.Time - _animationStartTime;

    /// <summary>Whether the winner's animation is playing and hasn't nearly finished. After the last round, only its beginning counts.</summary>
    private bool IsShowingWinner
    {
        get
        {
            if (Animator.CurrentState == IdleState || Animator.NormalizedTime >= CompletedShare) return false;
            return !_isLastRound || AnimationSeconds < LastRoundSeconds;
        }
    }

    public void Init(Action<int> slotSelected, Action<int, bool> slotHovered)
    {
        foreach (var slot in Slots)
        {
            slot.OnSlotPressAction += slotSelected;
            slot.OnSlotHoverAction += slotHovered;
        }
    }

    public void UpdateBoardSkin(float seconds)
    {
        foreach (var slot in Slots) slot.UpdateAgent(seconds);
        IsBusy = Curtain.IsDown || IsShowingWinner;
        var isStuck = !Curtain.IsDown && IsShowingWinner && AnimationSeconds > MaxAnimationSeconds;
        if (!isStuck) return;

        // Never let an animation block the match.
        Log.Warning($"[BoardSkin] Animation timeout reached during transition, forcing return to idle on {Node.Name}");
        HideRoundWinner();
        IsBusy = false;
    }

    public SlotAgent GetSlotAgent(int index) => Slots[BoardStateOperations.GetWrappedIndex(index)];

    public Vector2 GetSlotPosition(int index) => GetSlotAgent(index).Position;

    public Vector2 ReserveStonePositionOnSlot(int index, string? stoneId) => GetSlotAgent(index).ReservePositionForStone(stoneId);

    public List<string> ReleaseAllStoneAgentsForSlot(int index)
    {
        var slot = GetSlotAgent(index);
        var stones = slot.GetAllStoneIds();
        slot.UnassignAllStones();
        return stones;
    }

    public void ReleaseAllStoneAgents()
    {
        foreach (var slot in Slots)
        {
            slot.UnassignAllStones();
            slot.ResetCounter();
        }
    }

    public void SetTargetScore(int targetScore) => TargetScore.SetNumber(targetScore);

    /// <summary>Sets the text on the ribbons, which mentions rounds only if there are several.</summary>
    public void SetRounds(int count)
    {
        WonText.Phrase = count > 1 ? Phrases.BoardRoundWon : Phrases.BoardWon;
        LostText.Phrase = count > 1 ? Phrases.BoardRoundLost : Phrases.BoardLost;
    }

    /// <summary>Shows a ribbon with the winner of the round.</summary>
    public void ShowRoundWinner(bool isPlayer, bool isLastRound)
    {
        _animationStartTime = Stage.Clock.Time;
        _isLastRound = isLastRound;
        Animator.SetTrigger(isPlayer ? PlayerWonTrigger : OpponentWonTrigger);
    }

    /// <summary>Removes the winner's ribbon, so that the board can be played on.</summary>
    public void HideRoundWinner() => Animator.SetTrigger(IdleTrigger);

    public void SetPlayerTurn() => TurnImageTinter.SetPlayerTurn();

    public void SetOpponentTurn() => TurnImageTinter.SetOpponentTurn();
}
