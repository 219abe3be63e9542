using Varnolo.Players.Profiles.Names;

namespace Varnolo.Match.Online.Identity;

/// <summary>Fails if another player already has the name. <see cref="MultiplayerIdentity"/> notifies the validator of the result.</summary>
internal sealed class ExistingUsernameValidator(MultiplayerIdentity identity) : ServerValidator, UsernameAvailableListener
{
    private string _checkedName = "";

    public override CombinedText FailMessage => Phrases.NameTaken(CombinedText.Untranslated(_checkedName));

    /// <summary>Starts waiting for the result of this name.</summary>
    public override void Validate(string text)
    {
        Log.Info("Sent check username");
        _checkedName = text;
        IsValid = ValidationState.VALIDATING;
    }

    public void OnUsernameAvailable(string username) => SetResult(username, isFree: true);

    /// <summary>Called when the name is taken. The player's own name still counts as available.</summary>
    public void OnUsernameTaken(string username) => SetResult(username, username == identity.Username);

    private void SetResult(string username, bool isFree)
    {
        Log.Info($"Received {(isFree ? "available" : "taken")}");
        if (username != _checkedName) return;
        IsValid = isFree ? ValidationState.PASS : ValidationState.FAIL;
        TriggerOnServerValidatedListeners(IsValid);
    }
}
