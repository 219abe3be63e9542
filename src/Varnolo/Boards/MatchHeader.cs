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
using Varnolo.Ui.Widgets;
using Type = Varnolo.Art.Type;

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
        var slots = AvatarService?.PlayerAvatarSet;
        if (CharacterManager?.Player is { } player) slots?.PlayerAvatar.SetAvatar(player);
        header.Introduce(
            name,
            match.IsDuel,
            () => slots?.PlayerAvatar.AvatarControl,
            () => slots?.OpponentAvatar is { CurrentProfile: { } opponent } slot && IsCalled(opponent, name) ? slot.AvatarControl : null);
    }

    protected override void Start() => Init().LogFailure("[MatchHeader] Nobody can be introduced");

    protected override void StartFollowing()
    {
        if (Landings != null) Own(Landings.ListenToAllLandings(landing => header.Watch(landing.WorldPosition)));
    }

    // If the match wasn't started from the map, the slot may still hold a different opponent.
    private static bool IsCalled(Profile profile, string? name) => profile.Username == name || (profile as CharacterProfile)?.ChallengerName == name;
}

/// <summary>
/// Shows both players' names and faces above the board, and how they react to the match. Scores and target are drawn on top of it.
/// </summary>
public sealed partial class MatchHeader : StageletServiceReceiver
{
    private readonly Group _look = new() { Alpha = 0 };
    private readonly AvatarFrame _own = new(Palette.Player) { IsTicklish = true }, _their = new(Palette.Opponent) { IsTicklish = true };
    private readonly Label _name = new(Type.Name) { Align = TextAlign.Right, Fit = TextFit.Shrink, ReadsTags = false };

    private bool _isExpected;

    [Injected] private partial IAvatarService? AvatarService { get; }

    public MatchHeader() => _own.Scene = _their.Scene = () => AvatarService?.PlayerAvatarSet?.Scene;

    public Stagenode Build() => new("Header", Rect.Around(0, 816, 996, 172))
    {
        this, _look,
        new Picture(SlabArt.Slab(ColorScheme.Frame, 64, 12)),
        _own.In(Rect.Around(-398, -2, 156, 156)),
        _their.In(Rect.Around(398, -2, 156, 156)),
        new Stagenode("Player", Rect.Around(-204, 32, 200, 60)) { new Label(Phrases.BoardYou, Type.Name) { Align = TextAlign.Left } },
        new Stagenode("Opponent", Rect.Around(222, 32, 164, 60)) { _name },
    };

    public string Opponent { get; private set; } = "";

    /// <summary>Shows on the opponent's face how the match is going.</summary>
    public void React(Mood mood)
    {
        if (mood switch { Mood.Sad => Expressions.Angry, Mood.Doubtful => Expressions.Think, Mood.Delighted => Expressions.Taunt, _ => null } is { } expression)
            _their.Play(expression);
    }

    /// <param name="isPerson">Whether the opponent is a real player, whose name is shown exactly as they wrote it.</param>
    /// <param name="own">Returns the player's existing avatar, or null to let the frame create one.</param>
    /// <param name="theirs">The same for the opponent.</param>
    public void Introduce(string? name, bool isPerson, Func<AvatarControl?>? own = null, Func<AvatarControl?>? theirs = null)
    {
        Opponent = name ?? "";
        _isExpected = _look.Alpha == 0;
        _name.Phrase = Cast.GetDisplayName(name, isPerson);
        _own.Show(Faces.OutfitOf(Cast.You.Id), own);
        _their.Show(isPerson ? Faces.OutfitOfPerson(Opponent) : Faces.OutfitOf(Opponent), theirs);
    }

    /// <summary>Makes both avatars look at a place.</summary>
    public void Watch(Vector2 place)
    {
        _own.LookAt(place);
        _their.LookAt(place);
    }

    // The header appears together with the board, which takes a moment to be painted.
    protected override void Update()
    {
        if (!_isExpected || Stage.Scenes.FindFirst<BoardSkin>() is not { Curtain.IsDown: false }) return;
        _isExpected = false;
        _look.Alpha = 1;
    }
}
