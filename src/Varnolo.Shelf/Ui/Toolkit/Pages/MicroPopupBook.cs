namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A small popup within a screen, which doesn't count as a screen of its own.</summary>
internal sealed class MicroPopupBook : PopupBook;
