using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Shows one of several tooltips. Each has its own state of the animator.</summary>
internal sealed class ToolTipInfo(Animator animator) : GComponent
{
    public void ShowToolTip(string state) => animator.Play(state);
}
