using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Plays one of several tooltips by its name.</summary>
public sealed class ToolTipInfo(Animator animator) : GComponent
{
    public void ShowToolTip(string text) => animator.Play(text);
}
