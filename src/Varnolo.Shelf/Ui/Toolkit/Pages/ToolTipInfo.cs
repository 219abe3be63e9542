using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Shows one of several tooltips by name.</summary>
internal sealed class ToolTipInfo(Animator animator) : GComponent
{
    public void ShowToolTip(string text) => animator.Play(text);
}
