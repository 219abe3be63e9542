namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A page under the name of the way that leads to it.</summary>
internal sealed record PageDirective(string Direction, Page Page)
{
    public string Key => Direction;
}
