using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Plays one of several tooltips by its name.</summary>
internal sealed class ToolTipInfo(Animator animator) : GComponent
{
    public void ShowToolTip(string text) => animator.Play(text);
}
