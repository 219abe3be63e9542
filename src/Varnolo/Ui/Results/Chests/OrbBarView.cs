using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session.Flow;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>
/// The star chest above the map, with a bar that shows how full it is. Stars are credited before they fly to the chest, so the bar keeps its own count and
/// increases it whenever a star arrives. Some names call the chest an orb, and any chest a gacha box.
/// </summary>
public sealed partial class OrbBarView : StageletServiceReceiver, IStarReceiver, GachaBoxOpener
{
    // The bar regularly corrects its count to the actual one. When it appears, it first waits until all stars from the last level have arrived.
    private const float SecondsToFirstCorrection = 3.2f, SecondsBetweenCorrections = .9f;

    private static readonly Vector2 Size = new(317, 72);

    /// <summary>Makes a full chest wobble to prompt the player to open it.</summary>
    internal static readonly Clip Beckon = new(new ClipTrack(
        ClipProperty.Rotation, new(new(0, 0), new(.08f, 9), new(.2f, -9), new(.32f, 6), new(.42f, 0), new(1.6f, 0))))
    {
        Loops = true,
    };

    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.3f, .6f), Size = new(14, 34), Speed = new(120, 420), Direction = new(0, 360), Drag = 3, Colors = [Palette.Sun, Color.White],
        AlphaOverLife = new(new(0, 1), new(.5f, 1), new(1, 0)),
    };

    /// <summary>Stars that bounce off, because the chest is full.</summary>
    private static readonly ParticleStyle LostStars = new([TreasureArt.Star])
    {
        Life = new(.7f, .7f), Size = new(44, 44), Speed = new(320, 420), Direction = new(60, 120), Gravity = new(0, -1900), Spin = new(-260, 260),
        AlphaOverLife = new(new(0, 1), new(.6f, 1), new(1, 0)),
    };

    // The chest covers the left end of the bar, but not its text.
    private readonly ProgressBar _bar = new(GachaManager.StarBoxStars) { TextMargin = 40, IsNeverMirrored = true };
    private readonly Picture _icon = new(), _glow = new(HaloArt.Glow) { Color = Palette.Sun };
    private readonly ClipPlayer _beckon = new(Beckon), _iconBump = new(Motions.Bump);
    private readonly ParticleSystem _sparks = new(Sparks, 24), _lostStars = new(LostStars, 8);
    private readonly Stagenode _chest, _fullGlow;

    /// <summary>What the player has tapped to open the chest: the chest itself, or its copy on the map.</summary>
    private Stagenode _tappedNode;

    /// <summary>The stars on their way to the chest.</summary>
    private List<Star> _flyingStars = [];

    private double _nextCorrectionTime;
    private bool _isFull;

    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }

    public OrbBarView()
    {
        _chest = new("Chest", Rect.Around(44 - Size.X / 2, 0, 96, 96))
        {
            _beckon, _lostStars, _sparks,
            new Stagenode("Icon") { _icon, _iconBump }.Fill(),
        };
        _tappedNode = _chest;
        _fullGlow = new("Glow", Rect.Around(0, 0, Size.X * 1.25f, 220)) { _glow };
    }

    /// <summary>Raised once for each chest, when the bar has filled up.</summary>
    public event Action? OnBarFilled;

    public bool IsAvailable => true;

    /// <summary>The node from which the chest leaps into the middle of the screen when it opens.</summary>
    public Stagenode BoxDisplayMoveSource => _tappedNode;

    public Stagenode Build(Rect place) => new("Star chest", place)
    {
        this,
        new Button(Open),
        _fullGlow,
        _bar.In(Rect.Around(28, 0, Size.X - 56, 84)),
        _chest,
    };

    public Stagenode GetTransform() => _chest;

    public void SetUpStars(IReadOnlyList<Star> stars) => _flyingStars = [.. stars];

    public void AddStar(Star star)
    {
        // Several copies of a star can arrive. Only the first one counts.
        var isFirstCopy = _flyingStars.Remove(star);
        if (!isFirstCopy) return;
        StarArrived();
        // A special star brings all new stars of the level at once.
        if (star.IsSpecial) _bar.FillTo(Math.Min(GachaManager.GetStars(), _bar.Goal));
    }

    /// <summary>Adds an arriving star to the bar. If the chest is full, the star bounces off.</summary>
    internal void StarArrived()
    {
        _nextCorrectionTime = Stage.Clock.Time + SecondsBetweenCorrections;
        if (_bar.IsFull)
        {
            _lostStars.Emit(1);
            return;
        }
        _iconBump.Play();
        _sparks.Emit(10);
        var creditedStars = GachaManager.GetStars();
        if (_bar.Value < creditedStars) _bar.FillTo(_bar.Value + 1);
    }

    internal void Open() => Open(_chest);

    /// <summary>Opens the chest if it's full, and explains it otherwise.</summary>
    internal void Open(Stagenode tappedNode)
    {
        _tappedNode = tappedNode;
        if (GachaManager.OpenStarChest(this))
        {
            TrackingManager.LogUnlockedStarChest();
            Show(0);
            return;
        }
        // Reports that the explanation has been opened, not the chest.
        TrackingManager.LogStarChestOpen("gacha_box_bar");
        UIService.ShowPopup(PopupMenu.StarChestInfoPopup);
    }

    // Leave out the stars from the last level. They are still on their way to the chest.
    protected override void Start() => Show(Math.Max(0, GachaManager.GetStars() - (GameEvent.LastOutcome?.ChestStars ?? 0)));

    protected override void OnEnable() => _nextCorrectionTime = Stage.Clock.Time + SecondsToFirstCorrection;

    protected override void Update()
    {
        if (Stage.Clock.Time < _nextCorrectionTime) return;
        _nextCorrectionTime = Stage.Clock.Time + SecondsBetweenCorrections;
        var stars = Math.Min(GachaManager.GetStars(), GachaManager.UnlockStars);
        var isFull = stars >= _bar.Goal;
        // Fill the bar first, and only announce the full chest with the next correction.
        if (_bar.Value != stars) _bar.FillTo(stars);
        else if (isFull != _isFull) ShowFull(isFull);
    }

    private void Show(int stars)
    {
        var chest = GachaManager.GetStarChest();
        _icon.Sprite = ChestGraphicsCollection.GetChestGraphics(chest.GraphicsObject).Icon;
        _bar.Goal = GachaManager.UnlockStars;
        _bar.Value = Math.Min(stars, _bar.Goal);
        ShowFull(_bar.IsFull);
    }

    private void ShowFull(bool isFull)
    {
        _isFull = isFull;
        _fullGlow.Active = isFull;
        _bar.Text = isFull ? Phrases.ChestOpen : null;
        if (!isFull)
        {
            _beckon.Pose();
            return;
        }
        _beckon.Play();
        OnBarFilled?.Invoke();
    }
}
