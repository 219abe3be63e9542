using System.Collections;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Map;

public enum NodeLook { Locked, Unlocked, Completed }

/// <summary>A part of the map that can be locked. It shakes if it is tapped while locked.</summary>
public abstract class MapNodeGraphics : Graphic
{
    private const float ShakeSeconds = .36f;

    private Stageroutine? _shake;

    public NodeLook Look { get; protected set; }

    public void ShowLockedAnim()
    {
        _shake?.Stop();
        _shake = StartRoutine(Shake());
    }

    protected override void OnDisable() => Node.DrawOffset = default;

    private IEnumerator Shake()
    {
        for (var time = 0f; time < ShakeSeconds; time += Stage.Clock.UnscaledDelta)
        {
            var strength = 1 - time / ShakeSeconds;
            Node.DrawOffset = new(strength * .1f * MathF.Sin(time / ShakeSeconds * 3 * MathF.Tau), 0);
            yield return null;
        }
        Node.DrawOffset = default;
    }
}

/// <summary>A level's stone with its number and stars. <see cref="NextGoalMarker"/> marks the next level.</summary>
public sealed class SagaNodeGraphics : MapNodeGraphics
{
    /// <summary>The first level that gives stars. Earlier levels are lessons.</summary>
    public const int MinimalLevelForStars = 5;

    private int _level, _rank;

    public int Level => _level;

    /// <summary>How the stone looked before the last win. Null unless the map is animating that win.</summary>
    public (NodeLook Look, int Rank)? PreviousLook { get; set; }

    public void SetCompleted(int level, int rank)
    {
        Look = NodeLook.Completed;
        _level = level;
        _rank = rank;
    }

    public void SetUnlocked(int level)
    {
        Look = NodeLook.Unlocked;
        _level = level;
        _rank = 0;
    }

    public void SetLocked(int level)
    {
        Look = NodeLook.Locked;
        _level = level;
        _rank = 0;
    }

    protected override void Draw(DrawList list)
    {
        var (look, rank) = PreviousLook ?? (Look, _rank);
        // The unlocked level is the next one, whose stone is drawn by NextGoalMarker.
        if (look == NodeLook.Unlocked) return;
        var hasStars = look == NodeLook.Completed && _level >= MinimalLevelForStars;
        if (MapPositions.IsBoss(_level)) ShowBoss(list, _level, hasStars ? rank : null);
        else if (look == NodeLook.Completed)
        {
            list.Sprite(LevelArt.DoneStone(hasStars ? rank : null), Rect.Around(default, LevelArt.DoneSize), Color.White);
            LevelArt.DoneNumber.Show(list, _level, new(0, hasStars ? 8 : 3));
        }
        else
        {
            list.Sprite(LevelArt.Later, Rect.Around(default, LevelArt.LaterSize), Color.White);
            LevelArt.LaterNumber.Show(list, _level, new(0, 3));
        }
    }

    internal static void ShowBoss(DrawList list, int level, int? rank)
    {
        list.Sprite(rank is { } stars ? LevelArt.DoneBoss(stars) : LevelArt.Boss, Rect.Around(default, LevelArt.BossSize), Color.White);
        var number = level < 100 ? LevelArt.BossNumber : LevelArt.LongBossNumber;
        // Leave room for the stars below the number.
        number.Show(list, level, new(0, rank == null ? 3 : 12));
    }
}

/// <summary>The chest beside a boss.</summary>
internal sealed class SagaChestNodeGraphics : MapNodeGraphics
{
    public void SetCompleted() => Look = NodeLook.Completed;

    public void SetUnlocked() => Look = NodeLook.Unlocked;

    public void SetLocked() => Look = NodeLook.Locked;

    protected override void Draw(DrawList list)
    {
        if (Look == NodeLook.Completed) list.Sprite(LevelArt.OpenChest, Rect.Around(default, LevelArt.OpenChestSize), Color.White);
        else list.Sprite(LevelArt.Chest, Rect.Around(default, LevelArt.ChestSize), Color.White);
    }
}
