using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Introduces the boosts that the player has just got, one after the other.</summary>
public sealed class BoosterIntroPopup : View, IView<PopupMenu>
{
    private UIService _uiService = null!;
    private IBoosterIntroService _boosterIntroService = null!;

    public BoosterIntroPopup() => (Content, WayOut) = (new Stagenode("Content").Fill(), GoOn);

    public PopupMenu ViewType => PopupMenu.BoosterIntro;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _boosterIntroService);
    }

    protected override void EnableView()
    {
        SetView();
        base.EnableView();
    }

    private void SetView()
    {
        foreach (var child in Content!.Children.ToArray()) child.DestroyNow();
        if (_boosterIntroService.CurrentBooster is { } boost) Content.Add((Stagenode)Build(boost));
        Content.Get<Curtain>()?.Lower();
    }

    private PopupFrame Build(BoostKind boost) => new(boost.Name)
    {
        Hero = boost.Tile,
        Body = [new Paragraph($"A new boost! {boost.Effect}")],
        Main = new MainButton("GOT IT", GoOn),
    };

    private void GoOn()
    {
        _boosterIntroService.MarkAsTaught();
        if (_boosterIntroService.CurrentBooster == null) _uiService.GoBackPopup();
        else SetView();
    }
}
