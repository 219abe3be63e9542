using System.Numerics;
using Stagix;
using Varnolo.Boards.Effects;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Effects for captures and boosts on the older board, and the shaking that goes with them.</summary>
internal sealed class BoardEffects : Stagelet
{
    private readonly BoardAnimator _animator;
    private readonly Shaker _shaker;
    private readonly List<VFXAgent> _running = [];

    /// <param name="shaker">Shakes the node that it is attached to.</param>
    public BoardEffects(BoardAnimator animator, IStoneLandingSource stones, Shaker shaker)
    {
        _animator = animator;
        _shaker = shaker;
        animator.OnStep += ShowStepEffect;
        stones.OnStoneLanding += ShowLandingEffect;
    }

    protected override void Update()
    {
        foreach (var effect in _running)
            if (effect.IsComplete) effect.Node.Destroy();
        _running.RemoveAll(static effect => effect.IsComplete);
    }

    /// <summary>
    /// Highlights each pit that a capturing sow passes, and the pit opposite. Shakes the board if the last stone lands in a store.
    /// </summary>
    private void ShowLandingEffect(RawStoneLandingData landing)
    {
        if (!BoardRing.IsPit(landing.SlotIndex))
        {
            if (landing.IsLastStone) _shaker.Jolt(Shaker.ExtraMove);
        }
        else if (_animator.LeadsToCapture)
            foreach (var slot in new[] { landing.SlotIndex, BoardRing.Facing(landing.SlotIndex) })
                _animator.Skin.GetSlotAgent(slot).PlayCaptureOutlineSlotAnimation(isPassing: !landing.IsLastStone);
    }

    private void ShowStepEffect(BoardStep step, BoardMove? move)
    {
        switch (step)
        {
            case { Kind: BoardStepKind.Capture, Transfers: [var landing, var facing, ..] }:
                Play(MoveType.Capture, landing.From, facing.From);
                _shaker.Jolt(Shaker.Capture);
                break;
            case { Kind: BoardStepKind.Powerup, Transfers: [{ From: not Transfer.Nowhere and var pit }, ..] } when BoostKind.Find(move?.PowerupId) is { } boost:
                Play(boost.Id, pit, boost.Id == BoostType.Swap ? BoardRing.Facing(pit) : pit);
                if (Shaker.Boosts.TryGetValue(boost.Id, out var jolt)) _shaker.Jolt(jolt);
                break;
        }
    }

    private void Play(string name, int slot, int otherSlot)
    {
        if (EffectMolds.All.TryGetValue(name, out var mold)) _running.Add(VFXAgent.Play(mold, Node, (GetPosition(slot) + GetPosition(otherSlot)) / 2));
    }

    private Vector2 GetPosition(int slot) => _animator.Skin.GetSlotPosition(_animator.Rotate(slot));
}
