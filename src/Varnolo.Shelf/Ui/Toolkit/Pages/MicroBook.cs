namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A small book within a screen, which doesn't count as a screen of its own.</summary>
internal sealed class MicroBook : Book;
