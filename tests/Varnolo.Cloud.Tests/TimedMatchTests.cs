using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

/// <summary>
/// Matches in a cloud whose clock the test sets. One account plays both Ada and Bo, like two windows on the same machine. The stranger's account usually plays Eve.
/// </summary>
public abstract class TimedMatchTests : IDisposable
{
    private protected readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private protected readonly TestClock _clock = new();
    private protected readonly CloudDatabase _database;
    private protected readonly EmbeddedCloud _cloud, _stranger;

    protected TimedMatchTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        _database = new(file, _clock);
        _cloud = new(file, null, clock: _clock);
        _stranger = new(file, null, clock: _clock);
    }

    private protected static CancellationToken Stop => TestContext.Current.CancellationToken;

    public void Dispose()
    {
        _cloud.Dispose();
        _stranger.Dispose();
        _database.Dispose();
        TestFolder.Delete(_folder);
    }

    /// <summary>Starts a match between Ada and the opponent. Ada has the first turn.</summary>
    private protected async Task<string> Begin(int rules = DuelTerms.CurrentRules, string opponent = "Bo")
    {
        await Search(_cloud, "Ada", rules: rules);
        var match = (await Search(_cloud, opponent, rules: rules))!;
        // The cloud chooses the starting player at random.
        await Change(match, FirestoreConstants.StartingPlayerIdFieldName, "Ada");
        foreach (var player in (string[])["player1", "player2"])
            await _cloud.Documents.Update(DuelDocument.GetPath(match), new Dictionary<string, object?> { [$"{player}Present"] = true });
        return match;
    }

    /// <returns>The match that the player finds immediately, or null.</returns>
    private protected static async Task<string?> Search(EmbeddedCloud cloud, string player, string code = "", int rules = DuelTerms.CurrentRules)
    {
        if (cloud.Account.CurrentUser == null) await cloud.Account.SignInAnonymously(Stop);
        await cloud.Documents.Delete(CloudPath.Of("player_matches", player));
        await cloud.Documents.Set(CloudPath.Of("match_queue", player), new { level = 1, room_code = code, rules });
        return await FindMatch(cloud, player);
    }

    private protected static async Task<string?> FindMatch(EmbeddedCloud cloud, string player) =>
        (await cloud.Documents.Read(CloudPath.Of("player_matches", player), Stop)).TryGet<string>("Match.id", out var id) ? id : null;

    private protected Task<IReadOnlyDictionary<string, object?>> Call(string function, object request) => Call(_cloud, function, request);

    private protected static async Task<IReadOnlyDictionary<string, object?>> Call(EmbeddedCloud cloud, string function, object request) =>
        (IReadOnlyDictionary<string, object?>)(await cloud.Functions.Call(
            FirebaseFunctionParameterConstants.Region, function, CloudValue.ToMap(request), Stop))!;

    /// <summary>Asks the cloud to void a match because a player leaves it or has waited for the opponent in vain.</summary>
    private protected static async Task<bool> TryVoid(EmbeddedCloud cloud, string player, string match, bool isLeaving) =>
        (bool)(await Call(cloud, "voidMatch", new { playerId = player, matchId = match, isLeaving }))["isVoid"]!;

    private protected Task<bool> Change(string match, string field, object value) => _database.Run(session =>
    {
        new DocumentTable(session).Write(DocumentWrite.Merge(DuelDocument.GetPath(match), new Dictionary<string, object?> { [field] = value }));
        return true;
    });

    private protected async Task<DuelResult?> ReadResult(string match) => DuelDocument.ReadResult(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));

    /// <summary>Lets time pass while the cloud is running.</summary>
    private protected async Task PassTime(int seconds)
    {
        for (; seconds > 0; seconds -= 5)
        {
            _clock.Now += TimeSpan.FromSeconds(5);
            await _database.Run(Heartbeat.Beat);
        }
    }

    private protected Task<DuelResult?> Leave(string match, string player) => SubmitLeaving(match, sender: player, leaver: player);

    /// <summary>Reports that a player has stopped responding. The cloud only believes it if their time is up.</summary>
    private protected Task<DuelResult?> ReportSilence(string match, string silentPlayer, string reporter) =>
        SubmitLeaving(match, sender: reporter, leaver: silentPlayer);

    /// <returns>The result of the match, or null if it continues.</returns>
    private async Task<DuelResult?> SubmitLeaving(string match, string sender, string leaver)
    {
        var leaving = DuelDocument.CreateActionWrite(match, sender, 0, new() { Kind = DuelActionKind.Left, Player = leaver });
        await CloudTests.Refusal(_cloud.Documents.Write([leaving], Stop));
        return await ReadResult(match);
    }
}
