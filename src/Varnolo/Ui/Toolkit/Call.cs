using System.Collections;
using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>Which playbacks run the action of a <see cref="Call"/>.</summary>
internal enum CallTarget
{
    /// <summary>The playbacks of all clips.</summary>
    Any = 0,

    /// <summary>The playbacks of a single clip.</summary>
    Animation = 1,

    /// <summary>None, because effects don't run actions.</summary>
    Effect = 2,
}

/// <summary>Whether the action runs when a playback starts or when it finishes.</summary>
internal enum CallType { Start = 0, Finish = 1 }

/// <summary>Runs an action whenever the <see cref="Animatable"/> on its node starts or finishes a clip.</summary>
internal sealed class Call : GComponent
{
    public CallTarget CallWhen { get; init; }

    /// <summary>The clip that runs the action if <see cref="CallWhen"/> is <see cref="CallTarget.Animation"/>.</summary>
    public Clip? Target { get; init; }
    public CallType CallType { get; init; }

    /// <summary>How long the action waits, in seconds.</summary>
    public float Delay { get; init; }

    /// <summary>The action to run.</summary>
    public Action? StagixEvent { get; set; }

    /// <summary>Called by the animatable at the start or at the end of a playback, as <see cref="CallType"/> says.</summary>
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
