using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.LegacyBoard;

/// <summary>Joins the older board to the referee, and through him to somebody on another machine.</summary>
internal sealed class FarTable(ICloud cloud, DuelTerms terms, BoardFlow board) : BaseService(autoInitialize: false), IPvPMatchService
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), CheckPause = TimeSpan.FromSeconds(2), SilentAbsence = TimeSpan.FromSeconds(2);

    private readonly MissedTime _missed = new(GameClock.Instance);
    private DateTimeOffset? _lostSince;

    /// <summary>The player's next turn may have less time than the board thinks: it had begun before he saw it.</summary>
    private bool _isUnsure = true;

    public bool IsReconnecting => GameClock.Instance.GetUtcNow() - _lostSince >= SilentAbsence;

    public float? SilenceLeft =>
        board is { IsTurn: true, ActivePlayer.IsPlayerControlled: false, Clock: { IsRunning: true } clock } && clock.Remaining < clock.OpponentTimeBuffer
            ? clock.Remaining
            : null;

    /// <summary>Whether the player loses if he lets the time of this turn pass, too.</summary>
    public bool IsLastChance => board is { IsTurn: true, ActivePlayer.IsPlayerControlled: true, Clock.IgnoredTurnsRemaining: 1 };

    public UnsentMoves? Unsent => Line.Unsent is { Length: > 0 } moves ? new(terms.MatchId, 0, []) { OlderMoves = moves } : null;

    public bool HasWon => board.Standings.Victor == board.Players[0];

    public string? GivenUpMatch { get; private set; }

    public NetworkInterface<BoardMove> Line { get; } = new(cloud.Documents, BoardMove.TryParse) { RetryPause = RetryPause };

    /// <summary>What a player may use, as the referee knows it.</summary>
    public IHand Bring(Player player) =>
        new DuelHand(
            PowerupRule.FromTerms(player.Id == terms.Player1 ? terms.Boosts1 : terms.Boosts2),
            player.IsPlayerControlled ? new LoadoutHand(player.Controller.Profile) : null);

    /// <summary>The player goes before anything was played.</summary>
    public Task Leave(string player) => Line.AbortMatch(terms.MatchId, player);

    public void StartMatch() => Watch().LogFailure("[FarTable] Nobody watches the line");

    /// <param name="seconds">How long this frame is.</param>
    public void Update(float seconds) => _isUnsure |= _missed.HasPassed(seconds);

    /// <summary>
    /// Tells the referee that the opponent is silent, until he finds it long enough or the opponent moves after all. For the
    /// referee the match may have ended otherwise, too.
    /// </summary>
    public async Task ReportSilence()
    {
        var state = board.State;
        var player = board.Players[0].Id;
        var since = GameClock.Instance.GetTimestamp();
        while (IsWaiting())
        {
            try
            {
                await cloud.Documents.Write([DuelDocument.Submit(
                    terms.MatchId, player, 0, new() { Kind = DuelActionKind.Left, Player = terms.OtherOf(player) })]);
            }
            catch (CloudException) { }
            await Task.Delay(RetryPause, GameClock.Instance);
            var result = await FindResult();
            if (!IsWaiting()) return;
            if (result != null) board.CutShort(result.Winner == player);
            else if (_lostSince != null) since = GameClock.Instance.GetTimestamp();
            else if (GameClock.Instance.GetElapsedTime(since) > RefereeClock.LongestDoubt)
            {
                GivenUpMatch = terms.MatchId;
                board.CutShort(isWon: true);
                RefereeClock.LeaveUndecided(cloud, terms, player).LogCloudFailure("[FarTable] The match may go on at the server");
            }
        }

        bool IsWaiting() => board.IsPlaying && board.State == state;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<DuelResult?> FindResult()
    {
        try
        {
            return DuelDocument.ReadResult(await cloud.Documents.Read(DuelDocument.Of(terms.MatchId)));
        }
        catch (Exception exception) when (exception is CloudException or FormatException)
        {
            return null;
        }
    }

    /// <summary>
    /// Who only waits for the opponent shall know, too, that nothing can come. And whoever was silent for too long because his
    /// line was away finds that his seat has been taken.
    /// </summary>
    private async Task Watch()
    {
        var game = board.Terms;
        using var listening = cloud.Documents.Listen(DuelDocument.Of(terms.MatchId), match =>
        {
            if (IsPlaying() && DuelDocument.HasLeft(match, terms, board.Players[0].Id)) board.CutShort(isWon: false);
        });
        cloud.OnConnected += Doubt;
        using var hearing = new Subscription(() => cloud.OnConnected -= Doubt);
        while (IsPlaying())
        {
            if (await cloud.Check() != CloudStatus.Available) _lostSince ??= GameClock.Instance.GetUtcNow();
            else
            {
                var isBack = _lostSince != null;
                _lostSince = null;
                _isUnsure |= isBack;
                if (_isUnsure && board is { IsTurn: true, ActivePlayer: { } player } && (isBack || player.IsPlayerControlled)) _isUnsure = !await FollowReferee(player);
            }
            await Task.Delay(CheckPause, GameClock.Instance);
        }

        bool IsPlaying() => game != null && ReferenceEquals(game, board.Terms);

        void Doubt() => _isUnsure = true;

        // The opponent may not even have known that it is his turn, nor the player that it is his own.
        async Task<bool> FollowReferee(Player player)
        {
            var state = board.State;
            if (await RefereeClock.FindTimeLeft(cloud, terms, board.Players[0].Id) is not { } left || !IsPlaying() || !board.IsTurn || board.State != state)
                return false;
            if (player.IsPlayerControlled) board.Clock.Correct(RefereeClock.GiveTimeToSee(left));
            else board.Clock.Prolong(left);
            return player.IsPlayerControlled;
        }
    }
}
