using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Which popups a listener can tell apart: an offer during a match, and all others.</summary>
public enum PopupType { PopupDisplay = 0, PowerUpInGameOffer = 1 }

/// <summary>The base class of popups in a <see cref="PopupBook"/>. It opens and closes the book that contains it.</summary>
public abstract class PopupDisplay : StageletServiceReceiver, PopupBook.BackcastHideReceiver, IBackTarget
{
    /// <summary>Raised when any of these popups opens.</summary>
    public static event Action<PopupType>? OnOpenPopUp;

    /// <summary>Raised when any of these popups closes.</summary>
    public static event Action<PopupType>? OnClosePopUp;

    /// <summary>Raised when this particular popup opens.</summary>
    public event Action? OnDisplayPopup;

    public virtual PopupType Type => PopupType.PopupDisplay;

    public bool IsShowing => PopupBook?.IsShowingPopup() == true;

    private PopupBook? PopupBook => this.GetComponentInParents<PopupBook>();

    /// <summary>Opens the popup.</summary>
    public void Display()
    {
        PopupBook?.Popup();
        OnDisplay();
        OnDisplayPopup.Raise(nameof(PopupDisplay));
        OnOpenPopUp.Raise(Type, nameof(PopupDisplay));
    }

    public void Close()
    {
        OnClose();
        PopupBook?.Hide();
        OnClosePopUp.Raise(Type, nameof(PopupDisplay));
    }

    /// <summary>Called when the player taps the backdrop.</summary>
    public void OnBackcastHide() => Close();

    public virtual bool GoBack()
    {
        if (!IsShowing) return false;
        Close();
        return true;
    }

    /// <summary>For subclasses: called when the popup opens.</summary>
    protected virtual void OnDisplay() { }

    /// <summary>For subclasses: called before the popup closes.</summary>
    protected virtual void OnClose() { }
}
