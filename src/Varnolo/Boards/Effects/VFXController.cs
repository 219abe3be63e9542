/*
 * Turns processed moves into effects and reports through IsBusy whether any are left. OnMove
 * starts effects or fills the queue of the ripple, and Update removes completed effects and starts
 * the waiting pits one by one. A pit moves from _waitingSlots to _playingSlots and leaves that
 * list when its animation ends. A new turn resets the ripple, and the end of the match clears
 * everything at once.
 */
using System.Numerics;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Effects;

/// <summary>Plays effects for captures and boosts, and a ripple of light along a side that has run empty. The match waits until they have finished.</summary>
/// <param name="vfxObjects">The effects by name: "Capture", "Incinerate" and "Swap".</param>
internal sealed class VFXController(BoardController boardController, IReadOnlyDictionary<string, Stagemold> vfxObjects) : MatchFollower
{
    private const float RippleDelay = .1f;

    private readonly List<VFXAgent> _activeAgents = [];
    private readonly Queue<int> _waitingSlots = new();
    private readonly List<SlotAgent> _playingSlots = [];
    private double _nextSlotTime;

    /// <summary>
    /// Counts waiting pits too, because between two steps of the ripple there may be no animation
    /// playing.
    /// </summary>
    public override bool IsBusy => _activeAgents.Count > 0 || _waitingSlots.Count > 0 || _playingSlots.Count > 0;

    public override void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case EndMatchMoveData:
                EndEffects();
                break;
            case StartTurnMoveData:
                ResetRipple();
                break;
            case EmptyBoardSideMoveData empty:
                BeginRipple(empty.EmptySide);
                break;
            case CaptureMoveData capture when VarnoloCoreService.AreCapturesShown():
                Create("Capture", GetMiddle(capture.LandingSlotIndex, capture.OppositeSlotIndex));
                break;
            case IncinerateMoveData boost:
                Create("Incinerate", boardController.GetSlotPosition(boost.TargetSlot));
                break;
            case SwapMoveData boost:
                Create("Swap", GetMiddle(boost.TargetSlot, BoardStateOperations.GetOppositeSlotIndex(boost.TargetSlot)));
                break;
        }
    }

    protected override void Update()
    {
        // Nodes are destroyed before their agents leave the list, which holds the only reference
        // to them here.
        foreach (var agent in _activeAgents)
            if (agent.IsComplete) agent.Node.Destroy();
        _activeAgents.RemoveAll(static agent => agent.IsComplete);
        _playingSlots.RemoveAll(static slot => slot.IsDestroyed || !slot.IsEmptySlotAnimationPlaying);

        // Starts at most one pit per frame. With a delay of .1 s, the third pit starts at least .2
        // s after the first.
        if (_waitingSlots.Count == 0 || Stage.Clock.Time < _nextSlotTime) return;
        var slot = boardController.GetSlotAgent(_waitingSlots.Dequeue());
        slot.PlayEmptySlotAnimation();
        _playingSlots.Add(slot);
        _nextSlotTime = Stage.Clock.Time + RippleDelay;
    }

    private Vector2 GetMiddle(int slot, int otherSlot) => (boardController.GetSlotPosition(slot) + boardController.GetSlotPosition(otherSlot)) / 2;

    private void Create(string key, Vector2 place)
    {
        // A name without a mold is skipped, so the match doesn't wait for it.
        if (vfxObjects.TryGetValue(key, out var mold)) _activeAgents.Add(VFXAgent.Play(mold, Node, place));
    }

    private void BeginRipple(string side)
    {
        _waitingSlots.Clear();
        // Lets the first pit light up in the next Update, without a delay left over from an
        // earlier ripple.
        _nextSlotTime = 0;
        var slots = SideSlots.Of(side);
        // Stops before the store, so only pits light up.
        for (var pit = slots.FirstPit; pit < slots.Store; pit++) _waitingSlots.Enqueue(pit);
    }

    /// <summary>
    /// Resets all slots, not just those in the lists, because pits that have finished their
    /// animation are no longer listed.
    /// </summary>
    private void ResetRipple()
    {
        _waitingSlots.Clear();
        _playingSlots.Clear();
        for (var i = 0; i < BoardStateData.SlotCount; i++)
        {
            boardController.GetSlotAgent(i).ResetEmptySlotAnimation();
            boardController.GetSlotAgent(i).ResetCaptureOutlineSlotAnimation();
        }
    }

    public void EndEffects()
    {
        _waitingSlots.Clear();
        _playingSlots.Clear();
        // The board turns at the end of a frame, which would still show effects that are destroyed later.
        foreach (var agent in _activeAgents) agent.Node.DestroyNow();
        _activeAgents.Clear();
    }
}
