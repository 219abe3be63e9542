using Varnolo.Players.Profiles.Names;

namespace Varnolo.Match.Online.Identity;

/// <summary>
/// Fails if another player already has the name. It doesn't ask the server itself: it waits until <see cref="MultiplayerIdentity"/>, to which it has to be
/// added as a listener, reports whether the name is available.
/// </summary>
internal sealed class ExistingUsernameValidator(MultiplayerIdentity identity) : ServerValidator, UsernameAvailableListener
{
    private string _checkedName = "";

    public override CombinedText FailMessage => Phrases.NameTaken(CombinedText.Untranslated(_checkedName));

    /// <summary>Waits for the answer for this name.</summary>
    public override void Validate(string text)
    {
        Log.Info("Sent check username");
        _checkedName = text;
        State = ValidationState.VALIDATING;
    }

    public void OnUsernameAvailable(string username) => SetResult(username, isFree: true);

    public void OnUsernameTaken(string username)
    {
        var isOwnName = username == identity.Username;
        SetResult(username, isFree: isOwnName);
    }

    private void SetResult(string username, bool isFree)
    {
        Log.Info($"Received {(isFree ? "available" : "taken")}");
        if (username != _checkedName) return;
        State = isFree ? ValidationState.PASS : ValidationState.FAIL;
        TriggerOnServerValidatedListeners(State);
    }
}
