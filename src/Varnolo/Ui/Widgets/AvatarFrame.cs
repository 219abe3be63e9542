using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// An animated avatar in a round frame. The frame clips the shoulders
/// but not the head, so hats and jumping avatars extend beyond it.
/// </summary>
/// <param name="colour">The colour of the frame: blue for the player, coral for the opponent.</param>
public sealed class AvatarFrame(SKColor colour) : Widget
{
    private const float InnerScale = .89f;

    /// <summary>The round frame with the scene in it, and above it the same with the next scene while that fades in.</summary>
    private readonly Picture _scene = new(), _nextScene = new();

    private readonly AvatarFigure _figure = new()
    {
        Scale = StaticAvatars.Scale / InnerScale,
        // Painting both players' avatars takes long, so they move in turn: the player's in even frames, the opponent's in odd ones.
        FrameParity = colour == Palette.Player ? 0 : 1,
    };

    public override Vector2 PreferredSize => new(156);

    private Func<AvatarControl?>? _source;
    private Outfit? _outfit;
    private AvatarControl? _standIn;

    /// <summary>The scene behind the avatar, queried every frame. Defaults to the dawn.</summary>
    public Func<SceneChange?>? Scene { get; set; }

    /// <summary>Whether the avatar reacts when the player pokes it.</summary>
    public bool IsTicklish { get; init; }

    /// <summary>Whether the avatar is a boss. If so, the stand-in that is shown while the avatar is unavailable wears a crown.</summary>
    public bool IsBoss { get; set; }

    /// <summary>Shows the avatar that the source returns, queried every frame. While there is none, or it's hidden, a stand-in wears this outfit.</summary>
    public void Show(Outfit outfit, Func<AvatarControl?>? source = null)
    {
        if (!outfit.Equals(_outfit)) RemoveStandIn();
        _outfit = outfit;
        _source = source;
        if (IsOnNode && Node.Stage != null) Refresh();
    }

    public void Play(string expression) => _figure.Avatar?.ExpressionManager?.Play(expression, overrideAnimation: true);

    /// <summary>Makes the avatar look towards a position for a moment.</summary>
    public void LookAt(Vector2 worldPosition) => _figure.Avatar?.Node.GetBelow<Gaze>()?.LookTowards(worldPosition - Node.WorldPosition);

    protected override void Build()
    {
        var size = Node.Size.X * InnerScale;
        Node.Add(new Stagenode("Frame") { _scene, new Stagenode("Next") { _nextScene }.Fill() }.Fill());
        Node.Add(new Stagenode("Window", Rect.Around(0, size / 2, size, size * 2))
        {
            new Mask { Corner = size / 2 },
            new Stagenode("Figure", Rect.Around(0, -size / 2, size, size)) { _figure },
        });
        if (IsTicklish) Node.Add(new Button { Clicked = () => Play(Expressions.Poke) });
        Refresh();
    }

    protected override void Update() => Refresh();

    private void Refresh()
    {
        ShowScene();
        ChooseAvatar();
    }

    /// <summary>Shows the source's avatar or, while that is unavailable, the stand-in.</summary>
    private void ChooseAvatar()
    {
        if (_source?.Invoke() is { IsDestroyed: false, Node.Active: true } avatar)
        {
            RemoveStandIn();
            _figure.Avatar = avatar;
        }
        else if (_outfit != null)
        {
            _standIn ??= CreateStandIn(_outfit);
            _figure.Avatar = _standIn;
        }
    }

    private void ShowScene()
    {
        var change = Scene?.Invoke() ?? new SceneChange(AvatarScene.Dawn);
        _scene.Sprite = StaticAvatars.Empty(colour, change.Scene);
        _nextScene.Sprite = change.Next == null ? null : StaticAvatars.Empty(colour, change.Next, hasShadow: false);
        _nextScene.Color = Color.White with { A = change.NextOpacity };
    }

    private AvatarControl CreateStandIn(Outfit outfit)
    {
        var avatar = IsBoss ? AvatarRig.Crown(outfit) : AvatarRig.Dress(outfit);
        Node.Add(avatar.Node);
        return avatar;
    }

    private void RemoveStandIn()
    {
        _standIn?.Node.Destroy();
        _standIn = null;
    }
}
