using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Introduces the boosts that the player has just got, one after the other.</summary>
public sealed class BoosterIntroPopup : FreshPopup
{
    private UIService _uiService = null!;
    private IBoosterIntroService _boosterIntroService = null!;

    public BoosterIntroPopup() => WayOut = GoOn;

    public override PopupMenu ViewType => PopupMenu.BoosterIntro;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _boosterIntroService);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (_boosterIntroService.CurrentBooster is not { } boost) yield break;
        yield return new PopupFrame(boost.Name)
        {
            Hero = boost.Tile,
            Body = [new Paragraph($"A new boost! {boost.Effect}")],
            Main = new MainButton("GOT IT", GoOn),
        };
    }

    private void GoOn()
    {
        _boosterIntroService.MarkAsTaught();
        if (_boosterIntroService.CurrentBooster == null) _uiService.GoBackPopup();
        else Refresh();
    }
}
