using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>The steps of animations that are played one after the other.</summary>
internal sealed class AnimationSteps
{
    private readonly Queue<(Action Begin, Callback? Shown)> _waiting = new();

    /// <summary>Settles when the current step has been shown. Null if it isn't the last one of its animation.</summary>
    private Callback? _shown;

    public void Add(Action begin) => _waiting.Enqueue((begin, null));

    /// <summary>Adds the last step of an animation. The returned callback settles when it has been shown.</summary>
    public Callback AddLast(Action begin)
    {
        var shown = new Callback();
        _waiting.Enqueue((begin, shown));
        return shown;
    }

    /// <summary>Ends the current step. If it was the last one of its animation, returns the callback to settle.</summary>
    public Callback? End()
    {
        var shown = _shown;
        _shown = null;
        return shown;
    }

    public void BeginNext()
    {
        if (!_waiting.TryDequeue(out var next)) return;
        _shown = next.Shown;
        next.Begin();
    }

    /// <summary>Drops all steps, and settles the callbacks of their animations.</summary>
    public void Cancel()
    {
        Callback?[] callbacks = [_shown, .. _waiting.Select(static step => step.Shown)];
        _waiting.Clear();
        _shown = null;
        foreach (var callback in callbacks) callback?.Settle();
    }
}
