using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;
using Type = Varnolo.Art.Type;

namespace Varnolo.Boards;

/// <summary>Says above the board who plays against whom, and shows how both take it. Scores and target stand on it.</summary>
public sealed partial class MatchHeader : MatchFollower
{
    private readonly Group _look = new() { Alpha = 0 };
    private readonly AvatarFrame _own = new(Palette.Player) { IsTicklish = true }, _their = new(Palette.Opponent) { IsTicklish = true };
    private readonly Label _name = new(Type.Name) { Align = TextAlign.Right, Fit = TextFit.Shrink };

    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial IStoneLandingService? Landings { get; }
    [Injected] private partial CharacterManager? CharacterManager { get; }

    public Stagenode Build() => new("Header", Rect.Around(0, 816, 996, 172))
    {
        this, _look,
        new Picture(SlabArt.Slab(Coat.Frame, 64, 12)),
        _own.In(Rect.Around(-398, -2, 156, 156)),
        _their.In(Rect.Around(398, -2, 156, 156)),
        new Stagenode("Player", Rect.Around(-204, 32, 200, 60)) { new Label(Phrases.BoardYou, Type.Name) { Align = TextAlign.Left } },
        new Stagenode("Opponent", Rect.Around(204, 32, 200, 60)) { _name },
    };

    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not StartMatchMoveData { MatchParameters.Metadata: var metadata }) return;
        var name = (metadata as PvEMatchMetadata)?.OpponentName;
        _name.Says = Cast.NameOf(name).ToUpper();
        var (player, slots) = (CharacterManager?.Player, AvatarService?.PlayerAvatarSet);
        if (player != null) slots?.PlayerAvatar.SetAvatar(player);
        _own.Show(player?.Outfit ?? Cast.You.Outfit, () => slots?.PlayerAvatar.AvatarControl);
        // A match that did not begin on the map may find somebody else in the slot.
        _their.Show(Faces.OutfitOf(name ?? ""), () => slots?.OpponentAvatar is { CurrentProfile: var opponent } slot && (name == null || (opponent as CharacterProfile)?.ChallengerName == name) ? slot.AvatarControl : null);
    }

    // It comes together with the board, which takes a moment to be painted.
    protected override void Update()
    {
        if (_look.Alpha == 0 && Stage.Scenes.FindFirst<BoardSkin>() is { Curtain.IsDown: false }) _look.Alpha = 1;
    }

    protected override void Start() => Init().LogFailure("[MatchHeader] Nobody can be introduced");

    protected override void StartFollowing()
    {
        if (Landings == null) return;
        Own(Landings.ListenToAllLandings(landing => Watch(landing.WorldPosition)));
    }

    /// <summary>Both follow the stones with their eyes.</summary>
    private void Watch(Vector2 place)
    {
        _own.LookAt(place);
        _their.LookAt(place);
    }
}
