using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Session;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players;

namespace Varnolo.Match.Online;

/// <summary>After a match with a friend, each of the two learns whether the other one wants to play again.</summary>
public sealed partial class Rematches() : BaseService(autoInitialize: false)
{
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial PvPManager PvPManager { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private DuelTerms? _terms;
    private IDisposable? _listening;

    /// <summary>Told whether the friend wants a rematch; if not, he has gone.</summary>
    public event Action<bool>? OnAnswered;

    /// <summary>What the friend has said after the last match; null while he has said nothing.</summary>
    public bool? FriendsAnswer { get; private set; }

    /// <summary>The match with the friend is over. He is listened to until the player has gone.</summary>
    public void Open()
    {
        Close();
        if (PvPManager.Duel is not { IsRemoteGame: true, Parameters: { Type: GameType.PwF, Terms: { } terms } }) return;
        _terms = terms;
        _listening = Cloud.Documents.Listen(DuelDocument.Of(terms.MatchId), match =>
        {
            if (terms != _terms
                    || DuelDocument.ReadAnswer(match, terms, terms.OtherOf(CharacterManager.Player.PlayerId)) is not { } answer
                    || answer == FriendsAnswer
                    // Who has gone does not come back.
                    || FriendsAnswer == false)
                return;
            FriendsAnswer = answer;
            OnAnswered?.Invoke(answer);
        });
    }

    /// <summary>Tells the friend, if he may still want to know. Who says no has gone.</summary>
    public void Answer(bool isWanted)
    {
        if (_terms is not { } terms) return;
        if (!isWanted) Close();
        Cloud.Documents.Write([DuelDocument.Answer(terms, CharacterManager.Player.PlayerId, isWanted)])
            .LogCloudFailure("[Rematches] The friend does not hear of it");
    }

    public override void Dispose()
    {
        Close();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void Close()
    {
        _listening?.Dispose();
        _terms = null;
        _listening = null;
        FriendsAnswer = null;
    }
}
