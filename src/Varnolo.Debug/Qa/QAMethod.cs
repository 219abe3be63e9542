using System.Numerics;
using Stagix;

namespace Varnolo.Debug.Qa;

/// <summary>A small button beside an element of the game.</summary>
/// <param name="ButtonName">The caption.</param>
/// <param name="Id">Identifies the button in recorded sessions, together with its node.</param>
/// <param name="Script">The component that added the button. The button is shown beside its node.</param>
/// <param name="Run">The action to run when the button is pressed.</param>
/// <param name="AbsoluteOffset">The offset from the node's centre, in pixels of a 720 × 1280 screen, with y pointing down.</param>
/// <param name="RelativeOffset">An additional offset, as a fraction of the screen's size.</param>
internal sealed record QAMethod(
    string ButtonName, string Id, Stagelet Script, Action Run, Vector2 AbsoluteOffset = default, Vector2 RelativeOffset = default)
{
    /// <summary>Returns whether the button is currently shown. If null, it always is.</summary>
    public Func<bool>? ShouldShow { get; init; }
}

/// <summary>Notified of every press of a QA button.</summary>
internal interface IQAMethodCalledListener
{
    void OnQAMethodCalled(QAMethod method);
}
