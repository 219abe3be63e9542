/*
 * Plays the end of a won level in two phases. Collide runs when the game is decided, sends equal
 * numbers of stones from both stores to the middle and keeps the ids of the player's remaining
 * stones in _surplus. Absorb runs when the round ends and sends those to the point display. If
 * Collide returned early, _surplus is empty and Absorb moves nothing.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using Varnolo.Sound;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>
/// Shows the end of a won level: stones from both stores collide in pairs and vanish. The player's surplus stones
/// fly into the star bar, which counts them.
/// </summary>
internal sealed class EndStoneAbsorbDisplay
{
    private const float PerCollisionInterval = .06f, MaxCollisionTime = .6f, PerAbsorbInterval = .06f, MaxAbsorbTime = .6f;
    private const int SparksPerStone = 3;

    private readonly Board _board;
    private readonly PointRankDisplay _points;
    private readonly StoneEntityAgentPool _stones;
    private readonly ParticleSystem _sparks = EffectMolds.BuildSparks(90);
    private readonly Noise _clash = new(BoardSounds.StoreLanding, Noise.SlightVariation);
    private readonly List<Stagenode> _trails = [];
    private string[] _surplus = [];

    public EndStoneAbsorbDisplay(Board board, PointRankDisplay points, StoneEntityAgentPool stones)
    {
        _board = board;
        _points = points;
        _stones = stones;
        _sparks.PlaysOnEnable = false;
        // Drops trails and surplus ids left from an earlier game, so that they can't show up in
        // this one.
        board.OnGameStarted += _ => Clear();
        board.Animator.OnGameDecided += Collide;
        board.Animator.OnRoundEnded += (_, _) => Absorb();
    }

    private Vector2 Middle =>
        (_board.Animator.Skin.GetSlotPosition(BoardStateData.PlayerStore) + _board.Animator.Skin.GetSlotPosition(BoardStateData.OpponentStore)) / 2;

    public Stagenode Build() => new("Collision") { _sparks };

    private void Collide(int winningSide)
    {
        if (!_points.IsShowing || winningSide != _board.Flow.LocalPlayer.Side) return;
        var playerStones = _board.Animator.Skin.GetSlotAgent(BoardStateData.PlayerStore).GetAllStoneIds();
        var opponentStones = _board.Animator.Skin.GetSlotAgent(BoardStateData.OpponentStore).GetAllStoneIds();
        var pairs = Math.Min(playerStones.Count, opponentStones.Count);
        if (pairs == 0) return;
        // Slot positions are in board units but the node is placed in pixels. Absorb converts the
        // other way.
        _sparks.Node.AnchoredPosition = Middle * Canvas.PixelsPerUnit;
        SendToMiddle(playerStones, pairs, Palette.Player);
        SendToMiddle(opponentStones, pairs, Palette.Opponent);
        // With 30 stones against 18, the top 18 collide and the lower 12 remain as surplus.
        _surplus = [.. playerStones.SkipLast(pairs)];
    }

    private void SendToMiddle(List<string> stones, int count, Color colour)
    {
        // Up to 10 stones start .06 seconds apart. Beyond that the interval shrinks to fit into .6
        // seconds, so 20 stones start .03 apart. The caller has ruled out a count of 0.
        var interval = Math.Min(PerCollisionInterval, MaxCollisionTime / count);
        for (var i = 0; i < count; i++)
        {
            // Start with the top stone.
            if (_stones.GetAgent(stones[^(i + 1)]) is not { } stone) continue;
            var trail = new Stagenode("Trail") { EffectMolds.BuildTrail(colour) };
            stone.Node.Add(trail);
            _trails.Add(trail);
            // Both stores use the same count and thus the same delays, so stones with equal i set
            // off as a pair.
            stone.SetAction(new StoneCollideAction(Middle, i * interval) { Collided = Spark });
        }
    }

    private void Spark()
    {
        _sparks.Emit(SparksPerStone);
        _clash.Play();
    }

    private void Absorb()
    {
        var interval = Math.Min(PerAbsorbInterval, MaxAbsorbTime / Math.Max(1, _surplus.Length));
        for (var i = 0; i < _surplus.Length; i++)
            _stones.GetAgent(_surplus[i])?.SetAction(new StoneAbsorbAction(_points.Position / Canvas.PixelsPerUnit, i * interval));
        // The actions already have what they need from _surplus, so it can be emptied along with
        // the trails.
        Clear();
    }

    private void Clear()
    {
        foreach (var trail in _trails) trail.Destroy();
        _trails.Clear();
        _surplus = [];
    }
}
