using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Boards;

/// <summary>How a board lies in the window: upright or, if the window is wide, sideways and larger. The older board is always upright.</summary>
internal readonly record struct BoardPose(bool IsSideways, float Scale)
{
    /// <summary>The scale at which a sideways board fills the space between the header and the boosts.</summary>
    private const float MaxScale = 1.7f;

    /// <summary>The space that the star bar and the turn clock need on either side of the board.</summary>
    private const float SideWidth = 152;

    private static readonly BoardPose Upright = new(IsSideways: false, Scale: 1);

    /// <summary>Returns the pose of the board to which a node belongs.</summary>
    public static BoardPose Of(Stagenode node) => node.Scene?.BuildIndex == BoardScene.BuildIndex ? In(node.Stage!.View.Visible) : Upright;

    public static BoardPose In(Rect window) => Grid.IsWide(window)
        ? new(IsSideways: true, Math.Min(MaxScale, (window.Width - 2 * SideWidth) / BoardSkinMold.SidewaysSlab.Width))
        : Upright;

    /// <summary>How much further the board's left and right edges are from its middle than those of an upright board.</summary>
    public float Overhang => IsSideways ? (BoardSkinMold.SidewaysSlab.Width * Scale - BoardSkinMold.Slab.Width) / 2 : 0;

    /// <summary>Turns a position on an upright board so that the player's side is at the bottom.</summary>
    public Vector2 Turn(Vector2 place) => IsSideways ? new(-place.Y, place.X) : place;
}

/// <summary>Adapts its node whenever the board turns or grows.</summary>
internal abstract class BoardLayout : Layout
{
    protected sealed override void AddToHash(ref HashCode hash) => hash.Add(BoardPose.Of(Node));

    protected sealed override void Arrange() => Adapt(BoardPose.Of(Node));

    protected override void OnEnable()
    {
        base.OnEnable();
        // Stones may need the node's place before the end of the frame.
        Arrange();
    }

    protected abstract void Adapt(BoardPose pose);
}

/// <summary>Gives its node another place while the board lies sideways.</summary>
internal sealed class Sideways(Rect place) : BoardLayout
{
    private Rect _uprightPlace;

    protected override void Awake() => _uprightPlace = Rect.Around(Node.AnchoredPosition, Node.SizeDelta);

    protected override void Adapt(BoardPose pose)
    {
        var newPlace = pose.IsSideways ? place : _uprightPlace;
        Node.AnchoredPosition = newPlace.Center;
        Node.SizeDelta = newPlace.Size;
    }
}

/// <summary>Makes its node grow with the board, or keeps the size of a node on the board.</summary>
internal sealed class BoardScale(bool isInverse = false) : BoardLayout
{
    protected override void Adapt(BoardPose pose)
    {
        var scale = isInverse ? 1 / pose.Scale : pose.Scale;
        Node.Scale = new(scale);
        Node.ArtScale = scale;
    }
}

/// <summary>Reports that the board has turned. Add this after the board's parts, so that they're already in their new places.</summary>
internal sealed class BoardTurn(Action turned) : BoardLayout
{
    private BoardPose? _lastPose;

    protected override void Adapt(BoardPose pose)
    {
        var hasTurned = _lastPose?.IsSideways == !pose.IsSideways;
        _lastPose = pose;
        if (hasTurned) turned();
    }
}

/// <summary>Keeps its node beside the board, whose scene is another one.</summary>
internal sealed partial class BesideBoard : StageletServiceReceiver
{
    private float _uprightX;

    [Injected] private partial IFeaturesConfigProvider? Features { get; }

    protected override void Awake()
    {
        base.Awake();
        _uprightX = Node.AnchoredPosition.X;
    }

    protected override void LateUpdate()
    {
        var isBoardUpright = Features?.GetFeatureState("boardRebuild") == false;
        var overhang = isBoardUpright ? 0 : BoardPose.In(Stage.View.Visible).Overhang;
        Node.AnchoredPosition = Node.AnchoredPosition with { X = _uprightX + MathF.Sign(_uprightX) * overhang };
    }
}
