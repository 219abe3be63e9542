using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>
/// How the board of a match lies in the window: upright or, if the window is wide, sideways and larger. The older board is always upright. Everything on the
/// board is designed for an upright one, and follows the pose with a <see cref="PoseLayout"/>.
/// </summary>
internal readonly record struct BoardPose(bool IsSideways, float Scale)
{
    public static readonly Rect UprightSlab = Rect.Around(0, -12, 780, 1296), SidewaysSlab = Rect.Around(0, 0, 1320, 720);

    /// <summary>The space on either side of an upright board. A sideways board leaves at least as much.</summary>
    public static readonly float SideWidth = (Canvas.Width - UprightSlab.Width) / 2;

    /// <summary>The scale at which a sideways board fills the space between the header and the boosts.</summary>
    private const float MaxScale = 1.7f;

    private static readonly BoardPose Upright = new(IsSideways: false, Scale: 1);

    public static BoardPose Current
    {
        get
        {
            var window = Stage.Current.View.Visible;
            if (!window.IsWide || IsOlderBoardUsed) return Upright;
            return new(IsSideways: true, Math.Min(MaxScale, (window.Width - 2 * SideWidth) / SidewaysSlab.Width));
        }
    }

    /// <summary>
    /// The distance of notices from the top of the canvas. On a sideways board, they are in the middle, between the pits, so that the score stays visible.
    /// </summary>
    public float NoticeTop => IsSideways ? (Canvas.Height - Notice.Height * PopupPlace.UsualScale) / 2 : Grid.Top;

    private static bool IsOlderBoardUsed => FeaturesConfig.Instance.Data.FeaturesFlags.Exists(static flag => flag is { Id: "boardRebuild", Enabled: false });

    /// <summary>Turns a position on an upright board with the board, so that the player's side is at the bottom.</summary>
    public Vector2 Turn(Vector2 place) => IsSideways ? TurnSideways(place) : place;

    /// <summary>Returns the place that a slot of an upright board has on a sideways one.</summary>
    public static Rect TurnSideways(Rect place) => Rect.Around(TurnSideways(place.Center), new(place.Height, place.Width));

    private static Vector2 TurnSideways(Vector2 place) => new(-place.Y, place.X);
}

/// <summary>Adapts its node whenever the board turns or grows.</summary>
internal abstract class PoseLayout : Layout
{
    protected sealed override void AddToHash(ref HashCode hash) => hash.Add(BoardPose.Current);

    protected sealed override void Arrange() => Adapt(BoardPose.Current);

    protected override void OnEnable()
    {
        base.OnEnable();
        // Stones may need the node's place before the end of the frame.
        Arrange();
    }

    protected abstract void Adapt(BoardPose pose);
}

/// <summary>Turns the place of its node with the board. What the node shows stays upright.</summary>
/// <param name="place">The place on a sideways board, unless it's the upright one turned around the board's middle.</param>
internal sealed class TurnsWithBoard(Rect? place = null) : PoseLayout
{
    private Rect _uprightPlace;

    protected override void Awake() => _uprightPlace = Rect.Around(Node.AnchoredPosition, Node.SizeDelta);

    protected override void Adapt(BoardPose pose)
    {
        var newPlace = pose.IsSideways && place != null ? place.Value : Rect.Around(pose.Turn(_uprightPlace.Center), _uprightPlace.Size);
        Node.AnchoredPosition = newPlace.Center;
        Node.SizeDelta = newPlace.Size;
    }
}

/// <summary>Reports that the board has turned. Add this after the board's parts, so that they're already in their new places.</summary>
internal sealed class BoardTurn(Action turned) : PoseLayout
{
    private bool? _wasSideways;

    protected override void Adapt(BoardPose pose)
    {
        var hasTurned = _wasSideways == !pose.IsSideways;
        _wasSideways = pose.IsSideways;
        if (hasTurned) turned();
    }
}
