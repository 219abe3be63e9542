using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Qa;

/// <summary>A small button beside an element of the game.</summary>
/// <param name="ButtonName">The caption.</param>
/// <param name="Method">The name that identifies the button in recorded sessions.</param>
/// <param name="Probexable">The script on the node beside which the button is shown.</param>
/// <param name="AbsoluteOffset">The offset from the node's centre, in pixels of a 720 × 1280 screen, with y pointing down.</param>
/// <param name="RelativeOffset">An additional offset, as a fraction of the screen's size.</param>
internal sealed record QAMethod(
    string ButtonName, string Method, Stagelet Probexable, Action Run, Vector2 AbsoluteOffset = default, Vector2 RelativeOffset = default)
{
    /// <summary>Returns whether the button is currently shown. If null, it always is.</summary>
    public Func<bool>? ShouldShow { get; init; }
}

/// <summary>Notified of every press of a QA button.</summary>
internal interface IQAMethodCalledListener
{
    void OnQAMethodCalled(QAMethod method);
}
