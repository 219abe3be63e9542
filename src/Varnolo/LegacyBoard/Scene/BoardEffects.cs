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
            return;
        }
        if (!_animator.LeadsToCapture) return;
        _animator.Skin.GetSlotAgent(landing.SlotIndex).PlayCaptureOutlineSlotAnimation(isPassing: !landing.IsLastStone);
        _animator.Skin.GetSlotAgent(BoardRing.Facing(landing.SlotIndex)).PlayCaptureOutlineSlotAnimation(isPassing: !landing.IsLastStone);
    }

    private void ShowStepEffect(BoardStep step, BoardMove? move)
    {
        if (step.Kind == BoardStepKind.Capture)
        {
            var landingPit = step.Transfers[0].From;
            var oppositePit = step.Transfers[1].From;
            Play(MoveType.Capture, landingPit, oppositePit);
            _shaker.Jolt(Shaker.Capture);
        }
        else if (step.Kind == BoardStepKind.Powerup && BoostKind.Find(move?.PowerupId) is { } boost) ShowBoostEffect(boost.Id, step.Transfers);
    }

    private void ShowBoostEffect(string boost, Transfer[] transfers)
    {
        if (transfers.Length == 0 || transfers[0].From == Transfer.Nowhere) return;
        var pit = transfers[0].From;
        // A swap appears between the two pits, and any other boost on its own pit.
        var otherPit = boost == BoostType.Swap ? BoardRing.Facing(pit) : pit;
        Play(boost, pit, otherPit);
        if (Shaker.Boosts.TryGetValue(boost, out var jolt)) _shaker.Jolt(jolt);
    }

    /// <summary>Plays an effect halfway between two slots, if there is one with this name.</summary>
    private void Play(string name, int slot, int otherSlot)
    {
        if (!EffectMolds.All.TryGetValue(name, out var mold)) return;
        var middle = (GetPosition(slot) + GetPosition(otherSlot)) / 2;
        _running.Add(VFXAgent.Play(mold, Node, middle));
    }

    private Vector2 GetPosition(int slot) => _animator.Skin.GetSlotPosition(_animator.Rotate(slot));
}
