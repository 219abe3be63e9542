using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Map;

/// <summary>What the player can do next: play a level, open the chest of a beaten boss or, after all levels, enter the portal.</summary>
public readonly record struct NextGoal(int Level, bool IsChest)
{
    public static NextGoal Of(INodeSaveDataProvider progress)
    {
        var hasUnopenedChest = progress.NextBossChest < progress.MaxPlayerProgress;
        return hasUnopenedChest
            ? new NextGoal(progress.NextBossChest, IsChest: true)
            : new NextGoal(progress.MaxPlayerProgress, IsChest: false);
    }

    /// <summary>Whether the player has won all levels.</summary>
    public bool IsPortal => Level > MapPositions.MaxLevel;

    /// <summary>The goal's position on the strip.</summary>
    public Vector2 Place
    {
        get
        {
            if (IsPortal) return MapPositions.BelowPortal;
            var island = MapPositions.IslandOf(Level);
            return IsChest ? island + MapPositions.ChestOffset : island;
        }
    }
}

/// <summary>
/// Marks the next goal on the map with a light, the golden stone and the only green button. The marker pulses for a while after the player's last touch, and
/// then stops, so that an idle map doesn't use the processor. While the star chest is full, the button opens it instead of starting the level, because players
/// who only tap the button would otherwise lose the stars of their next levels. They can still start the level by tapping the stone.
/// </summary>
public sealed class NextGoalMarker : Stagelet
{
    private const float PulseSeconds = 2.4f;
    private const float MaxPulsingSeconds = 10;
    private const float LightStrength = .8f, ButtonWidth = 272;

    /// <summary>The time of the last touch if the marker must not pulse.</summary>
    private const double LongAgo = double.NegativeInfinity;

    internal static readonly Rect LightPlace = Rect.Around(0, -10, 660, 660);

    private static readonly Rect ChestPlace = Rect.Around(-122, 22, 152, 152);

    /// <summary>The empty space at the sides of the chest's picture.</summary>
    private const float ChestMargin = 16;

    /// <summary>How far the button moves aside to make room for the chest.</summary>
    private const float ButtonShift = 44;

    // From back to front: the light, the stone, the button and the padlock.
    private readonly Stagenode _lightNode, _stoneNode, _buttonNode, _lockNode;
    private readonly Picture _light = new();
    private readonly NextGoalStone _stone = new();

    // The star chest lies on the button's left end, and its glow behind the button.
    private readonly Stagenode _glowNode, _chestNode;
    private readonly MainButton _button;
    private readonly Picture _chest = new();
    private readonly Action _openNextGoal;
    private readonly Action<Stagenode> _openStarChest;
    private NextGoal _next;
    private Vector2 _lastPointerPosition;
    private double _lastTouch;

    public NextGoalMarker(Action openNextGoal, Action<Stagenode> openStarChest)
    {
        _openNextGoal = openNextGoal;
        _openStarChest = openStarChest;
        _lightNode = new("Light", LightPlace) { _light };
        // The stone always opens the goal itself, even while the button opens the star chest.
        _stoneNode = new("Stone", Rect.Around(0, 0, 190, 160)) { _stone, new Button(openNextGoal) };
        _glowNode = new("Glow", Rect.Around(ChestPlace.Center, new(300))) { new Picture(HaloArt.Glow) { Color = Palette.Sun } };
        _button = new(Phrases.ButtonPlay, OpenStarChestOrGoal);
        _chestNode = new("Star chest", ChestPlace)
        {
            new Button(OpenStarChestOrGoal), new ClipPlayer(Motions.Pop) { PlaysOnEnable = true },
            new Stagenode("Chest") { _chest, new ClipPlayer(OrbBarView.Beckon) { PlaysOnEnable = true } }.Fill(),
        };
        _buttonNode = new("Action", Rect.Around(0, -140, ButtonWidth, 112)) { _glowNode, _button.In(Rect.Around(0, 0, ButtonWidth, 112)), _chestNode };
        _glowNode.Active = false;
        _chestNode.Active = false;

        _lockNode = new("Lock") { Lock.In(Rect.Around(0, 8, 76, 76)) };
    }

    /// <summary>The picture of the star chest, or null if the chest isn't full. It isn't shown while a boss's chest can be opened.</summary>
    public Sprite? StarChest
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ShowAction();
        }
    }

    /// <summary>The button, with the star chest in front of it.</summary>
    public Stagenode ButtonNode => _buttonNode;

    public Stagenode Build() => new("Next") { this, _stoneNode, _buttonNode, _lockNode };

    /// <summary>The padlock on a level that is about to be unlocked.</summary>
    public LockDisplay Lock { get; } = new();

    /// <summary>The light around the next goal. Must be drawn behind all islands, or it would wash out the stones and chests.</summary>
    public Stagenode Light => _lightNode;

    public void MoveTo(NextGoal next)
    {
        _next = next;
        _stone.Next = next;
        _light.Sprite = Landscape.At(MapPositions.SegmentOf(next.Level)).Light;
        PlaceAt(next);
        ShowAction();
        // Show everything in its final state. After a win, LevelWonAnimation then lets it appear step by step.
        Appear(stone: 1, button: 1);
        Lock.SetLocked(false);
        Pulse(0);
    }

    /// <summary>Places the marker on a goal, and its parts around that.</summary>
    private void PlaceAt(NextGoal next)
    {
        Node.AnchoredPosition = next.Place;
        _lightNode.AnchoredPosition = next.Place + LightPlace.Center;
        // The last chest is so close to the end of the map that its button can't be centred below it.
        _buttonNode.Position = new(Math.Min(0, MapPositions.Length - ButtonWidth / 2 - 16 - next.Place.X), _buttonNode.Position.Y);
        // A boss's island has room for two things: the boss's stone and the chest. Neither is in its middle.
        var isBossStone = MapPositions.IsBoss(next.Level) && !next.IsChest;
        var stonePosition = isBossStone ? MapPositions.BossOffset : default;
        _lockNode.AnchoredPosition = stonePosition;
        _stoneNode.AnchoredPosition = stonePosition;
    }

    /// <param name="stone">The scale of the stone and its light, from 0 to slightly above 1.</param>
    /// <param name="button">The scale of the button.</param>
    public void Appear(float stone, float button)
    {
        // Only hide the stone's picture, so that the level can already be tapped.
        _stone.Enabled = stone > 0;
        _lightNode.Active = stone > 0;
        _buttonNode.Active = button > 0;
        _stoneNode.DrawScale = stone;
        _buttonNode.DrawScale = button;
        _light.Color = Color.White with { A = LightStrength * Math.Clamp(stone, 0, 1) };
    }

    /// <summary>Whether something covers the map. The marker then stops pulsing.</summary>
    public bool IsCovered { get; set; }

    protected override void OnEnable() => _lastTouch = Stage.Clock.Time;

    protected override void Update()
    {
        UpdateLastTouch();
        // Pulses hardly change the button's size. If it's much smaller or larger, it's being animated.
        var isAppearing = !_buttonNode.Active || _buttonNode.DrawScale is <= .9f or >= 1.1f;
        if (isAppearing) return;
        var sinceTouch = Stage.Clock.Time - _lastTouch;
        // Stop at the end of a pulse.
        var pulsingSeconds = Math.Floor(MaxPulsingSeconds / PulseSeconds) * PulseSeconds;
        Pulse(sinceTouch < pulsingSeconds ? MathF.Sin((float)(sinceTouch / PulseSeconds) * MathF.Tau) : 0);
    }

    private void UpdateLastTouch()
    {
        var pointer = Stage.Input.Pointer;
        if (IsCovered) _lastTouch = LongAgo;
        else if (pointer.IsDown || pointer.Position != _lastPointerPosition)
        {
            _lastTouch = Stage.Clock.Time;
            _lastPointerPosition = pointer.Position;
        }
    }

    /// <summary>Called when the player taps the button or the star chest on it.</summary>
    private void OpenStarChestOrGoal()
    {
        if (_chestNode.Active) _openStarChest(_chestNode);
        else _openNextGoal();
    }

    /// <summary>Shows what the button does: open the star chest or a boss's chest, enter the portal, or play the next level.</summary>
    private void ShowAction()
    {
        var opensBossChest = _next.IsChest;
        // A boss's chest comes first, even if the star chest is full.
        var opensStarChest = StarChest != null && !opensBossChest;
        var opensPortal = _next.IsPortal;
        _button.Text = opensBossChest || opensStarChest || opensPortal ? Phrases.ButtonOpen : Phrases.ButtonPlay;
        if (_chestNode.Active != opensStarChest) SetStarChestVisible(opensStarChest);
    }

    /// <summary>Shows or hides the star chest on the button, which moves aside for it.</summary>
    private void SetStarChestVisible(bool isVisible)
    {
        _chest.Sprite = StarChest;
        _glowNode.Active = isVisible;
        _chestNode.Active = isVisible;
        _button.Node.Position = new(isVisible ? ButtonShift : 0, 0);
        _button.CoveredWidth = isVisible ? ChestPlace.XMax - ChestMargin + ButtonWidth / 2 - ButtonShift : 0;
    }

    /// <param name="wave">The brightness and size of the marker, from -1 to 1. At 0, it looks as if it didn't pulse.</param>
    private void Pulse(float wave)
    {
        _light.Color = Color.White with { A = LightStrength + (1 - LightStrength) * wave };
        _buttonNode.DrawScale = 1 + .025f * wave;
    }
}

/// <summary>The golden stone, a boss's own stone, or the chest.</summary>
internal sealed class NextGoalStone : Graphic
{
    public NextGoal Next { get; set; }

    protected override void Draw(DrawList list)
    {
        if (Next.IsPortal) return;
        if (Next.IsChest) list.Sprite(LevelArt.Chest, Rect.Around(0, 0, 184, 184), Color.White);
        else if (MapPositions.IsBoss(Next.Level)) SagaNodeGraphics.ShowBoss(list, Next.Level, null);
        else
        {
            list.Sprite(LevelArt.Next, Rect.Around(default, LevelArt.NextSize), Color.White);
            LevelArt.NextNumber.Show(list, Next.Level, new(0, 3));
        }
    }
}
