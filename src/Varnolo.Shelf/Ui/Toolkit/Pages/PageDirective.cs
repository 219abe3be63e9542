namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A page and the name of the direction that leads to it.</summary>
internal sealed record PageDirective(string Direction, Page Page)
{
    /// <summary>Another name for the direction.</summary>
    public string Key => Direction;
}
