using Varnolo.Art.Avatars;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Announcements;

/// <summary>
/// Shows banners for notable moves, and counts the rounds won against the bot. The match waits for banners that players
/// must read: who starts, a new round, and why the last one ended.
/// </summary>
internal sealed class AnnouncementUIController(params IEnumerable<AnnouncementView> views) : MatchFollower
{
    private readonly Dictionary<AnnouncementType, AnnouncementView> _views = views.ToDictionary(static view => view.AnnouncementType);

    public override bool IsBusy => IsPlaying(AnnouncementType.Round) || IsPlaying(AnnouncementType.StartingPlayer) || IsPlaying(AnnouncementType.EmptySide);

    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is EndRoundMoveData end) CountRoundWin(end);
        if (processedMove.MovePlayed.MoveData is StartTurnMoveData) HideAnnouncement(AnnouncementType.ExtraMove);
        if (FindAnnouncement(processedMove) is { } type && _views.TryGetValue(type, out var view))
        {
            // The banner for extra moves has a place of its own, and may still be visible from the previous one.
            if (type == AnnouncementType.ExtraMove) Show(view, processedMove);
            else ShowAnnouncement(type, processedMove);
        }
        if (processedMove.MovePlayed.MoveData is StartTurnMoveData { TurnIndex: 0 } firstTurn) AnnounceStartingPlayer(firstTurn.TurnPlayerId);
    }

    /// <summary>Shows a banner and hides all others.</summary>
    /// <param name="customText">Null for the banner's default text.</param>
    public void ShowAnnouncement(AnnouncementType announcementType, ProcessedMove move, string? customText = null)
    {
        if (!_views.TryGetValue(announcementType, out var view))
        {
            Log.Warning($"Announcement handler of type '{announcementType}' not found.");
            return;
        }
        HideAllAnnouncements();
        Show(view, move, customText);
    }

    public void HideAnnouncement(AnnouncementType announcementType)
    {
        if (_views.TryGetValue(announcementType, out var view)) view.Hide();
    }

    public void HideAllAnnouncements()
    {
        foreach (var view in _views.Values) view.Hide();
    }

    private void Show(AnnouncementView view, ProcessedMove move, string? customText = null)
    {
        view.SetText(customText);
        view.SetOwner(HasOpponentEarned(move));
        view.Show(move);
    }

    /// <summary>Announces that the opponent starts, so that players know why stones move before their first turn.</summary>
    private void AnnounceStartingPlayer(string? playerId)
    {
        if (!_views.TryGetValue(AnnouncementType.StartingPlayer, out var view)
                || !VarnoloCoreService.TryGetMatchParameters(out var match)
                || playerId != match.OpponentId)
            return;
        HideAllAnnouncements();
        view.ShowText(Phrases.BoardBegins(Cast.GetDisplayName(match.Metadata?.OpponentName, match.IsDuel)).ToUpper());
    }

    private bool IsPlaying(AnnouncementType type) => _views.TryGetValue(type, out var view) && !view.IsComplete;

    private static AnnouncementType? FindAnnouncement(ProcessedMove move) => move.MovePlayed.MoveData switch
    {
        CaptureMoveData => AnnouncementType.Capture,
        ExtraMoveData => AnnouncementType.ExtraMove,
        ScoreDrawMoveData => AnnouncementType.Tiebreaker,
        TimedOutMoveData => AnnouncementType.TimeOut,
        EmptyBoardSideMoveData => AnnouncementType.EmptySide,
        StartRoundMoveData { HasMultipleRounds: true } => AnnouncementType.Round,
        _ => null,
    };

    private bool HasOpponentEarned(ProcessedMove move)
    {
        var playerId = move.MovePlayed.MoveData switch
        {
            CaptureMoveData capture => capture.CapturingPlayerId,
            ExtraMoveData extraMove => extraMove.TurnPlayerId,
            _ => null,
        };
        return playerId != null && VarnoloCoreService.TryGetMatchParameters(out var parameters) && playerId == parameters.OpponentId;
    }

    // The count is kept in the match's metadata, where all later banners and screens read it.
    private void CountRoundWin(EndRoundMoveData end)
    {
        if (!VarnoloCoreService.TryGetMatchParameters(out var parameters) || parameters.Metadata is not PvEMatchMetadata metadata) return;
        if (end.PlayerScore > end.OpponentScore) metadata.PlayerRoundWins++;
        else if (end.PlayerScore < end.OpponentScore) metadata.OpponentRoundWins++;
    }
}
