using Varnolo.Online;

namespace Varnolo.Players.Profiles.Names;

public enum ValidationState
{
    PASS = 0,

    /// <summary>The result isn't known yet.</summary>
    VALIDATING = 1,
    FAIL = 2,
}

/// <summary>A rule for names that players enter.</summary>
public abstract class Validator
{
    /// <summary>The result for the text that was last checked: valid, invalid or not known yet.</summary>
    public ValidationState State { get; protected set; } = ValidationState.VALIDATING;

    /// <summary>The message for players whose name breaks the rule.</summary>
    public abstract CombinedText FailMessage { get; }

    public abstract void Validate(string text);
}

/// <summary>A rule that can be checked immediately on this machine.</summary>
public abstract class ClientValidator : Validator;

/// <summary>
/// A rule that is only checked when the player pauses or has finished. The result may arrive later, for example from a server, and applies to the text for
/// which it was requested.
/// </summary>
public abstract class ServerValidator : Validator
{
    private readonly List<OnServerValidatedListener> _listeners = [];

    /// <summary>Notified when a result is known.</summary>
    public interface OnServerValidatedListener
    {
        void OnOnServerValidated(ValidationState state);
    }

    public void AddOnServerValidatedListener(OnServerValidatedListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveOnServerValidatedListener(OnServerValidatedListener listener) => _listeners.Remove(listener);

    public void TriggerOnServerValidatedListeners(ValidationState state)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnOnServerValidated(state);
    }

    /// <summary>Discards the last result. Called when the text has changed.</summary>
    public virtual void Reset() => State = ValidationState.VALIDATING;
}

/// <summary>Rejects names that contain control characters or other forbidden characters.</summary>
/// <param name="exceptions">The other forbidden characters.</param>
public sealed class CharacterExceptionValidator(string exceptions) : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameLetters(CombinedText.Untranslated(exceptions));

    public override void Validate(string text)
    {
        var hasForbidden = text.Any(letter => char.IsControl(letter) || exceptions.Contains(letter));
        State = hasForbidden ? ValidationState.FAIL : ValidationState.PASS;
    }
}

/// <summary>Requires a name that other players can read.</summary>
public sealed class LettersValidator : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameRule(Usernames.MinLength, Usernames.MaxLength);

    public override void Validate(string text) => State = PlayerNames.IsReadable(text) ? ValidationState.PASS : ValidationState.FAIL;
}

/// <summary>Checks the length, ignoring white space around the name.</summary>
public sealed class LenghtLimitValidator(int minLength, int maxLength) : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameRule(minLength, maxLength);

    public override void Validate(string text)
    {
        var length = text.Trim().Length;
        State = length >= minLength && length <= maxLength ? ValidationState.PASS : ValidationState.FAIL;
    }
}

/// <summary>Rejects offensive names. Like a server's rules, this waits until the player pauses, so that half a name isn't rejected.</summary>
public sealed class ProfanityValidator : ServerValidator
{
    public override CombinedText FailMessage => Phrases.NameRude;

    public override void Validate(string text)
    {
        State = Profanity.Mask(text) == text ? ValidationState.PASS : ValidationState.FAIL;
        TriggerOnServerValidatedListeners(State);
    }
}
