using System.Collections;
using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>The clips to which a <see cref="Call"/> reacts.</summary>
internal enum CallTarget
{
    Any = 0,

    /// <summary>Only <see cref="Call.Target"/>.</summary>
    Animation = 1,

    /// <summary>No clip, so the action never runs. The game doesn't use this yet.</summary>
    Effect = 2,
}

/// <summary>The moment at which a <see cref="Call"/> reacts: when a clip starts, or when it has ended.</summary>
internal enum CallType { Start = 0, Finish = 1 }

/// <summary>Runs an action whenever the <see cref="Animatable"/> on its node starts or finishes a clip.</summary>
internal sealed class Call : GComponent
{
    /// <summary>Which clips run the action: any, or only <see cref="Target"/>.</summary>
    public CallTarget CallWhen { get; init; }
    public Clip? Target { get; init; }
    public CallType CallType { get; init; }

    /// <summary>How long the action waits, in seconds.</summary>
    public float Delay { get; init; }

    /// <summary>The action to run.</summary>
    public Action? StagixEvent { get; set; }

    /// <summary>Called by the animatable when a clip has reached the moment of this <see cref="CallType"/>.</summary>
    public void CallOut(Clip? clip)
    {
        if (!RespondsTo(clip)) return;
        if (Delay > 0) StartRoutine(RunLater());
        else Run();
    }

    private bool RespondsTo(Clip? clip) => CallWhen switch
    {
        CallTarget.Any => true,
        CallTarget.Animation => clip == Target,
        _ => false,
    };

    private IEnumerator RunLater()
    {
        yield return Wait.Seconds(Delay);
        Run();
    }

    private void Run() => StagixEvent.Raise(nameof(Call));
}
