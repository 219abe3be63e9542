using System.Numerics;
using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Match.Engine;
using Varnolo.Ui.Parts;

namespace Varnolo.Boards.Announcements;

internal enum AnnouncementType { Capture, ExtraMove, Round, Tiebreaker, EmptySide, StartingPlayer, TimeOut }

/// <summary>A short banner over the board. It hides itself when its clip has finished; without a clip it stays.</summary>
internal class AnnouncementView : PoseLayout
{
    private bool _isOpponents;
    private IPhrase? _defaultText;
    private Sprite? _defaultRibbon;

    public required AnnouncementType AnnouncementType { get; init; }

    /// <summary>The node that is shown and hidden.</summary>
    public required Stagenode ViewPanel { get; init; }
    public ClipPlayer? Animation { get; init; }
    public Label? AnnouncementText { get; init; }
    public Picture? Ribbon { get; init; }

    /// <summary>The ribbon for banners that the opponent has earned.</summary>
    public Sprite? OpponentRibbon { get; init; }

    /// <summary>The banner's vertical position on an upright board if the player or the opponent has earned it. Null for a banner in the middle.</summary>
    public (float Player, float Opponent)? Heights { get; init; }

    /// <summary>How far the banner is from the middle of a sideways board, towards its owner's store.</summary>
    public float SidewaysX { get; init; }

    /// <summary>The motion if the banner is shown again while it's still visible. If null, the default motion starts again.</summary>
    public Clip? Repetition { get; init; }

    /// <summary>Whether the banner's clip has finished.</summary>
    public bool IsComplete => Animation?.IsPlaying != true;

    public virtual void Show(ProcessedMove move) => Show();

    public void ShowText(CombinedText text)
    {
        AnnouncementText?.Phrase = text;
        Show();
    }

    /// <summary>Shows the banner with its current text and default motion.</summary>
    public void Show() => Play(IsComplete ? null : Repetition);

    /// <param name="motion">Null for the banner's default motion.</param>
    protected void Play(Clip? motion)
    {
        ViewPanel.Active = true;
        // If the banner was shown again in the meantime, the end of the newer clip hides it.
        Animation?.Play(motion, ended: _ => HideIfComplete());

        void HideIfComplete()
        {
            if (IsComplete) ViewPanel.Active = false;
        }
    }

    public void Hide()
    {
        ViewPanel.Active = false;
        Animation?.Stop();
    }

    /// <param name="text">Null or empty for the banner's default text.</param>
    public void SetText(string? text)
    {
        if (AnnouncementText != null) AnnouncementText.Phrase = string.IsNullOrEmpty(text) ? _defaultText : CombinedText.FromTable(text);
    }

    public void SetOwner(bool isOpponent)
    {
        _isOpponents = isOpponent;
        Adapt(BoardPose.Current);
        if (Ribbon != null) Ribbon.Sprite = isOpponent ? OpponentRibbon : _defaultRibbon;
    }

    /// <summary>Places a banner that isn't in the middle. On a sideways board, it's on the lower edge, where it covers neither stones nor pits.</summary>
    protected override void Adapt(BoardPose pose)
    {
        if (Heights is not { } heights) return;
        Node.AnchoredPosition = pose.IsSideways
            ? pose.Scale * new Vector2(_isOpponents ? -SidewaysX : SidewaysX, BoardPose.SidewaysSlab.YMin)
            : new(0, _isOpponents ? heights.Opponent : heights.Player);
        Node.ArtScale = pose.IsSideways ? AboveBoard.Scale : 1;
        Node.Scale = new(Node.ArtScale);
    }

    protected override void Awake()
    {
        _defaultRibbon = Ribbon?.Sprite;
        _defaultText = AnnouncementText?.Phrase;
        ViewPanel.Active = false;
    }
}

/// <summary>Explains why a round ended before anyone reached the target: whose side ran empty, and who has more stones.</summary>
internal sealed class EmptySideAnnouncementView : AnnouncementView
{
    public required Label PlayerScoreText { get; init; }
    public required Label OpponentScoreText { get; init; }
    public required Label ReasonText { get; init; }

    public override void Show(ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is EmptyBoardSideMoveData empty) Explain(empty.EmptySide == BoardSide.PlayerSide, empty.PlayerScore, empty.OpponentScore);
    }

    public void Explain(bool isPlayersSide, int playerScore, int opponentScore)
    {
        ReasonText.Phrase = isPlayersSide ? Phrases.BoardYourSideEmpty : Phrases.BoardTheirSideEmpty;
        PlayerScoreText.SetNumber(playerScore);
        OpponentScoreText.SetNumber(opponentScore);
        Show();
    }
}

/// <summary>Announces a round with its number, the opponent and the rounds won so far.</summary>
internal sealed class RoundAnnouncementView : AnnouncementView
{
    /// <summary>The motion for all rounds but the first. It starts after the previous round's ribbon has gone.</summary>
    public required Clip LaterRound { get; init; }

    public required Label RoundNumberText { get; init; }
    public required Label OpponentNameText { get; init; }
    public required Label PlayerScoreText { get; init; }
    public required Label OpponentScoreText { get; init; }

    public override void Show(ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not StartRoundMoveData start)
        {
            Log.Error("[RoundAnnouncementView] Invalid move data for view");
            return;
        }
        var metadata = start.MatchParameters.Metadata as PvEMatchMetadata;
        ShowRound(start.RoundIndex, metadata?.OpponentName, metadata?.PlayerRoundWins ?? 0, metadata?.OpponentRoundWins ?? 0);
    }

    /// <param name="round">Zero-based.</param>
    public void ShowRound(int round, string? opponent, int playerWins, int opponentWins)
    {
        RoundNumberText.Phrase = Phrases.BoardRound(round + 1);
        OpponentNameText.Phrase = Cast.NameOf(opponent).ToUpper();
        PlayerScoreText.SetNumber(playerWins);
        OpponentScoreText.SetNumber(opponentWins);
        Play(round > 0 ? LaterRound : null);
    }
}
