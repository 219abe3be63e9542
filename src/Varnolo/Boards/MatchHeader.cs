using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Boards;

/// <summary>Introduces the opponent of each match in the header, and makes both avatars watch the stones.</summary>
internal sealed partial class MatchIntroduction(MatchHeader header) : MatchFollower
{
    [Injected] private partial IAvatarService? AvatarService { get; }
    [Injected] private partial IStoneLandingService? Landings { get; }
    [Injected] private partial CharacterManager? CharacterManager { get; }

    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is not StartMatchMoveData { MatchParameters: var match }) return;
        var name = match.Metadata?.OpponentName;
        var avatars = AvatarService?.PlayerAvatarSet;
        if (CharacterManager?.Player is { } player) avatars?.PlayerAvatar.SetAvatar(player);
        header.Introduce(name, isPerson: match.IsDuel, () => avatars?.PlayerAvatar.AvatarControl, FindOpponentAvatar);

        // The avatar slot may still hold a different opponent if the match wasn't started from the map. The header then shows a stand-in, which
        // doesn't react to the match.
        AvatarControl? FindOpponentAvatar()
        {
            var slot = avatars?.OpponentAvatar;
            return slot?.CurrentProfile is { } opponent && HasName(opponent, name) ? slot.AvatarControl : null;
        }
    }

    protected override void Start() => Init().LogFailure("[MatchHeader] Could not follow the match, so the opponent is not shown");

    protected override void StartFollowing()
    {
        if (Landings != null) Own(Landings.ListenToAllLandings(landing => header.Watch(landing.WorldPosition)));
    }

    private static bool HasName(Profile profile, string? name) => profile.Username == name || (profile as CharacterProfile)?.ChallengerName == name;
}

/// <summary>Shows both players' names, faces and reactions above the board. Scores and target are drawn on top of it.</summary>
public sealed partial class MatchHeader : StageletServiceReceiver
{
    private readonly Group _group = new() { Alpha = 0 };
    private readonly AvatarFrame _playerFrame = new(Palette.Player) { IsTicklish = true };
    private readonly AvatarFrame _opponentFrame = new(Palette.Opponent) { IsTicklish = true };
    private readonly Label _opponentName = new(BoardTypography.Name) { Align = TextAlign.Right, Fit = TextFit.Shrink, MinScale = .3f, ReadsTags = false };

    private bool _isWaitingForBoard;

    [Injected] private partial IAvatarService? AvatarService { get; }

    public MatchHeader()
    {
        _playerFrame.Scene = FindScene;
        _opponentFrame.Scene = FindScene;

        SceneChange? FindScene() => AvatarService?.PlayerAvatarSet?.Scene;
    }

    public Stagenode Build() => new("Header", Rect.Around(0, 816, 996, 172))
    {
        this, new AboveBoard(), _group,
        new Picture(SlabArt.Slab(ColorScheme.Frame, 64, 12)),
        _playerFrame.In(Rect.Around(-398, -2, 156, 156)),
        _opponentFrame.In(Rect.Around(398, -2, 156, 156)),
        new Stagenode("Player", Rect.Around(-204, 32, 200, 60)) { new Label(Phrases.BoardYou, BoardTypography.Name) { Align = TextAlign.Left } },
        new Stagenode("Opponent", Rect.Around(214, 32, 180, 60)) { _opponentName },
    };

    public string Opponent { get; private set; } = "";

    /// <summary>Shows the opponent's mood on their face. Only used by the older board. On the newer one, <see cref="AvatarReaction"/> does this.</summary>
    public void React(Mood mood)
    {
        var expression = mood switch
        {
            Mood.Sad => Expressions.Angry,
            Mood.Doubtful => Expressions.Think,
            Mood.Delighted => Expressions.Taunt,
            _ => null,
        };
        if (expression != null) _opponentFrame.Play(expression);
    }

    /// <param name="isPerson">Whether the opponent is a player, or a bot that replaces one in a duel. Their name is shown exactly as it's written.</param>
    /// <param name="getPlayerAvatar">Returns the player's existing avatar, or null to let the frame create one.</param>
    /// <param name="getOpponentAvatar">Like <paramref name="getPlayerAvatar"/>, for the opponent.</param>
    public void Introduce(string? name, bool isPerson, Func<AvatarControl?>? getPlayerAvatar = null, Func<AvatarControl?>? getOpponentAvatar = null)
    {
        Opponent = name ?? "";
        _isWaitingForBoard = _group.Alpha == 0;
        _opponentName.Phrase = Cast.GetDisplayName(name, isPerson);
        _playerFrame.Show(Faces.OutfitOf(Cast.You.Id), getPlayerAvatar);
        _opponentFrame.IsBoss = !isPerson && Array.Exists(Cast.Bosses, boss => boss.Id == name);
        _opponentFrame.Show(isPerson ? Faces.OutfitOfPerson(Opponent) : Faces.OutfitOf(Opponent), getOpponentAvatar);
    }

    /// <summary>Makes both avatars look at a position.</summary>
    public void Watch(Vector2 place)
    {
        _playerFrame.LookAt(place);
        _opponentFrame.LookAt(place);
    }

    // Show the header together with the board, which takes a moment to be painted.
    protected override void Update()
    {
        if (!_isWaitingForBoard || Stage.Scenes.FindFirst<BoardSkin>() is not { Curtain.IsDown: false }) return;
        _isWaitingForBoard = false;
        _group.Alpha = 1;
    }
}
