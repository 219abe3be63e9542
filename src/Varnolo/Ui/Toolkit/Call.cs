using System.Collections;
using Stagix;

namespace Varnolo.Ui.Toolkit;

internal enum CallTarget { Any = 0, Animation = 1, Effect = 2 }

internal enum CallType { Start = 0, Finish = 1 }

/// <summary>Runs an action whenever the <see cref="Animatable"/> on its node starts or finishes.</summary>
internal sealed class Call : GComponent
{
    public CallTarget CallWhen { get; init; }

    /// <summary>The clip that triggers the action when <see cref="CallWhen"/> is an animation.</summary>
    public Clip? Target { get; init; }
    public CallType CallType { get; init; }
    public float Delay { get; init; }
    public Action? StagixEvent { get; set; }

    public void CallOut(Clip? clip)
    {
        var isCalled = CallWhen switch
        {
            CallTarget.Any => true,
            CallTarget.Animation => Target == clip,
            _ => false,
        };
        if (isCalled) Invoke();
    }

    private void Invoke()
    {
        if (Delay > 0) StartRoutine(InvokeLater());
        else StagixEvent.Raise(nameof(Call));
    }

    private IEnumerator InvokeLater()
    {
        yield return Wait.Seconds(Delay);
        StagixEvent.Raise(nameof(Call));
    }
}
